#pragma once

#include "workbench_group.h"

// What cards of all groups tell in the same words, for their descriptions to put together.

/// Permits with their dates.
QVector<TableColumn> permitColumns();
QVector<EditorField> permitFields();
/// A reason why there are none takes their place.
QVector<EditorField> refusalFields();
/// Whether the codes of the goods get the permits as well: asked where there may be some.
EditorField attachPermitsField();
/// Producer, importer, and the supplier's own code of the goods.
QVector<TableColumn> partyColumns();
QVector<EditorField> partyFields();

EditorField articleTypeField();
EditorField articleField(); ///< beside its type
/// How long goods may be used, and what that term is. A new card has `first`.
QVector<EditorField> useTermFields(const QStringList &kinds, const QString &first);
/// What a set consists of in words, as long as its pieces aren't listed.
QVector<EditorField>
setInWordsFields(const QString &example = "Носки (2 шт.); Майка (1 шт.); Трусы (2 шт.)");

EditorField brandField(const QString &caption, const QStringList &brands = {});
/// The card's four first digits, where the group has several headings.
EditorField headingField(const QStringList &headings, const QString &first);
EditorField countryField();

/// A number without its date, or a date that is none: the catalogue takes only both.
std::optional<CardFault> permitFault(const CatalogueCard &card);
/// A line of a set that lacks something, whichever it is.
std::optional<CardFault> piecesFault(const CatalogueCard &card);

CardAttribute articleAttribute();
QVector<CardAttribute> permitAttributes();
QVector<CardAttribute> partyAttributes();
