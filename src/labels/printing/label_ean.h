#pragma once

#include <QString>

class IniFile;

/// The barcode beside the marking code of a label.
struct LabelEan {
    enum Source { Gtin, SameNumber, NewNumbers, TableColumn };

    QString number = "2900000000018"; ///< the one number, or the next new one
    Source source = Gtin;
    int column = -1; ///< of the code table
};

/// The section that keeps the barcode settings of a participant, or of the program when no INN has
/// been entered.
QString labelEanSection(const QString &inn);

LabelEan readLabelEan(const IniFile &settings, const QString &inn);
