#pragma once

#include "card_list.h"
#include "code_forms.h"
#include "label_attributes.h"
#include "marking_code.h"
#include "order_group.h"

/// All that the exchange with the operator has to know of a product group: one file a group in this
/// folder. What tabs and windows show of it stands in its ProductGroup.
struct GroupDescription {
    QString key; ///< of the ProductGroup
    /// Beginnings of its goods' customs codes. Groups share headings: the longest beginning
    /// decides.
    QStringList customsCodes = {};
    CardList cards = {};
    OrderGroup orders = {};
    /// In the code table, from the label variable "Pr5" on. Where there are none, the columns
    /// follow the catalogue's answer.
    QList<LabelAttribute> labelAttributes = {};
    CodeForms codeForms = CodeForms::Usual;        ///< in files
    bool receiptsTellCodes = true;                 ///< cash receipts, beside the goods
    qsizetype identifierLength = IdentifierLength; ///< of these codes
};

/// Also of groups that the program knows how to order for, but doesn't offer yet.
const QList<GroupDescription> &groupDescriptions();

const GroupDescription &descriptionOf(const ProductGroup &group);
/// Of a group that a document names by its key; any group of the operator's may come.
const GroupDescription &descriptionOf(const QString &key);

/// Whether goods with this customs code, or only its first digits, can be the group's.
bool belongsTo(const GroupDescription &group, const QString &code);
