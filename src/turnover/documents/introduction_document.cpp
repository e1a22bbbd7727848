#include "introduction_document.h"

#include "code_table.h"
#include "countries.h"
#include "customs_codes.h"
#include "dates.h"
#include "json_list.h"
#include "marking_code.h"
#include "short_list.h"
#include "text.h"
#include "xml_document.h"

#include <algorithm>
#include <array>

namespace
{

QString isoDate(const Introduction &document)
{
    return document.date.date().toString(Qt::ISODate);
}

/// The local time, which this document marks with a Z all the same.
QString receivingTime(const Introduction &document)
{
    return document.date.toString("yyyy-MM-ddTHH:mm:ss.zzz") + 'Z';
}

const QString &producer(const Introduction &document)
{
    return document.isOwner ? document.partnerInn : document.participantInn;
}

const QString &owner(const Introduction &document)
{
    return document.isOwner ? document.participantInn : document.partnerInn;
}

void addProduction(Json &product, const Introduction &document, const IntroducedGoods &goods)
{
    product["production_date"] = isoDate(document);
    product["tnved_code"] = goods.customsCode;
    addPermit(product, goods.permit);
}

struct BodyForm {
    TurnoverDocument::Type type;
    const char *list;
    const char *unitCode;
    const char *packageCode;
    Json (*members)(const Introduction &document); ///< a null where the list does not stand last
    void (*addFacts)(Json &product, const Introduction &document, const IntroducedGoods &goods);
    enum { Undated, Dated, WithDeclaration } told = Dated; ///< of the members
    bool hasPermits = true;
    bool hasCustomsCodes = true;
};

const std::array bodyForms = {
    BodyForm{TurnoverDocument::LP_INTRODUCE_GOODS, "products", "uit_code", "uitu_code",
             [](const Introduction &document) {
                 return Json{{"participant_inn", document.participantInn},
                             {"production_date", isoDate(document)},
                             {"producer_inn", document.participantInn},
                             {"owner_inn", document.participantInn},
                             {"production_type", "OWN_PRODUCTION"}};
             },
             addProduction},
    BodyForm{TurnoverDocument::LK_CONTRACT_COMMISSIONING, "products_list", "uit", "uitu",
             [](const Introduction &document) {
                 return Json{{"producer_inn", producer(document)},
                             {"owner_inn", owner(document)},
                             {"production_date", isoDate(document)},
                             {"production_order", "CONTRACT_PRODUCTION"}};
             },
             addProduction},
    BodyForm{TurnoverDocument::LK_INDI_COMMISSIONING, "products_list", "uit", "uitu",
             [](const Introduction &document) {
                 return Json{{"participant_inn", document.participantInn},
                             {"product_receiving_date", receivingTime(document)}};
             },
             [](Json &product, const Introduction &document, const IntroducedGoods &) {
                 product["product_receiving_date"] = receivingTime(document);
                 if (!document.goodsName.isEmpty())
                     product["productName"] = document.goodsName;
             },
             BodyForm::Dated, false, false},
    BodyForm{TurnoverDocument::CROSSBORDER, "products_list", "ki", "kitu",
             [](const Introduction &document) {
                 return Json{{"trade_participant_inn", document.participantInn},
                             {"sender_tax_number", document.exporterInn},
                             {"exporter_name", document.exporterName},
                             {"country_oksm", document.exporterCountry},
                             {"import_date", isoDate(document)},
                             {"primary_document_number", document.primaryNumber},
                             {"primary_document_date", document.primaryDate.toString(Qt::ISODate)}};
             },
             [](Json &product, const Introduction &, const IntroducedGoods &goods) {
                 product["tnved_code"] = goods.customsCode;
                 addPermit(product, goods.permit);
             }},
    BodyForm{TurnoverDocument::LP_GOODS_IMPORT, "products", "uit_code", "uit_code",
             [](const Introduction &document) {
                 return Json{{"participant_inn", document.participantInn},
                             {"declaration_number", document.declarationNumber},
                             {"declaration_date", document.declarationDate.toString(Qt::ISODate)},
                             {"customs_code", document.customsOffice},
                             {"decision_code", document.customsDecision}};
             },
             [](Json &product, const Introduction &, const IntroducedGoods &goods) {
                 if (goods.customsCode.size() == CustomsCodeLength)
                     product["tnved_code"] = goods.customsCode;
                 addPermit(product, goods.permit);
             },
             BodyForm::WithDeclaration},
    BodyForm{TurnoverDocument::LP_FTS_INTRODUCE, "products_list", "ki", "ki",
             [](const Introduction &document) {
                 return Json{{"trade_participant_inn", document.participantInn},
                             {"declaration_number", document.declarationNumber},
                             {"declaration_date", document.declarationDate.toString(Qt::ISODate)}};
             },
             [](Json &, const Introduction &, const IntroducedGoods &) {},
             BodyForm::WithDeclaration, false, false},
    BodyForm{TurnoverDocument::LP_INTRODUCE_OST, "products_list", "ki", "kitu",
             [](const Introduction &document) {
                 return Json{{"products_list", nullptr},
                             {"trade_participant_inn", document.participantInn}};
             },
             [](Json &product, const Introduction &document, const IntroducedGoods &goods) {
                 if (!document.productionCountry.isEmpty())
                     product["country"] = document.productionCountry;
                 if (!document.declarationNumber.isEmpty()) {
                     product["declaration_number"] = document.declarationNumber;
                     product["declaration_date"] = document.declarationDate.toString(Qt::ISODate);
                 }
                 addPermit(product, goods.permit);
             },
             BodyForm::Undated, true, false},
};

struct FileForm {
    TurnoverDocument::Type type;
    QString root;
    QList<std::pair<QString, QString>> attributes;
    QString unitCode;
    void (*addMembers)(XmlDocument &xml, const Introduction &document);
    void (*addFacts)(XmlDocument &xml, const Introduction &document, const IntroducedGoods &goods);
};

void addProduction(XmlDocument &xml, const Introduction &document, const IntroducedGoods &goods)
{
    xml.add("production_date", isoDate(document));
    xml.add("tnved_code", goods.customsCode);
    addPermit(xml, goods.permit);
}

const std::array<FileForm, 4> &fileForms()
{
    static const std::array<FileForm, 4> forms = {
        FileForm{TurnoverDocument::LP_INTRODUCE_GOODS,
                 "introduce_rf",
                 {{"version", "9"}},
                 "ki",
                 [](XmlDocument &xml, const Introduction &document) {
                     for (const QString &party :
                          QStringList{"trade_participant_inn", "producer_inn", "owner_inn"})
                         xml.add(party, document.participantInn);
                     xml.add("production_date", isoDate(document));
                     xml.add("production_order", "OWN_PRODUCTION");
                 },
                 addProduction},
        FileForm{TurnoverDocument::LK_CONTRACT_COMMISSIONING,
                 "introduce_contract",
                 {{"version", "7"}},
                 "ki",
                 [](XmlDocument &xml, const Introduction &document) {
                     xml.add("producer_inn", producer(document));
                     xml.add("owner_inn", owner(document));
                     xml.add("production_date", isoDate(document));
                     xml.add("production_order", "CONTRACT_PRODUCTION");
                 },
                 addProduction},
        FileForm{TurnoverDocument::LK_INDI_COMMISSIONING,
                 "vvod_individuals",
                 {{"action_id", "5.3"}, {"version", "3"}},
                 "kit",
                 [](XmlDocument &xml, const Introduction &document) {
                     xml.add("trade_participant_inn", document.participantInn);
                     xml.add("product_receiving_date", dateText(document.date.date()));
                 },
                 [](XmlDocument &xml, const Introduction &document, const IntroducedGoods &) {
                     xml.add("product_receiving_date", dateText(document.date.date()));
                 }},
        FileForm{TurnoverDocument::LP_FTS_INTRODUCE,
                 "introduce_import_fts",
                 {{"version", "3"}},
                 "ki",
                 [](XmlDocument &xml, const Introduction &document) {
                     xml.add("trade_participant_inn", document.participantInn);
                     xml.add("declaration_number", document.declarationNumber);
                     xml.add("declaration_date", document.declarationDate.toString(Qt::ISODate));
                 },
                 [](XmlDocument &, const Introduction &, const IntroducedGoods &) {}},
    };
    return forms;
}

template <typename Forms>
auto formOf(const Forms &forms, TurnoverDocument::Type type)
{
    return std::find_if(forms.begin(), forms.end(),
                        [&](const auto &form) { return form.type == type; });
}

bool isAlike(const IntroducedGoods &a, const IntroducedGoods &b)
{
    const auto isPackage = [](const IntroducedGoods &goods) { return isPackageCode(goods.code); };
    return isPackage(a) == isPackage(b) && a.customsCode == b.customsCode && a.permit == b.permit;
}

/// Of the code's own card; a date that can't be read leaves the whole document out.
std::optional<PermitDocument> permitOf(const CodeFacts &facts)
{
    const QString number = trimmedText(facts.permitNumber);
    const std::optional<QDate> date = toDate(facts.permitDate);
    if (number.isEmpty() || !date)
        return std::nullopt;
    return PermitDocument{facts.permitKind, number, *date};
}

/// Each permit once; goods may have some of their own.
QStringList permitsOf(const QList<IntroducedGoods> &goods)
{
    constexpr int mostNamed = 3;
    QStringList permits;
    QStringList missing;
    const IntroducedGoods *before = nullptr;
    for (const IntroducedGoods &one : goods) {
        if (before && before->permit == one.permit)
            continue;
        before = &one;
        QStringList &texts = one.permit ? permits : missing;
        if (const QString text = permitText(one.permit); !texts.contains(text))
            texts << text;
    }
    if (permits.size() > mostNamed)
        permits = {"разрешительных документов: " + QString::number(permits.size())};
    if (!permits.isEmpty() && !missing.isEmpty())
        missing.first().prepend("часть товаров ");
    return permits + missing;
}

QString customsCodesOf(const QList<IntroducedGoods> &goods)
{
    constexpr int mostNamed = 3;
    QStringList codes;
    for (const IntroducedGoods &one : goods) {
        if (!codes.contains(one.customsCode))
            codes << one.customsCode;
    }
    return "ТН ВЭД " + shortList(codes, ", ", mostNamed);
}
} // namespace

