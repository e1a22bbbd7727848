/*
 * Turns the catalogue's answer about one GTIN into a report for people, with the address of its
 * page and its picture. InfoOneTovarGS1 leads: GetProductNK asks, the reply's code is judged,
 * PrintProductCard reads the body, and then the page is tried and the picture loaded.
 * PrintProductCard hands each card to addCard, whose helpers append to the same TextReport, so the
 * order of their calls is the order on the screen. The status words come from one table,
 * cardStatuses, which serves single statuses and lists of them.
 */
#include "product_card.h"

#include "ean_of_code.h"
#include "escaping.h"
#include "json_flag.h"
#include "operator_exchange.h"
#include "service_failure.h"
#include "set_card.h"
#include "text.h"

#include <QUrl>

#include <algorithm>

namespace
{
// A default QColor is invalid, so it names no colour; it stands where a line gives a colour but
// none is wanted.
const QColor usual;

// Exactly this many bytes still pass. fetch applies the limit to the page as well as to the
// picture.
constexpr qint64 largestPicture = 20'000'000; // bytes
constexpr int patience = 20;                  // seconds; page and picture are an extra

// A list and not a hash, because StatusListText gives its texts in this order. It is static so
// that the reference stays valid after the return.
const QList<std::pair<QString, QString>> &cardStatuses()
{
    static const QList<std::pair<QString, QString>> statuses = {
        {"published", "Опубликована"},
        {"draft", "Черновик"},
        {"moderation", "На модерации"},
        {"errors", "Требует изменений"},
        {"notsigned", "Ожидает подписания"}};
    return statuses;
}

// The lookup is exact, capitals included; any other type becomes "Не известный код".
QString IdentifierTypeText(const QString &type)
{
    static const QHash<QString, QString> texts = {
        {"gtin", "Глобальный штрих-код GTIN"},
        {"ntin", "Локальный штрих-код NTIN"},
        {"ltin", "Локальный штрих-код LTIN (весовой)"},
        {"sku", "Локальный ID товарной позиции (артикул)"},
        {"barcode", "Штрих-код Barcode"}};
    return texts.value(type, "Не известный код");
}

// The order of the questions decides when several flags are set: a technical card that is also a
// set is called "НАБОР".
QString purposeOf(const Json &card)
{
    if (isTrue(card, "is_set"))
        return "НАБОР";
    if (isTrue(card, "is_kit"))
        return "КОМПЛЕКТ";
    return isTrue(card, "is_tech_gtin") ? u"Техническая карточка"_qs : u"Единица товара"_qs;
}

// Label and value are joined first, so that WrapInfoLine sees the whole line.
void addWrapped(TextReport &report, const QString &title, const QString &value)
{
    report << ReportLine{WrapInfoLine(reportLabel(title) + value)};
}

void addHeading(TextReport &report, const QString &text)
{
    report << ReportLine{text, ReportText::Maroon} << ReportLine{"", usual};
}

void addPackages(TextReport &report, const Json &identifiers)
{
    // Without packages neither heading is written, and the attributes follow the dates directly.
    if (!identifiers.is_array() || identifiers.empty())
        return;
    addHeading(report,
               "-----------------------  Информация об упаковках ---------------------------");
    for (const Json &identifier : identifiers) {
        addWrapped(report, IdentifierTypeText(textOf(identifier, "type")) + ":",
                   textOf(identifier, "value"));
        // A level "box" with the multiplier "20" reads "Транспортная (box) 20 шт." after the
        // label.
        addWrapped(report, "Уровень упаковки:",
                   PackageLevelText(textOf(identifier, "level")) + " " +
                       textOf(identifier, "multiplier") + " шт.");
    }
    // Ends the packages and leads over to the attributes, which addCard appends next.
    addHeading(report,
               "--------------------------- Реквизиты товара -------------------------------");
}

void addAttributes(TextReport &report, const Json &attributes)
{
    if (!attributes.is_array())
        return;
    for (const Json &attribute : attributes) {
        // The unit follows the value after a space, "5" and "л" giving "5 л"; a blank unit adds
        // nothing, not even the space.
        const QString unit = trimmedText(textOf(attribute, "attr_value_type"));
        addWrapped(report, textOf(attribute, "attr_name") + ":",
                   textOf(attribute, "attr_value") + (unit.isEmpty() ? QString() : " " + unit));
    }
}

void addContents(TextReport &report, const QList<SetCard::Part> &parts)
{
    // readSetCard gives no parts for a card that is no set, so such a card gets no heading here.
    if (parts.isEmpty())
        return;
    addHeading(report,
               "-----------------------------  Состав набора -------------------------------");
    for (const SetCard::Part &part : parts)
        report << ReportLine{reportLabel("ГТИН:    " + part.gtin + "    Количество:") +
                             part.quantity};
}

void addCard(TextReport &report, const Json &card)
{
    addWrapped(report, "Наименование товара:", textOf(card, "good_name"));
    addWrapped(report, "Товарный знак:", textOf(card, "brand_name"));
    addWrapped(report, "ID товара в каталоге:", textOf(card, "good_id"));
    addWrapped(report, "Статус в каталоге:", CardStatusText(textOf(card, "good_status")));
    addWrapped(report, "Назначение карточки:", purposeOf(card));
    const std::pair<QString, const char *> dates[] = {
        {"Дата создания карточки:", "create_date"},
        {"Дата первой публикации:", "first_sign_date"},
        {"Дата последнего изменения:", "update_date"}};
    // A date that the card doesn't have gets no line, while the fields above are written even when
    // they are empty.
    for (const auto &[title, member] : dates) {
        if (const QString date = textOf(card, member); !date.isEmpty())
            report << ReportLine{reportLabel(title) + date};
    }
    addPackages(report, memberOf(card, "identified_by"));
    addAttributes(report, memberOf(card, "good_attrs"));
    addContents(report, readSetCard(card).parts);
    // The line of 77 signs closes each card, which keeps several cards of one answer apart.
    report << ReportLine{""} << ReportLine{QString(77, '=')} << ReportLine{""};
}

/// An address that the catalogue names. Its site has a Cyrillic name, which becomes ASCII here.
/// The operator token is not for it.
HttpReply fetch(OperatorExchange &exchange, const QString &address)
{
    HttpRequest request;
    // toEncoded gives pure ASCII, so reading it as Latin-1 loses nothing.
    request.url = QString::fromLatin1(QUrl(address).toEncoded());
    request.keepAliveSeconds = 120;
    request.silenceSeconds = patience;
    request.logged = HttpRequest::Logged::Never;
    // Turns false with the first byte above largestPicture. The total size, the second argument,
    // isn't looked at.
    request.progress = [](qint64 received, qint64) { return received <= largestPicture; };
    return exchange.http().send(request);
}
} // namespace

