#pragma once

#include "workbench_group.h"

class CodeBook;

/// What the catalogue's groups of clothing have alike.
namespace Clothing
{
inline const QString NoSizeType = QStringLiteral("---");

bool isClothing(const CatalogueCard &card); ///< and not linen

EditorField genderField();
EditorField colourField();
EditorField standardField();
EditorField compositionField();
QVector<EditorField> consumerFields();

QVector<NamingOption> clothingNaming();

/// What a card lacks. `codes` are the group's.
std::optional<CardFault> clothingFault(const CatalogueCard &card, const CodeBook &codes);
/// Asks about colours that the catalogue may refuse.
QStringList prepareClothing(QVector<CatalogueCard> &cards);
QVector<CardAttribute> clothingAttributes();

QVector<UploadColumn> clothingUploadColumns(const CatalogueCard &card);
QVector<CardField> clothingOrderColumns();
QVector<CheckedValue>
checkedClothing(const std::function<QStringList(const CatalogueCard &)> &itemKinds);
} // namespace Clothing