TurnoverDocument turnoverDocument(const Introduction &introduction)
{
    const auto form = formOf(bodyForms, introduction.documentType);
    Q_ASSERT(form != bodyForms.end());
    // Most goods differ by nothing but their codes: the facts are worded again only where others
    // begin.
    Json product;
    const IntroducedGoods *before = nullptr;
    const auto element = [&](qsizetype index) {
        const IntroducedGoods &goods = introduction.goods.at(index);
        if (!before || !isAlike(goods, *before)) {
            const bool isPackage = isPackageCode(goods.code);
            product = {{isPackage ? form->packageCode : form->unitCode, nullptr}};
            form->addFacts(product, introduction, goods);
        }
        before = &goods;
        product.front() = goods.code;
        return product;
    };
    return {introduction.documentType,
            toBytes(form->members(introduction), form->list, introduction.goods.size(), element)};
}

QByteArray uploadFile(const Introduction &introduction)
{
    const auto form = formOf(fileForms(), introduction.documentType);
    if (form == fileForms().end())
        return {};
    XmlDocument xml;
    xml.open(form->root, form->attributes);
    form->addMembers(xml, introduction);
    xml.open("products_list");
    for (const IntroducedGoods &goods : introduction.goods) {
        xml.open("product");
        const bool isPackage = isPackageCode(goods.code);
        xml.addCode(isPackage ? QString("kitu") : form->unitCode, goods.code);
        form->addFacts(xml, introduction, goods);
        xml.close();
    }
    return xml.bytes();
}

