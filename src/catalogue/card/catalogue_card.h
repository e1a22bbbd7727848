#pragma once

#include <QHash>
#include <QLatin1StringView>
#include <QString>
#include <QVector>

#include <optional>

/// Names a value of a card: its column, editor field and attribute in the catalogue all go by it.
using CardField = QLatin1StringView;

/// The brand of goods that have none.
inline const QString WithoutBrand = "Без товарного знака";

/// The values that cards of all groups have. A group names its own in its folder.
namespace CardFields
{
inline constexpr CardField Name{"name"};
inline constexpr CardField Brand{"brand"};
inline constexpr CardField ArticleType{"articleType"}; ///< "Модель", "Артикул" or both
inline constexpr CardField Article{"article"};
inline constexpr CardField Heading{"heading"};        ///< four digits of the customs code
inline constexpr CardField TariffCode{"customsCode"}; ///< ten digits
inline constexpr CardField Gtin{"gtin"};
inline constexpr CardField Kind{"kind"};
inline constexpr CardField Category{"category"};
inline constexpr CardField Country{"country"}; ///< two letters
inline constexpr CardField Registration{"registration"};
inline constexpr CardField Declaration{"declaration"};
inline constexpr CardField DeclarationDate{"declarationDate"}; ///< dates are dd.mm.yyyy
inline constexpr CardField ConformityCertificate{"certificate"};
inline constexpr CardField CertificateDate{"certificateDate"};
inline constexpr CardField Refusal{"refusal"};     ///< why the goods need no permit
inline constexpr CardField NoPermits{"noPermits"}; ///< "ДА": the editor asks for a refusal instead
inline constexpr CardField AttachPermits{"attachPermits"}; ///< "ДА": to the codes of the goods
inline constexpr CardField Producer{"producer"};
inline constexpr CardField Importer{"importer"};
inline constexpr CardField SupplierCode{"supplierCode"};
inline constexpr CardField PackageType{"packageType"};
inline constexpr CardField PackageMaterial{"packageMaterial"};
inline constexpr CardField Count{"count"}; ///< of units of use in the package
inline constexpr CardField CountUnit{"countUnit"};
inline constexpr CardField UseKind{"useKind"}; ///< what the term of use is: "СРОК СЛУЖБЫ"
inline constexpr CardField UseTerm{"useTerm"};
inline constexpr CardField UseTermUnit{"useTermUnit"};
inline constexpr CardField SetContents{"setContents"}; ///< of a set, in words
inline constexpr CardField SetQuantity{"setQuantity"}; ///< of goods in it, where they aren't listed
inline constexpr CardField GoodId{"goodId"};   ///< the card's id in the catalogue; "" for a new one
inline constexpr CardField Status{"status"};   ///< in words
inline constexpr CardField Picture{"picture"}; ///< its address, where the group shows it
inline constexpr CardField Quantity{"quantity"}; ///< of codes; only in a client's order
} // namespace CardFields

enum class CardKind { Unit, Kit, Set, Technical };

/// "Единица товара", "Комплект", "Набор", "Техническая карточка".
QString cardKindText(CardKind kind);
/// Also reads "Тех. карточка" and other cases of letters; nothing for any other text.
std::optional<CardKind> cardKind(const QString &text);

struct SetComponent {
    QString gtin;
    QString quantity;
    QString name;

    bool operator==(const SetComponent &) const = default;
};

/// What the goods are packed in. Only the catalogue's site can change it.
struct CardPackage {
    QString gtin;
    QString multiplier; ///< how many of the level below it holds
    QString level;      ///< as the catalogue writes it, "inner-pack"
    QString name;

    bool operator==(const CardPackage &) const = default;
};

/// A product card of any group. The editor, a row of the table, the catalogue's JSON and a line of
/// the GTIN list are each translated to it and from it, by the group's description.
struct CatalogueCard {
    QHash<CardField, QString> values;
    QVector<SetComponent> components; ///< of a set
    QVector<CardPackage> packages;    ///< never sent
    /// The catalogue didn't tell the card's attributes: it must not be sent, nor listed.
    bool unread = false;

    QString operator[](CardField field) const { return values.value(field); }
    void set(CardField field, const QString &value) { values.insert(field, value); }
    std::optional<CardKind> kind() const { return cardKind(values.value(CardFields::Kind)); }
    /// What the catalogue has given to one company and knows only of its card. Another company's
    /// card of the same goods has its own.
    void takeNumbers(const CatalogueCard &from);

    bool operator==(const CatalogueCard &) const = default;
};

/// 13 digits, or 14 with the first zero.
bool isWholeGtin(const QString &text);

/// Whether the text names a brand: "нет" and "Без товарного знака" don't.
bool isBrandName(const QString &text);

/// What lists of the catalogue say of a value that they don't know.
inline const QString NotClassifiedText = QStringLiteral("НЕ КЛАССИФИЦИРОВАНО");
