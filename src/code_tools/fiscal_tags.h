#pragma once

#include <QString>

/// What the records of fiscal documents are called and how their values are written down.
struct FiscalTag {
    enum Type : char {
        Text = 'S',
        Integer = 'I',
        Time = 'U',
        Sum = 'R',
        FixedPoint = 'E',
        Structure = 'T',
    };
    QString name; ///< as it begins a line of the report
    Type type;
};

/// A tag that nobody knows is called so and read as text.
FiscalTag fiscalTag(int tag);

/// With the blank in front that separates it from its label; empty for an unknown type.
QString DocTypeCaption(int documentType);