// The code itself stays in brackets, so an unknown level can still be recognised: "crate" becomes
// "Не известен (crate)".
QString PackageLevelText(const QString &level)
{
    static const QHash<QString, QString> texts = {{"trade-unit", "Потребительская"},
                                                  {"inner-pack", "Групповая потребительская"},
                                                  {"box", "Транспортная"},
                                                  {"layer", "Слой на паллете"},
                                                  {"pallet", "Паллета"},
                                                  {"metro-unit", "Метро-юнит"},
                                                  {"show-pack", "Шоу-пак"}};
    return texts.value(level, "Не известен") + " (" + level + ")";
}

// Compares the whole text, unlike StatusListText, which searches within it.
QString CardStatusText(const QString &status)
{
    for (const auto &[code, text] : cardStatuses()) {
        if (code == status)
            return text;
    }
    return "Не известно";
}

// Searches for each known code anywhere in the text, so the separator doesn't matter. The result
// follows the table and not the input: "moderation,draft" becomes "Черновик; На модерации".
QString StatusListText(const QString &statuses)
{
    QStringList texts;
    for (const auto &[code, text] : cardStatuses()) {
        if (statuses.contains(code))
            texts << text;
    }
    return texts.isEmpty() ? statuses : texts.join("; ");
}

bool isUnknownProduct(const Json &answer)
{
    // Two tests, since a JSON string never counts as empty() even when it is "": textOf catches
    // that one, empty() catches null and an empty array.
    const auto isEmpty = [&](const char *member) {
        return memberOf(answer, member).empty() || textOf(answer, member).isEmpty();
    };
    // A body that can't be parsed arrives here as null, not as an object, and so isn't mistaken
    // for an unknown product.
    return answer.is_object() && isEmpty("result") && isEmpty("error") && isEmpty("errors") &&
           answerErrors(answer, ErrorStyle::Message).isEmpty();
}

