#pragma once

#include "code_book.h"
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

/// Parts of built names. Lists are in capitals, of which "BB-крем" and "Т-образная" keep some; of
/// "643: РОССИЯ (RU|RUS)" people say "Россия".
QString withinSentence(const QString &text);
QString firstUpper(const QString &text);
QString countryInNames(const QString &code);

EditorField articleTypeField();
EditorField articleField(); ///< beside its type
/// A new card has that type.
QVector<EditorField> packageFields(const QString &firstType);
/// How many units of use a package has.
QVector<EditorField> countFields(const QString &caption);
/// How long goods may be used, and what that term is. A new card has `first`.
QVector<EditorField> useTermFields(const QStringList &kinds, const QString &first);
/// What a set consists of in words, as long as its pieces aren't listed.
QVector<EditorField>
setInWordsFields(const QString &example = "Носки (2 шт.); Майка (1 шт.); Трусы (2 шт.)");

EditorField brandField(const QString &caption, const QStringList &brands = {});
/// The card's four first digits, where the group has several headings.
EditorField headingField(const QStringList &headings, const QString &first);
/// The ten digits, with a button that opens the group's tree. A new card has `first`.
EditorField customsCodeField(const std::function<QStringList(const CatalogueCard &)> &codes,
                             const QString &first = {});
EditorField categoryField(const QString &objectName,
                          const std::function<QStringList(const CatalogueCard &)> &categories);
/// What most groups offer: the codes of the card's heading, and the categories of its code.
EditorField customsCodeField(const CodeBook &codes);
EditorField categoryField(const QString &objectName, const CodeBook &codes);
EditorField countryField();
/// The same on the second tab, where a card needn't have one.
EditorField optionalCountryField();

struct WantedValue {
    CardField field = {};
    QString message = {}; ///< when there is none
    bool isWanted = true; ///< by this card
};
std::optional<CardFault> missingValue(const CatalogueCard &card,
                                      const QVector<WantedValue> &wanted);
/// A code that isn't whole, or of a heading that the group doesn't have.
std::optional<CardFault> customsCodeFault(const CatalogueCard &card, const CodeBook &codes);
/// A category that the catalogue doesn't know. None at all is no fault.
std::optional<CardFault> categoryFault(const CatalogueCard &card, const DependentList &kinds);
/// A number without its date, or a date that is none: the catalogue takes only both.
std::optional<CardFault> permitFault(const CatalogueCard &card);
/// A set of nothing, or a line of it that lacks something.
std::optional<CardFault> piecesFault(const CatalogueCard &card);

/// Sent even when it is empty, as most of a group's own attributes are.
CardAttribute textAttribute(int id, CardField field);
/// The same with a unit or another type.
CardAttribute typedAttribute(int id, CardField field, CardField type);
CardAttribute customsCodeAttribute();
CardAttribute articleAttribute();
QVector<CardAttribute> permitAttributes();
QVector<CardAttribute> partyAttributes();

/// Two values in one column of the list of goods, "500 мл". A unit alone says nothing.
GoodsText goodsTextOf(const char *member, CardField value, CardField unit);

/// As the catalogue's lists have these fields.
void writeInCapitals(QVector<CatalogueCard> &cards, const QVector<CardField> &fields);
