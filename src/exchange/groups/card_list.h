#pragma once

#include <QList>
#include <QString>
#include <QStringList>

/// What a column tells of the goods, where more than the list itself wants to know it.
enum class CardRole {
    Other,
    Name,
    Brand,
    Article,
    Colour,
    Size,
    Package,
    Amount,
    Fat,
    IsSet,
    PackageType,
};

/// Where the text of a column comes from.
enum class CardText {
    Member,
    Status,  ///< of "goodStatus", in words
    TechKit, ///< what kind of card it is: technical, else kit, else set
    SetKit,  ///< the same, set first
};

struct CardColumn {
    QString title = {};
    const char *member = "";
    CardRole role = CardRole::Other;
    CardText text = CardText::Member;
};

/// What is listed of the participant's cards of a product group.
struct CardList {
    /// After number and GTIN, which all lists have.
    QList<CardColumn> columns = {};
    QString productGroupId = {}; ///< others are passed over when there is one
    /// Whether others are passed over by their customs codes. The heading alone may decide.
    enum Filter { None, ByHeading, ByCode } filter = None;
    QStringList passedOver = {}; ///< codes of the group that aren't listed all the same

    /// Where the list has it; -1 when it hasn't.
    int columnOf(CardRole role) const;
};

/// Columns that most groups have.
namespace CardColumns
{
inline const CardColumn Name{"Наименование товара", "name", CardRole::Name};
inline const CardColumn Brand{"Бренд", "brand", CardRole::Brand};
inline const CardColumn Trademark{"Товарный знак", "brand", CardRole::Brand};
inline const CardColumn Kind{"Вид товара", "productKind"};
inline const CardColumn Model{"Артикул/Модель", "model", CardRole::Article};
inline const CardColumn CustomsCode{"ТН ВЭД", "tnVedCode10"};
inline const CardColumn CustomsGroup{"Гр.ТН ВЭД", "tnVedCode"};
inline const CardColumn Country{"Страна", "country"};
inline const CardColumn CountryCode{"Country", "countryAlpha2"};
inline const CardColumn Producer{"ИНН произв.", "inn"};
inline const CardColumn Status{"Статус", "", CardRole::Other, CardText::Status};
inline const CardColumn StatusCode{"Статус", "goodStatus"};
inline const CardColumn CardKind{"Тип карточки", "", CardRole::Other, CardText::SetKit};
inline const CardColumn Sign{"Признак", "", CardRole::Other, CardText::TechKit};

/// For groups of whose cards only this is known.
inline const QList<CardColumn> OfAllRecords{Name,    Trademark, Kind,   Model,   CustomsCode,
                                            Country, Producer,  Status, CardKind};
} // namespace CardColumns