ProductReport PrintProductCard(const QByteArray &answer, const QString &gtin)
{
    ProductReport report;
    TextReport &text = report.text;
    text << ReportLine{ReportText::Blank, usual}
         << ReportLine{"           ИНФОРМАЦИЯ О КАРТОЧКЕ ИЗ ГС1 РУС"}
         << ReportLine{ReportText::Blank};
    // Broken JSON becomes null, which ends in the message about the structure below.
    const Json json = parseJson(answer).value_or(Json());
    const Json &cards = memberOf(json, "result");
    // Must be asked before the next branch: an unknown product has an empty result too and would
    // be reported as a broken answer.
    if (isUnknownProduct(json)) {
        text << ReportLine{"Глобальный код (штрих-код):         " + eanOf(gtin)}
             << ReportLine{ReportText::Blank}
             << ReportLine{"ГЛОБАЛЬНЫЙ КОД ТОВАРА НЕ ЗАРЕГИСТРИРОВАН В ГС1!", ReportText::Red}
             << ReportLine{ReportText::Blank, usual};
    } else if (!cards.is_array() || cards.empty()) {
        text << ReportLine{"Ошибка в структуре принятых данных", ReportText::Red};
    } else {
        // With several cards the text holds them all, while name and picture are those of the last
        // one and the page is that of the last card that names one.
        for (const Json &card : cards) {
            addCard(text, card);
            report.name = textOf(card, "good_name");
            if (const QString page = textOf(card, "good_url"); !page.isEmpty())
                report.page = page;
            report.picture = textOf(card, "good_img");
        }
    }
    return report;
}

// The reply is handed on whatever its code; InfoOneTovarGS1 does the judging.
HttpReply GetProductNK(OperatorExchange &exchange, const QString &gtin)
{
    return exchange.askCatalogue("/v3/product?gtin=" + urlPart(gtin));
}

// Bytes that are no picture give a null QImage as well, so callers need just one test, isNull().
QImage ProductPicture(OperatorExchange &exchange, const QString &address)
{
    const HttpReply picture = fetch(exchange, address);
    return picture.code == 200 ? QImage::fromData(picture.body) : QImage();
}

ProductInformation InfoOneTovarGS1(OperatorExchange &exchange, const QString &gtin)
{
    const HttpReply reply = GetProductNK(exchange, gtin);
    // 0 is no HTTP status, so there is neither a limit nor a body to look at.
    if (reply.code == 0)
        return {.failure = failureText(Service::Catalogue, reply)};
    const std::optional<int> wait = retryAfter(reply);
    // A 429 that doesn't tell how long to wait goes on to the general refusal below. With a wait
    // of 30, both report and failure say "30 сек."; the other failures leave the report empty.
    if (reply.code == 429 && wait) {
        const QString seconds = QString::number(*wait) + " сек.";
        return {.report = {.text = {{"ВНИМАНИЕ! ОГРАНИЧЕНИЕ GS1 Rus!!! СЛЕДУЮЩИЙ ЗАПРОС ВОЗМОЖЕН "
                                     "ЧЕРЕЗ " +
                                         seconds,
                                     ReportText::Red}}},
                .failure = "Информация по GTIN, не принадлежащих производителю, ограничена со "
                           "стороны GS1\r\nСледующий запрос будет возможен через " +
                           seconds};
    }
    if (reply.code != 200)
        return {.failure = failureText(Service::Catalogue, reply,
                                       {.refused = "Ошибка получения данных из GS1 rus (%1). %2"})};

    // A GTIN that the catalogue doesn't know gets here too: the report says so and failure stays
    // empty.
    ProductInformation information{.report = PrintProductCard(reply.body, gtin)};
    ProductReport &report = information.report;
    // The page is loaded just for its code; its content is dropped.
    if (!report.page.isEmpty() && fetch(exchange, report.page).code != 200)
        report.page.clear();
    if (!report.picture.isEmpty())
        information.picture = ProductPicture(exchange, report.picture);
    return information;
}
