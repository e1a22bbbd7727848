#pragma once

#include <QList>
#include <QString>

/// An attribute of the catalogue's cards, or a part of one, that has a column of the code table to
/// itself. Label templates name the column ("Pr7"), so it is the same for every card of the group.
struct LabelAttribute {
    enum Part { Value, Unit, PermitNumber, PermitDate };

    int id = 0; ///< none: the column stays empty
    Part part = Value;
    QString title = {}; ///< the attribute's own name when empty
};

/// Clothes have them, and cosmetics too.
QList<LabelAttribute> labelAttributesOfClothes();
/// Certificate, declaration and state registration, each with its date.
QList<LabelAttribute> labelAttributesOfPermits();
