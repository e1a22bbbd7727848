/*
 * Turns the JSON of a document or receipt into a DocumentView: heading, status, lines of
 * particulars, and a table of goods. viewDocument() drives it: describeHead() fills what all
 * documents share, kindOf() finds the type's entry in a table, addGoods() makes rows from its
 * columns, its "tell" function adds the rest, and addTitles() comes last. The steps build on each
 * other through the one View they change, so their order matters. A new type of document usually
 * needs just another entry in makeKinds(). A document without readable goods is marked to be shown
 * as text.
 */
#include "document_view.h"

#include "code_information.h"
#include "group_description.h"
#include "money.h"
#include "operator_dictionaries.h"
#include "text.h"

#include <algorithm>
#include <cmath>

namespace
{
using View = DocumentView;
using Transfer = DocumentView::Transfer;

struct Entry {
    QString code;
    QString text;
};

// An unknown code comes back as it is, so the user sees the service's code instead of nothing.
// permitText() relies on this to recognise unknown codes.
QString lookUp(const QList<Entry> &entries, const QString &code)
{
    for (const Entry &entry : entries) {
        if (entry.code == code)
            return entry.text;
    }
    return code;
}

QString PrimaryDocTypeText(const QString &code)
{
    static const QList<Entry> entries = {
        {"RECEIPT", "Кассовый чек"},
        {"SALES_RECEIPT", "Товарный чек"},
        {"CONSIGNMENT_NOTE", "Товарная накладная"},
        {"CUSTOMS_DECLARATION", "Таможенная декларация"},
        {"UTD", "Универсальный передаточный документ"},
        {"DESTRUCTION_ACT", "Акт уничтожения"},
    };
    return lookUp(entries, code);
}

// The codes are compared as text, which keeps the leading zero of "051"; a number 51 wouldn't be
// found.
QString EaeuCountryText(const QString &code)
{
    static const QList<Entry> entries = {
        {"112", "Республика Беларусь (112)"},
        {"398", "Казахстан (398)"},
        {"417", "Киргизия (417)"},
        {"051", "Армения (051)"},
    };
    return lookUp(entries, code);
}

QString EmissionCountryText(const QString &code)
{
    static const QList<Entry> entries = {{"1", "Армения"},
                                         {"2", "Беларусь"},
                                         {"3", "Казахстан"},
                                         {"4", "Киргизия"},
                                         {"5", "Россия"}};
    return lookUp(entries, code);
}

QString permitText(const QString &code)
{
    static const QList<Entry> entries = {{"1", "Сертификат соответствия № "},
                                         {"2", "Декларация соответствия №"},
                                         {"4", "Свидетельство о гос. регистрации №"}};
    const QString text = lookUp(entries, code);
    // The result stands in front of the permit's number, where a bare code would read as part of
    // it. "1" gives the words for a certificate, "3" gives nothing.
    return text == code ? QString() : text;
}

/// A date with a time behind it; shorter ones are written for people already.
QString DocDateToText(const QString &date)
{
    // "01.02.2024" has ten characters and stays; "2024-02-01T10:00:00Z" has twenty and is
    // converted.
    return date.size() > 10 ? ApiDateToText(date) : date;
}

/// A date whose time says nothing: it is the moment of sending, by the clock on the wall.
QString dayToText(const QString &date)
{
    // Of "2024-02-01T23:30:00.000Z" only "2024-02-01" is passed on, so the time can't influence
    // which day is shown.
    return ApiDateToText(date.left(10));
}

/// An amount in kopecks.
QString roubles(const QString &kopecks)
{
    // Starts as true because an empty text skips the conversion and counts as zero. Only whole
    // numbers are formatted: "12550" goes to moneyText() as 12550, while "12.5" or "abc" is shown
    // as it came.
    bool isNumber = true;
    const double amount = kopecks.isEmpty() ? 0 : kopecks.toDouble(&isNumber);
    return isNumber && amount == std::floor(amount) ? moneyText(qint64(amount)) : kopecks;
}

QString trimmed(const Json &node, const char *member)
{
    return trimmedText(textOf(node, member));
}

// A row that is too short for the column counts as empty there. Some "tell" functions add such
// short rows, with a code and nothing else.
bool hasData(const View &view, int column)
{
    return std::any_of(view.rows.begin(), view.rows.end(),
                       [&](const GridModel::Row &row) { return !row.value(column).isEmpty(); });
}

// Without a text the title is dropped as well, so no label stands alone.
void addLine(View &view, const QString &title, const QString &text)
{
    if (!text.isEmpty())
        view.particulars << title + text;
}

// The kinds of documents

/// A column of goods.
struct Column {
    enum Titled { Always, WithGoods };