QList<IntroducedGoods> introducedGoods(const CodeTable &table, const CommonGoodsFacts &common)
{
    const CodeLayout layout = table.layout();
    QList<IntroducedGoods> all;
    all.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts facts = factsOf(layout, table.row(row));
        all << IntroducedGoods{facts.identifier, common.customsCode.value_or(facts.customsCode),
                               common.hasOwnPermits ? permitOf(facts) : common.permit};
    }
    return all;
}

DocumentSummary summary(const Introduction &introduction)
{
    DocumentSummary summary{.type = introduction.documentType};
    for (const IntroducedGoods &goods : introduction.goods)
        summary.codes << goods.code;
    const auto form = formOf(bodyForms, introduction.documentType);
    if (form->told == BodyForm::Dated)
        summary.date = introduction.date.date();
    if (form->told == BodyForm::WithDeclaration)
        summary.details << "декларация " + numberText(introduction.declarationNumber) + " от " +
                               dateText(introduction.declarationDate);
    if (!introduction.exporterName.isEmpty() &&
        introduction.documentType == TurnoverDocument::CROSSBORDER)
        summary.details << introduction.exporterName + ", " +
                               countryOfDigits(introduction.exporterCountry);
    if (!introduction.productionCountry.isEmpty())
        summary.details << countryOfDigits(introduction.productionCountry);
    if (form->hasCustomsCodes) // the field may still have the one of other goods
        summary.details << customsCodesOf(introduction.goods);
    if (form->hasPermits && introduction.hasPermits)
        summary.details << permitsOf(introduction.goods);
    return summary;
}