    // A column may go without members; its cells are then empty after addGoods(), or the kind's
    // "tell" function adds whole rows that fill it.
    QString title = {};
    QList<const char *> members = {}; ///< the first that isn't empty
    Titled titled = WithGoods;        ///< without data the column isn't shown, unless Always
    QString (*format)(const QString &text) = nullptr;
    const char *inside = nullptr; ///< the members' place: the first of this list
};

// Holds references to what viewDocument() has at hand, valid during the call of "tell"; nothing
// may keep a Source beyond it.
struct Source {
    const Json &document;
    const Json &body;
    const DocumentReader &reader;
};

// One entry of the table describes how a group of types is shown. The columns cover goods that are
// a plain list of objects; whatever is nested differently or stands outside that list is left to
// "tell".
struct Kind {
    QStringList types;
    QList<Column> columns = {}; ///< behind the number
    const char *goods = "";     ///< the list that they are of
    /// A body that says nothing, besides "{}"; %1 stands for the participant's INN.
    QString emptyBody = {};
    bool needsGoods = false; ///< without any the document is shown as text
    /// Whether codes can be transferred from a document that is shown as text.
    Transfer transferOfText = Transfer::Disabled;
    bool needsSuccess = false; ///< codes are transferred only when the service has taken it
    // Runs after addGoods() and before the titles, so it may add, remove or inspect rows, and the
    // choice of hidden columns still takes its changes into account.
    void (*tell)(View &view, const Source &source) = nullptr; ///< whatever no column tells
};

/// The same document, when it has been uploaded as a file.
QStringList withFiles(const QString &type)
{
    return {type, type + "_XML", type + "_CSV"};
}

const QString codeTitle = "КИ (Код идентификации)";

// The column of codes stays visible even when no row has one. Several members are alternatives,
// tried in order; an empty list means that "tell" supplies the rows.
Column codes(const QList<const char *> &members)
{
    return {codeTitle, members, Column::Always};
}

// Shared by withdrawals by code and by GTIN, whose bodies name the reason, the paper, the importer
// and the buyer alike.
void tellWithdrawal(View &view, const Source &source)
{
    const Json &body = source.body;
    if (const QString reason = trimmed(body, "action"); !reason.isEmpty())
        view.particulars << "Причина вывода из оборота: " + LK_Prichina(reason) + " (" + reason +
                                ")";

    const QString type = trimmed(body, "document_type");
    // Type "UTD", number "15" and date "01.02.2024" give "Универсальный передаточный документ № 15
    // от 01.02.2024". For "OTHER" the type says nothing, so the custom name stands in its place.
    // With all parts missing the text is empty and addLine() omits the line.
    QString paper = (type == "OTHER" ? QString() : PrimaryDocTypeText(type)) +
                    trimmed(body, "primary_document_custom_name");
    if (const QString number = trimmed(body, "document_number"); !number.isEmpty())
        paper += " № " + number;
    if (const QString date = trimmed(body, "document_date"); !date.isEmpty())
        paper += " от " + DocDateToText(date);
    addLine(view, "Первичный документ: ", paper);

    QString importer;
    if (const QString country = trimmed(body, "destination_country_code"); !country.isEmpty())
        importer = "Код страны импортера: " + EaeuCountryText(country);
    if (const QString id = textOf(body, "importer_id"); !id.trimmed().isEmpty())
        importer += "   ИНН (или аналог) импортера: " + id;
    // Trimmed because the importer's id brings three blanks that separate it from the country;
    // without a country they would open the line.
    addLine(view, {}, importer.trimmed());

    addLine(view, "ИНН Покупателя: ", textOf(body, "buyer_inn"));
    addLine(view, "Описание причины: ", textOf(body, "withdrawal_type_other"));
    addLine(view, "Идентификатор гос. контракта: ", textOf(body, "state_contract_id"));
}

// Shows the parties of a delivery from abroad, and prepares the data from which acceptance() can
// compose the answer to it.
void tellDelivery(View &view, const Source &source)
{
    const auto text = [&](const char *member) { return textOf(source.body, member); };
    Delivery delivery{.documentId = view.id,
                      .senderInn = text("sender_inn"),
                      .senderName = text("sender"),
                      .recipientInn = text("receiver_inn"),
                      .recipientName = text("receiver"),
                      .exporterId = text("exporter_taxpayer_id"),
                      .exporterName = text("exporter_name"),
                      .documentNumber = text("document_num"),
                      .documentDate = text("document_date"),
                      .transferDate = text("transfer_date"),
                      .products = {}};
    view.particulars << "Экспортер:  " + delivery.exporterName + "    ID: " + delivery.exporterId
                     << "Оператор ЕЭАС:  " + delivery.senderName + "    ID: " + delivery.senderInn
                     << "Получатель:  " + delivery.recipientName +
                            "    ИНН: " + delivery.recipientInn;
    // The parties are shown in any state, but view.delivery is filled only while the delivery
    // waits. In other states there is nothing left to accept.
    if (view.status != "WAIT_ACCEPTANCE")
        return;
    // Cost and tax are copied as the raw text of the body, not as the formatted cells of the
    // table, because acceptance() parses them as numbers.
    for (const Json &product : memberOf(source.body, "products"))
        delivery.products.append({textOf(product, "uit_code"), textOf(product, "tnved_code"),
                                  textOf(product, "product_cost"), textOf(product, "product_tax")});
    view.delivery = delivery;
}

void tellWriteOff(View &view, const Source &source)
{
    const Json &body = source.body;
    // Replaces the status line that describeHead() wrote; without a reason the document's status
    // remains there.
    if (const QString reason = LK_Prichina(textOf(body, "dropoutReason")); !reason.isEmpty())
        view.statusLine = "Причина выбытия: " + reason;
    addLine(view, "Адрес выбытия:  ", textOf(body, "address"));
    if (const QString number = textOf(body, "sourceDocNum"); !number.isEmpty())
        view.particulars << "Первичный документ №:  " + number + " от " +
                                textOf(body, "sourceDocDate");
    // These codes come on top of the rows that addGoods() made from "products". The empty first
    // cell belongs to the number, and the column for the GTIN stays unfilled.
    for (const Json &code : memberOf(body, "sntins"))
        view.rows.push_back({QString(), textOf(code)});
}

// Each change lists codes and the permits that apply to all of them. Three codes with two permits
// become three rows, each with the text of both permits.
void tellPermits(View &view, const Source &source)
{
    for (const Json &change : memberOf(source.body, "codes")) {
        // Begins anew for every change, otherwise the permits of one would pass to the codes of
        // the next.
        QString permits;
        for (const Json &permit : memberOf(change, "permitDocs"))
            permits += permitText(textOf(permit, "permitDocType")) +
                       textOf(permit, "permitDocNumber") + " от " + textOf(permit, "permitDocDate");
        for (const Json &code : memberOf(change, "code"))
            view.rows.push_back({QString(), textOf(code), permits});
    }
}

void tellPackages(View &view, const Source &source)
{
    const Json &packages = memberOf(source.body, "aggregationUnits");
    const Json &products = memberOf(source.body, "products");
    // Such a body has a flat form: the package's code is the "cis" of the first product, and the
    // packed codes are in "cisesList". The front element may be read only after the check that the
    // array has one.
    if (packages.empty()) {
        if (products.is_array() && !products.empty())
            view.package = textOf(products.front(), "cis");
        for (const Json &code : memberOf(source.body, "cisesList"))
            view.rows.push_back({QString(), textOf(code)});
        return;
    }
    QStringList packageCodes; // one alone would claim the goods of all
    for (const Json &package : packages) {
        packageCodes << textOf(package, "unitSerialNumber");
        // "uitus" describe each unit, "sntins" are bare codes. If just the latter occur, the
        // columns for name, group and emission type have no data and addTitles() hides them.
        for (const Json &unit : memberOf(package, "uitus"))
            view.rows.push_back({QString(), textOf(unit, "sntin"), textOf(unit, "name"),
                                 TovarGruppa(textOf(unit, "productGroup")),
                                 EmissionType(textOf(unit, "emissionType"))});
        for (const Json &code : memberOf(package, "sntins"))
            view.rows.push_back({QString(), textOf(code)});
    }
    view.package = packageCodes.join(", ");
}

void tellCustomsPackage(View &view, const Source &source)
{
    const QString package = textOf(source.body, "atk");
    // A disaggregation can name several packages; they are its goods and fill the "ATK" column, so
    // no package is named above the table. startsWith() covers the _XML and _CSV types as well.
    if (package.isEmpty() || view.type.startsWith("ATK_DISAGGREGATION"))
        return;
    view.packageTitle = "Агрегированный таможенный код (АТК):";
    view.package = package;
    // The kind of change follows the code after four blanks, in the same field: "ABC" with change
    // "ADD" would read "ABC    ADD". Thus view.package isn't a bare code here.
    const QString change = textOf(source.body, "transformation_type");
    if (view.type.startsWith("ATK_TRANSFORMATION") && !change.isEmpty())
        view.package += "    " + change;
}

// The sender comes from the document around the receipt; address, cashier and goods come from the
// receipt itself.
void tellReceipt(View &view, const Source &source)
{
    const auto sender = [&](const char *member) { return textOf(source.document, member); };
    QString line;
    if (!sender("senderName").isEmpty())
        line = "Отправитель: " + sender("senderName");
    // Without a name the line has to open with the label itself, so an INN alone gives
    // "Отправитель:  ИНН: " and the number.
    if (!sender("senderInn").isEmpty())
        line = (line.isEmpty() ? u"Отправитель:"_qs : line) + "  ИНН: " + sender("senderInn");
    if (!sender("senderKpp").isEmpty())
        line += ",  КПП: " + sender("senderKpp");
    view.particulars << line;

    // The receipt is JSON written as a text inside the body, hence the second parsing. If it can't
    // be parsed, it becomes null and the table gets no rows.
    const Json receipt = parseJson(textOf(source.body, "receipt").toUtf8()).value_or(Json());
    const auto text = [&](const char *member) { return textOf(receipt, member); };
    line.clear();
    if (!text("retailAddress").isEmpty())
        line = "Адрес расчета: " + text("retailAddress") + "  ";
    if (!text("retailPlace").isEmpty())
        line += "Место расчета: " + text("retailPlace");
    addLine(view, {}, line);
    view.particulars << "Фискальный накопитель №: " + text("fiscalDriveNumber")
                     << "Кассир: " + text("operator");

    const GroupDescription &group = descriptionOf(source.reader.productGroup);
    for (const Json &item : memberOf(receipt, "items")) {
        // Whether "codeString" is used depends on the reader's product group; for groups whose
        // receipts don't tell codes it is ignored and the product id takes its place below.
        QString code = group.receiptsTellCodes ? textOf(item, "codeString") : QString();
        code.replace("\\u001D", GS);
        // The code is cut at the group's identifierLength: with 25, the first 25 characters are
        // the identifier and the rest goes to the "Код проверки" column. Without a code the first
        // cell is the product id and the second stays empty.
        view.rows.push_back(
            {QString(),
             code.isEmpty() ? textOf(item, "productId") : code.left(group.identifierLength),
             code.mid(group.identifierLength), textOf(item, "name"),
             roubles(textOf(item, "price"))});
    }
    // Set for every receipt, even when none of its rows has a check part.
    view.hasCheckParts = true;
}

// Types must not occur in two entries, as kindOf() takes the first that matches. The order of
// columns matters too: their indices start at 1, and View::Code, View::OldCode and the rows that
// "tell" functions append depend on them.
QList<Kind> makeKinds()
{
    const auto always = Column::Always;
    // This and the next text are compared character by character in viewDocument(), so spacing and
    // the order of members count. They mark bodies that parse well but hold no content.
    const QString nothingShipped = R"({"withdrawal_from_turnover":false,"sale":false})";
    const QString nothingPacked = R"({"trade_participant_inn":"%1"})";
    const Column customsCode{"Код ТН ВЭД", {"tnved_code"}};
    // The service gives this price in kopecks. The columns of EAS_CROSSBORDER show theirs without
    // a format, just as they come.
    const Column price{"Цена", {"product_cost"}, Column::WithGoods, roubles};
    const QList<Column> shipped = {codes({"uit_code", "uitu_code"}),
                                   {"Наименование", {"product_description"}, always}};
    const QList<Column> writtenOff = {codes({"uit", "uitu"}), {"", {"cancellation_reason"}}};
    const char *certificate = "certificate_document_data";

    return {
        {.types = withFiles("OST_DESCRIPTION"),
         .columns = {{"GTIN", {"gtin"}},
                     {"Целевой пол", {"product_gender"}},
                     {"Способ выпуска", {"release_method"}},
                     {"Код ТН ВЭД", {"tnved_code_2"}}},
         .goods = "products_list",
         .tell =
             [](View &view, const Source &) {
                 // This document lists GTINs instead of single codes, so the transfer gets another
                 // caption. Hidden set here lasts, because viewDocument() changes the transfer
                 // afterwards only if it is still Offered or the document is shown as text.
                 view.transferCaption = "Сохранить GTIN";
                 if (!hasData(view, View::Code))
                     view.transfer = Transfer::Hidden;
             }},
        {.types = withFiles("LP_INTRODUCE_OST"),
         .columns = {codes({"ki", "kitu"})},
         .goods = "products_list",
         .needsGoods = true,
         .transferOfText = Transfer::Hidden},
        {.types = withFiles("LP_INTRODUCE_GOODS"),
         .columns = {codes({"uit_code", "uitu_code"}),
                     {"Дата производства", {"production_date"}},
                     customsCode},
         .goods = "products",
         .needsGoods = true,
         .transferOfText = Transfer::Hidden},
        {.types = {"LK_CONTRACT_COMMISSIONING"},
         .columns = {codes({"uit", "uitu"}),
                     {"Дата производства", {"production_date"}},
                     customsCode},
         .goods = "products_list"},
        {.types = {"LP_GOODS_IMPORT"},
         .columns = {codes({"uit_code"}), customsCode},
         .goods = "products"},
        {.types = {"EAS_CROSSBORDER_EXPORT", "EAS_CROSSBORDER_EXPORT_CSV"},
         .columns = {codes({"uit_code", "cis"}),
                     {"Описание", {"product_description"}},
                     {"Упаковка", {"pack_type"}},
                     {"ГТИН", {"gtin"}}},
         .goods = "products",
         .tell =
             [](View &view, const Source &source) {
                 // The recipient named by the document itself wins over the one in its body. If
                 // neither has one, the usual status line stays.
                 QString recipient = textOf(source.document, "receiverInn");
                 if (recipient.isEmpty())
                     recipient = textOf(source.body, "receiver_inn");
                 if (!recipient.isEmpty())
                     view.statusLine = "Получатель ИНН: " + recipient;
             }},
        {.types = {"CIS_INFORMATION_CHANGE"},
         .columns = {codes({}), {"Разрешительные документы", {}, always}},
         .tell = tellPermits},
        {.types = withFiles("SETS_AGGREGATION"),
         .columns = {{"КИН (Код идентификации набора)", {"unitSerialNumber"}, always},
                     {"Название", {"name"}, always},
                     {"Тип эмиссии", {"emissionType"}, always},
                     {"Тип", {"type"}, always},
                     {"Статус", {"status"}, always}},
         .goods = "aggregationUnits"},
        {.types = withFiles("CROSSBORDER"),
         .columns = {codes({"ki", "kitu"}),
                     customsCode,
                     {.title = "Разрешительный документ",
                      .members = {"certificate_type"},
                      .inside = certificate},
                     {.title = "Номер разрешительного документа",
                      .members = {"certificate_number"},
                      .inside = certificate},
                     {.title = "Дата", .members = {"certificate_date"}, .inside = certificate}},
         .goods = "products_list",
         .tell =
             [](View &view, const Source &source) {
                 // The exporter goes into the remark, and his country takes the place of the
                 // status in the status line.
                 view.remark = "Экспортер: " + textOf(source.body, "exporter_name");
                 view.statusLine =
                     "Страна экспортер: " + EaeuCountryText(textOf(source.body, "country_oksm"));
             }},
        {.types = withFiles("LK_INDI_COMMISSIONING"),
         .columns = {codes({"uit", "uitu"}),
                     {"Дата приемки", {"product_receiving_date"}, Column::WithGoods, dayToText},
                     {"Наименование товара", {"productName"}}},
         .goods = "products_list"},
        {.types = {"LP_FTS_INTRODUCE_XML", "LP_FTS_INTRODUCE_CSV"},
         .columns = {codes({"ki"})},
         .goods = "products_list"},
        {.types = {"LP_FTS_INTRODUCE"},
         .columns = {codes({"cis", "ki"}), {"", {"packType"}}},
         .goods = "products_list"},
        {.types = {"EAS_CROSSBORDER"},
         .columns = {codes({"uit_code"}),
                     {"ТН ВЭД", {"tnved_code"}, always},
                     {"Цена", {"product_cost"}, always},
                     {"НДС", {"product_tax"}, always},
                     {"Эмитент", {"emission_country_code"}, always, EmissionCountryText},
                     {"Наименование", {"product_description"}, always}},
         .goods = "products",
         .tell = tellDelivery},
        {.types = {"LP_ACCEPT_GOODS"},
         .columns = {codes({"uit_code"}), {"", {"product_description"}}, {"", {"accepted"}}},
         .goods = "products",
         .needsGoods = true},
        {.types = withFiles("LP_SHIP_GOODS") + withFiles("LP_SHIP_RECEIPT"),
         .columns = shipped,
         .goods = "products",
         .emptyBody = nothingShipped,
         .tell =
             [](View &view, const Source &) {
                 // Products without a code are dropped after addGoods(). As this precedes the
                 // titles and the decision on the transfer, a shipment with no codes left ends
                 // with the transfer disabled.
                 std::erase_if(view.rows, [](const GridModel::Row &row) {
                     return row.value(View::Code).isEmpty();
                 });
             }},
        {.types = withFiles("LK_RECEIPT"),
         .columns = {codes({"cis"}), price},
         .goods = "products",
         .needsSuccess = true,
         .tell =
             [](View &view, const Source &source) {
                 // The particulars are those of any withdrawal; permission to cancel is given for
                 // this kind alone, not for withdrawals by GTIN.
                 tellWithdrawal(view, source);
                 view.canBeCancelled = true;
             }},
        {.types = withFiles("LP_RETURN"),
         .columns = {codes({"ki"})},
         .goods = "products_list",
         .needsSuccess = true},
        {.types = withFiles("LK_REMARK"),
         .columns = {{"КИ (новый)", {"new_uin"}},
                     {"КИ (старый)", {"last_uin"}},
                     {"Наименование товара", {"name"}},
                     {"ГТИН", {"gtin"}},
                     {"ТН ВЭД", {"tnved_10"}},
                     {"Дата", {"remarking_date"}, Column::WithGoods, DocDateToText}},
         .goods = "products",
         .tell =
             [](View &view, const Source &source) {
                 // Of all kinds this one sets the flag, whether or not a cause is given.
                 view.isRemarkOfConcern = true;
                 if (const QString cause = trimmed(source.body, "remarking_cause");
                     !cause.isEmpty())
                     view.remark = "Причина перемаркировки: " + LK_Prichina(cause);
                 // Old codes may be missing from every row. The check needs the rows finished,
                 // which holds since "tell" runs after addGoods().
                 view.hasOldCodes = hasData(view, View::OldCode);
             }},
        {.types = {"LK_GTIN_RECEIPT"},
         .columns = {{"ГТИН (GTIN)", {"gtin"}, always}, {"Количество", {"gtin_quantity"}}},
         .goods = "products",
         .needsSuccess = true,
         .tell =
             [](View &view, const Source &source) {
                 // The goods are GTINs with quantities, so the transfer means a return into
                 // circulation and is captioned that way. needsSuccess keeps it disabled until the
                 // status is CHECKED_OK.
                 tellWithdrawal(view, source);
                 view.transferCaption = "ВЕРНУТЬ В ОБОРОТ";
             }},
        {.types = {"LK_RECEIPT_CANCEL"},
         .tell =
             [](View &view, const Source &source) {
                 addLine(view, "Id документа для отмены: ", trimmed(source.body, "lk_receipt_id"));
             }},
        {.types = {"LK_GTIN_RECEIPT_CANCEL"},
         .tell =
             [](View &view, const Source &source) {
                 // A cancellation by GTIN names its target in "lk_gtin_receipt_id", the one by
                 // code in "lk_receipt_id"; hence two entries.
                 addLine(view,
                         "Id документа для отмены: ", trimmed(source.body, "lk_gtin_receipt_id"));
             }},
        {.types = withFiles("LK_APPLIED_KM_CANCELLATION") + withFiles("LK_KM_CANCELLATION"),
         .columns = writtenOff,
         .goods = "km_list"},
        {.types = {"WRITE_OFF"},
         .columns = {codes({"cis"}), {"ГТИН", {"gtin"}, always}},
         .goods = "products",
         .tell = tellWriteOff},
        {.types = withFiles("AGGREGATION_DOCUMENT"),
         .columns = {{codeTitle}, {"Наименование товара"}, {"Группа"}, {"Тип эмиссии"}},
         .tell = tellPackages},
        {.types = withFiles("DISAGGREGATION_DOCUMENT"),
         .columns = {codes({"uitu"})},
         .goods = "products_list"},
        {.types = withFiles("REAGGREGATION_DOCUMENT"),
         .columns = {codes({"uit_uitu", "kitu"})},
         .goods = "uit_uitu_list",
         .tell = [](View &view,
                    const Source &source) { view.package = textOf(source.body, "uitu"); }},
        {.types = withFiles("ATK_AGGREGATION"),
         .columns = {codes({"ki"})},
         .goods = "products_list",
         .emptyBody = nothingPacked,
         .tell = tellCustomsPackage},
        {.types = withFiles("ATK_TRANSFORMATION"),
         .columns = {codes({"ki"}), {"Наименование", {"name"}, always}},
         .goods = "products_list",
         .emptyBody = nothingPacked,
         .tell = tellCustomsPackage},
        {.types = withFiles("ATK_DISAGGREGATION"),
         .columns = {{"ATK", {"atk"}, always}},
         .goods = "products_list",
         .emptyBody = nothingPacked,
         .tell = tellCustomsPackage},
        {.types = {"UNIVERSAL_CANCEL_DOCUMENT"},
         .tell =
             [](View &view, const Source &source) {
                 // Called even if the body is empty, by an exception in viewDocument(), because
                 // the sender is read from the document and not from its body.
                 view.remark = "ОТПРАВИТЕЛЬ: " + textOf(source.document, "senderName") +
                               "  ИНН: " + textOf(source.document, "senderInn");
                 view.isText = true;
             }},
        {.types = {"RECEIPT", "RECEIPT_RETURN"},
         .columns = {codes({}),
                     {"Код проверки", {}, always},
                     {"Наименование товара", {}, always},
                     {"Цена", {}, always}},
         .tell = tellReceipt},
    };
}

// Returns null for a type that the table doesn't have. The table is built on the first call and
// kept, so the pointer stays valid.
const Kind *kindOf(const QString &type)
{
    static const QList<Kind> kinds = makeKinds();
    const auto found = std::find_if(kinds.begin(), kinds.end(),
                                    [&](const Kind &kind) { return kind.types.contains(type); });
    return found == kinds.end() ? nullptr : &*found;
}

// Laying out

QString cellText(const Column &column, const Json &product)
{
    const Json *place = &product;
    // Some values lie in a nested list, as the certificate does in CROSSBORDER; its first element
    // is used. A product without that list gets an empty cell, and no format is applied.
    if (column.inside) {
        const Json &list = memberOf(product, column.inside);
        if (!list.is_array() || list.empty())
            return {};
        place = &list.front();
    }
    QString text;
    // The members are alternatives: with {"uit_code", "uitu_code"} a single item gives its own
    // code, and a package, which lacks the first, gives the second.
    for (const char *member : column.members) {
        text = textOf(*place, member);
        if (!text.isEmpty())
            break;
    }
    // A format is also called with an empty text when no member has a value, so each one must cope
    // with that.
    return column.format ? column.format(text) : text;
}

void addGoods(View &view, const Kind &kind, const Json &body)
{
    for (const Json &product : memberOf(body, kind.goods)) {
        // Starts with one empty cell for the number, so that the first column of the kind lands at
        // index 1, as in addTitles().
        GridModel::Row row(1);
        for (const Column &column : kind.columns)
            row << cellText(column, product);
        view.rows.push_back(std::move(row));
    }
}

// Needs the finished rows, because a column without data is hidden. It keeps its title and index
// nevertheless, so View::Code and the others still point to the right cells.
void addTitles(View &view, const Kind &kind)
{
    view.titles << "№";
    for (const Column &column : kind.columns) {
        // Taken before the title is added: after "№" the size is 1, which is the index of the
        // first column's cells.
        const int place = int(view.titles.size());
        view.titles << column.title;
        if (column.titled != Column::Always && !hasData(view, place))
            view.hiddenColumns << place;
    }
}

/// What all kinds of documents have.
View describeHead(const Json &document)
{
    View view;
    // Answers name the id in one of two members; "number" is preferred. tellDelivery() later uses
    // this id as the one of the document to be accepted.
    view.id = textOf(document, "number");
    if (view.id.isEmpty())
        view.id = textOf(document, "documentId");
    QString date = trimmed(document, "docDate");
    // Longer text is taken for a full time stamp, such as "2024-02-01T10:00:00Z" with twenty
    // characters, and gets the word "от" before it. An empty date adds nothing to number and
    // heading.
    if (date.size() > 15)
        date = "  от " + ApiTimeToText(date, " ");
    view.number = view.id + date;

    // The download status, if there is one, counts for everything below: the status line,
    // acceptance, and whether codes can be transferred.
    view.status = trimmed(document, "downloadStatus");
    if (view.status.isEmpty())
        view.status = textOf(document, "status");
    // Wider than the test for needsSuccess, which takes CHECKED_OK alone: a delivery that waits
    // for its acceptance counts as accepted here.
    view.isAccepted =
        QStringList{"CHECKED_OK", "ACCEPTED", "WAIT_ACCEPTANCE"}.contains(view.status);
    view.statusLine =
        "СТАТУС: " + StatusDocument(view.status) + "  " + textOf(document, "downloadDesc");
    view.type = textOf(document, "type");
    view.heading = "Документ: " + TypeDocument(view.type) + " (" + view.type + ")" + date;

    QStringList errors;
    for (const Json &error : memberOf(document, "errors"))
        errors << textOf(error);
    // Empty entries go first, otherwise the heading of the error list could stand there with
    // nothing below it.
    errors.removeAll(QString());
    if (!errors.isEmpty())
        view.particulars << "СПИСОК ОШИБОК" << errors;
    return view;
}
} // namespace

DocumentView viewDocument(const Json &document, const DocumentReader &reader)
{
    View view = describeHead(document);
    const Kind *kind = kindOf(view.type);
    // An unknown type still gets its heading, status and errors, but no table and no transfer.
    if (!kind) {
        view.transfer = Transfer::Disabled;
        return view;
    }

    // Receipts carry their JSON text in "content", other documents in "body". Text that can't be
    // parsed becomes null and counts as empty below.
    const bool isReceipt = view.type == "RECEIPT" || view.type == "RECEIPT_RETURN";
    const QString text = trimmed(document, isReceipt ? "content" : "body");
    const Json body = parseJson(text.toUtf8()).value_or(Json());
    // Four cases are empty: no object, "{}", unreadable text, and the kind's own emptyBody with
    // the INN put in. For an INN of "123" a body of {"trade_participant_inn":"123"} says nothing.
    const bool isEmpty = !body.is_object() || body.empty() ||
                         text == QString(kind->emptyBody).replace("%1", reader.inn);
    addGoods(view, *kind, body);
    // Some kinds are pointless as an empty table, so without rows they become text. This is
    // decided before "tell" runs, hence rows that it adds or removes don't change it.
    view.isText = isEmpty || (kind->needsGoods && view.rows.empty());
    // For a document shown as text the particulars are skipped, since there is no usable body to
    // read them from. The cancellation of an invoice is the exception.
    if (kind->tell && (!view.isText || view.type == "UNIVERSAL_CANCEL_DOCUMENT"))
        kind->tell(view, {document, body, reader});
    addTitles(view, *kind);

    // A text has no table to take codes from, so its kind decides alone. Otherwise an offered
    // transfer is withdrawn when there are no rows, or when success is needed: a return with
    // status "ACCEPTED" gets Disabled, with "CHECKED_OK" it stays Offered.
    if (view.isText)
        view.transfer = kind->transferOfText;
    else if (view.transfer == Transfer::Offered &&
             (view.rows.empty() || (kind->needsSuccess && view.status != "CHECKED_OK")))
        view.transfer = Transfer::Disabled;
    return view;
}
