/*
 * Checks a document against the operator's books and, when nothing is wrong, changes the codes
 * that it names. applyDocument finds the kind in a table, then gathers the faults: missing
 * members, unknown codes, codes of other owners, states that don't allow it. Without faults it
 * runs the kind's own function, if there is one, which may still refuse; last, each code gets its
 * new state, if the kind has one, and a link to the document. Between calls nothing is kept here
 * but constant tables, so the books passed in are the whole state.
 */
#include "document_effects.h"

#include <algorithm>

namespace
{
using Books = OperatorBooks;

/// What the operator wants of a document, and what it does to the codes in it.
struct DocumentKind {
    // The rows of kinds fill these fields by name, which C++ allows only in the order of
    // declaration. What a row leaves out stays empty or null, and the check or step for it is then
    // skipped.
    QString type;
    QStringList members = {};     ///< that it must have; "a|b" stands for one of the two
    QString list = {};            ///< the member with its goods
    QStringList listMembers = {}; ///< that each of these must have
    QStringList from = {};        ///< in which states a code may be; any when there are none
    QString to = {};              ///< the state afterwards; empty when it stays
    /// What else changes; returns what is wrong.
    QStringList (*apply)(Books &books, const Json &document, const QString &senderInn) = nullptr;
};

/// Tyres need no report of utilisation before they are introduced.
const QStringList fresh = {"EMITTED", "APPLIED"};

/// The new codes take the place of the ones before.
QStringList remark(Books &books, const Json &document, const QString &)
{
    // All new codes are checked before the first one changes, so a fault in the last product
    // leaves the earlier ones as they were. The table's row can't check the state, since the codes
    // in last_uin are collected too and need not be fresh.
    QStringList faults;
    for (const Json &product : memberOf(document, "products")) {
        const QString code = textOf(product, "new_uin");
        if (const QString status = books.unit(code).value_or(MarkedUnit()).status;
            !fresh.contains(status))
            faults << "Недопустимый статус кода " + code + ": " + status;
    }
    if (!faults.isEmpty())
        return faults;
    for (const Json &product : memberOf(document, "products")) {
        books.setStatus(textOf(product, "new_uin"), "INTRODUCED");
        if (const QString previous = textOf(product, "last_uin"); !previous.isEmpty())
            books.setStatus(previous, "REMARK_RETIRED");
    }
    return {};
}

QStringList correct(Books &books, const Json &document, const QString &)
{
    for (const Json &change : memberOf(document, "codes")) {
        const QString emissionType = textOf(change, "emissionType");
        if (emissionType.isEmpty())
            continue;
        for (const Json &code : memberOf(change, "code"))
            books.change(textOf(code), [&](MarkedUnit &unit) {
                // "1" means LOCAL and every other value FOREIGN, so a change with "2" makes its
                // codes FOREIGN.
                unit.emissionType = emissionType == "1" ? u"LOCAL"_qs : u"FOREIGN"_qs;
            });
    }
    return {};
}

/// The goods lie in the package from now on.
void pack(Books &books, const QString &package, const QStringList &codes)
{
    // The link is kept on both sides, children in the package and parent in each code, and the two
    // have to change together. Nothing is checked here: if a code already had a parent, the old
    // package would keep it among its children, so the codes have to be loose beforehand.
    books.change(package, [&](MarkedUnit &unit) { unit.children << codes; });
    for (const QString &code : codes)
        books.change(code, [&](MarkedUnit &unit) { unit.parent = package; });
}

/// Sets are coded before they have any goods, and circulate once they do.
QStringList formSets(Books &books, const Json &document, const QString &)
{
    // The table gives this kind no states, since the document mixes codes in two of them: the
    // set's is APPLIED and its goods are INTRODUCED. Both are checked here.
    QStringList faults;
    for (const Json &set : memberOf(document, "aggregationUnits")) {
        const QString code = textOf(set, "unitSerialNumber");
        const MarkedUnit unit = books.unit(code).value_or(MarkedUnit());
        // Only an applied SET code without goods will do; children would mean that the set has
        // been formed already. An unknown code is judged as a default-made unit.
        if (unit.packageType != "SET" || unit.status != "APPLIED" || !unit.children.isEmpty())
            faults << "Код " + code + " не является кодом нового набора";
        if (textOf(set, "aggregationType") != "SETS_AGGREGATION" || memberOf(set, "sntins").empty())
            faults << "Не заполнен состав набора " + code;
        for (const Json &product : memberOf(set, "sntins")) {
            const MarkedUnit goods = books.unit(textOf(product)).value_or(MarkedUnit());
            if (goods.status != "INTRODUCED" || !goods.parent.isEmpty())
                faults << "Код " + textOf(product) + " не может войти в набор";
        }
    }
    if (!faults.isEmpty())
        return faults;
    for (const Json &set : memberOf(document, "aggregationUnits")) {
        const QString code = textOf(set, "unitSerialNumber");
        QStringList goods;
        for (const Json &product : memberOf(set, "sntins"))
            goods << textOf(product);
        pack(books, code, goods);
        books.setStatus(code, "INTRODUCED");
    }
    return {};
}

// Undoes pack on both sides. The parent is cleared whatever it was, so the codes must be known to
// lie in this package: dissolve passes the package's own children, and changePackage compares the
// parents first.
void unpack(Books &books, const QString &package, const QStringList &codes)
{
    books.change(package, [&](MarkedUnit &unit) {
        for (const QString &code : codes)
            unit.children.removeAll(code);
    });
    for (const QString &code : codes)
        books.change(code, [](MarkedUnit &unit) { unit.parent.clear(); });
}

/// What was in the packages is loose again.
QStringList dissolve(Books &books, const Json &document, const QString &)
{
    QStringList faults;
    for (const Json &product : memberOf(document, "products_list")) {
        const QString atk = textOf(product, "atk");
        // Serves two kinds of document: ATK_DISAGGREGATION names the package in "atk",
        // DISAGGREGATION_DOCUMENT in "uitu".
        const QString package = atk.isEmpty() ? textOf(product, "uitu") : atk;
        // A copy, since unpack takes the codes out of the books' own list while it goes through
        // this one.
        const QStringList codes = books.unit(package).value_or(MarkedUnit()).children;
        if (codes.isEmpty())
            faults << "Упаковка " + package + " не найдена";
        unpack(books, package, codes);
        books.setStatus(package, "DISAGGREGATED");
    }
    return faults;
}

/// The operator makes up the new ATK himself.
QStringList formAtk(Books &books, const Json &document, const QString &senderInn)
{
    QStringList codes;
    for (const Json &product : memberOf(document, "products_list"))
        codes << textOf(product, "ki");
    const QString number = QString::number(books.unitsOf(senderInn).size());
    MarkedUnit atk;
    // The INN and a number padded with zeros to 25 characters in all: a ten-digit INN and 42 units
    // give the INN, 13 zeros and 42. That is shorter than the 31 characters of a marking code, so
    // collectCodes takes an ATK for a package.
    atk.cis = senderInn + number.rightJustified(25 - senderInn.size(), '0');
    atk.ownerInn = senderInn;
    atk.packageType = atk.generalPackageType = "ATK";
    atk.status = "INTRODUCED";
    // Must come before pack, which fills in the children of a unit in the books.
    books.enter(atk);
    pack(books, atk.cis, codes);
    return {};
}

/// More goods come into a package, or some are taken out.
QStringList changePackage(Books &books, const QString &package, bool isAdding,
                          const QStringList &codes)
{
    QStringList faults;
    for (const QString &code : codes) {
        const QString parent = books.unit(code).value_or(MarkedUnit()).parent;
        // Adding wants codes that lie nowhere; taking out wants codes whose parent is this very
        // package, so a code from another package is refused in both cases.
        if (isAdding ? !parent.isEmpty() : parent != package)
            faults << "Код " + code + (isAdding ? u" уже в упаковке"_qs : u" не в упаковке"_qs);
    }
    if (faults.isEmpty())
        (isAdding ? pack : unpack)(books, package, codes);
    return faults;
}

QStringList changeAtk(Books &books, const Json &document, const QString &senderInn)
{
    const QString atk = textOf(document, "atk");
    const MarkedUnit known = books.unit(atk).value_or(MarkedUnit());
    // applyDocument checks the owners of the codes, but collectCodes puts the contents of a
    // package in its place, so the ATK's own owner is checked here.
    if (known.packageType != "ATK" || known.ownerInn != senderInn)
        return {"АТК " + atk + " не найден"};
    QStringList codes;
    for (const Json &product : memberOf(document, "products_list"))
        codes << textOf(product, "ki");
    return changePackage(books, atk, textOf(document, "transformation_type") == "ADDING", codes);
}

QStringList repack(Books &books, const Json &document, const QString &senderInn)
{
    const QString package = textOf(document, "uitu");
    const MarkedUnit known = books.unit(package).value_or(MarkedUnit());
    if (known.children.isEmpty() || known.ownerInn != senderInn)
        return {"Упаковка " + package + " не найдена"};
    QStringList codes;
    // Each element fills either uit_uitu or kitu. The absent one reads as empty text, so joining
    // the two yields the one that is there; both filled would run together into one wrong code.
    for (const Json &product : memberOf(document, "uit_uitu_list"))
        codes << textOf(product, "uit_uitu") + textOf(product, "kitu");
    return changePackage(books, known.cis, textOf(document, "reaggregation_type") == "ADDING",
                         codes);
}

/// A package is entered with its first document.
QStringList formPackages(Books &books, const Json &document, const QString &senderInn)
{
    QStringList faults;
    // Codes seen so far in this document. The books don't change during the checks, so a code
    // listed in two packages would still look loose in both; this list catches it.
    QStringList packed;
    const Json &units = memberOf(document, "aggregationUnits");
    for (const Json &unit : units) {
        const QString package = textOf(unit, "unitSerialNumber");
        if (!books.unit(package).value_or(MarkedUnit()).children.isEmpty())
            faults << "Упаковка " + package + " уже сформирована";
        if (textOf(unit, "aggregationType") != "AGGREGATION" || memberOf(unit, "sntins").empty())
            faults << "Не заполнен состав упаковки " + package;
        for (const Json &content : memberOf(unit, "sntins")) {
            const QString code = textOf(content);
            const std::optional<MarkedUnit> known = books.unit(code);
            if (!known || !known->parent.isEmpty() || packed.contains(code))
                faults << "Код " + code + " не может войти в упаковку";
            packed << code;
        }
    }
    if (!faults.isEmpty())
        return faults;
    for (const Json &unit : units) {
        const QString package = textOf(unit, "unitSerialNumber");
        // Length tells the two sorts apart: an 18-character code becomes LEVEL1 and BOX, one of 31
        // a GROUP.
        const bool isTransport = package.size() <= 20;
        MarkedUnit entered = books.unit(package).value_or(MarkedUnit());
        if (entered.cis.isEmpty()) // else it was broken up
            entered.cis = package;
        entered.ownerInn = senderInn;
        entered.packageType = isTransport ? u"LEVEL1"_qs : u"GROUP"_qs;
        entered.generalPackageType = isTransport ? u"BOX"_qs : u"GROUP"_qs;
        entered.status = "INTRODUCED";
        // The variable is a copy, so its fields reach the books only here; pack comes after, as it
        // changes the unit in the books and not the copy.
        books.enter(entered);
        QStringList codes;
        for (const Json &content : memberOf(unit, "sntins"))
            codes << textOf(content);
        pack(books, package, codes);
    }
    return {};
}

// Finds the table row for a type by comparing the whole name; null for types without one. The
// pointer stays good, since the list is static and constant.
const DocumentKind *kindOf(const QString &type)
{
    static const QStringList cancellation = {"cancellation_doc_date", "cancellation_doc_number",
                                             "cancellation_reason", "trade_participant_inn"};
    // There are two sorts of row. One without apply moves its codes to the state in to; one with
    // apply names no such state and leaves the changes to its function. from holds for both sorts.
    // The list is built on the first call, and cancellation stands before it because two rows copy
    // it.
    static const QList<DocumentKind> kinds = {
        {.type = "LP_INTRODUCE_GOODS",
         .members = {"participant_inn", "production_date", "producer_inn", "owner_inn",
                     "production_type"},
         .list = "products",
         .listMembers = {"uit_code|uitu_code", "production_date", "tnved_code"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "LK_CONTRACT_COMMISSIONING",
         .members = {"producer_inn", "owner_inn", "production_date", "production_order"},
         .list = "products_list",
         .listMembers = {"uit|uitu", "production_date", "tnved_code"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "LK_INDI_COMMISSIONING",
         .members = {"participant_inn", "product_receiving_date"},
         .list = "products_list",
         .listMembers = {"uit|uitu", "product_receiving_date"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "CROSSBORDER",
         .members = {"trade_participant_inn", "sender_tax_number", "exporter_name", "country_oksm",
                     "import_date", "primary_document_number", "primary_document_date"},
         .list = "products_list",
         .listMembers = {"ki|kitu", "tnved_code"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "LP_GOODS_IMPORT",
         .members = {"participant_inn", "declaration_number", "declaration_date", "customs_code",
                     "decision_code"},
         .list = "products",
         .listMembers = {"uit_code"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "LP_FTS_INTRODUCE",
         .members = {"trade_participant_inn", "declaration_number", "declaration_date"},
         .list = "products_list",
         .listMembers = {"ki"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "LP_INTRODUCE_OST",
         .members = {"trade_participant_inn"},
         .list = "products_list",
         .listMembers = {"ki|kitu"},
         .from = fresh,
         .to = "INTRODUCED"},
        {.type = "LP_ACCEPT_GOODS",
         .members = {"release_order_number", "trade_sender_inn", "trade_recipient_inn",
                     "transfer_date", "acceptance_date"},
         .list = "products",
         .listMembers = {"uit_code", "accepted"},
         .from = {"WAIT_SHIPMENT"},
         .to = "INTRODUCED"},
        // Is given the withdrawal that it takes back.
        {.type = "LK_RECEIPT_CANCEL", .from = {"RETIRED"}, .to = "INTRODUCED"},
        {.type = "LK_RECEIPT",
         .members = {"inn", "action", "action_date"},
         .list = "products",
         .listMembers = {"cis"},
         .from = {"INTRODUCED"},
         .to = "RETIRED"},
        {.type = "LP_RETURN",
         .members = {"return_type", "trade_participant_inn"},
         .list = "products_list",
         .listMembers = {"ki", "paid|primary_document_number"},
         .from = {"RETIRED"},
         .to = "INTRODUCED"},
        {.type = "LK_APPLIED_KM_CANCELLATION",
         .members = cancellation,
         .list = "km_list",
         .listMembers = {"uit|uitu", "cancellation_reason"},
         .from = {"INTRODUCED"},
         .to = "WRITTEN_OFF"},
        {.type = "LK_KM_CANCELLATION",
         .members = cancellation,
         .list = "km_list",
         .listMembers = {"uit|uitu", "cancellation_reason"},
         .from = fresh,
         .to = "WRITTEN_OFF"},
        {.type = "WRITE_OFF",
         .members = {"participantId", "dropoutReason", "sourceDocType", "sourceDocDate",
                     "sourceDocNum"},
         .list = "sntins",
         .from = {"INTRODUCED"},
         .to = "WRITTEN_OFF"},
        {.type = "LK_REMARK",
         .members = {"participant_inn", "remarking_date", "remarking_cause"},
         .list = "products",
         .listMembers = {"new_uin", "remarking_date", "tnved_10"},
         .apply = remark},
        {.type = "CIS_INFORMATION_CHANGE",
         .members = {"participantInn"},
         .list = "codes",
         .listMembers = {"code"},
         .apply = correct},
        {.type = "SETS_AGGREGATION",
         .members = {"participantId"},
         .list = "aggregationUnits",
         .listMembers = {"unitSerialNumber", "aggregationType", "sntins"},
         .apply = formSets},
        {.type = "AGGREGATION_DOCUMENT",
         .members = {"participantId"},
         .list = "aggregationUnits",
         .listMembers = {"unitSerialNumber", "aggregationType", "sntins"},
         .from = {"EMITTED", "APPLIED", "INTRODUCED"},
         .apply = formPackages},
        {.type = "REAGGREGATION_DOCUMENT",
         .members = {"participant_inn", "reaggregation_type", "uitu"},
         .list = "uit_uitu_list",
         .listMembers = {"uit_uitu|kitu"},
         .apply = repack},
        {.type = "DISAGGREGATION_DOCUMENT",
         .members = {"participant_inn"},
         .list = "products_list",
         .listMembers = {"uitu"},
         .apply = dissolve},
        {.type = "ATK_AGGREGATION",
         .members = {"trade_participant_inn"},
         .list = "products_list",
         .listMembers = {"ki"},
         .apply = formAtk},
        {.type = "ATK_TRANSFORMATION",
         .members = {"trade_participant_inn", "atk", "transformation_type"},
         .list = "products_list",
         .listMembers = {"ki"},
         .apply = changeAtk},
        {.type = "ATK_DISAGGREGATION",
         .members = {"trade_participant_inn"},
         .list = "products_list",
         .listMembers = {"atk"},
         .apply = dissolve},
        {.type = "EAS_CROSSBORDER_EXPORT",
         .members = {"sender_inn", "receiver_country_code", "document_num", "document_date",
                     "transfer_date"},
         .list = "products",
         .listMembers = {"cis"},
         .from = {"INTRODUCED"},
         .to = "RETIRED"},
    };
    for (const DocumentKind &kind : kinds) {
        if (kind.type == type)
            return &kind;
    }
    return nullptr;
}

bool hasMember(const Json &node, const QString &alternatives)
{
    // For "uit|uitu" an element with only uitu passes: uit is null, uitu is not. A member whose
    // value is null counts as absent.
    for (const QString &name : alternatives.split('|')) {
        if (!memberOf(node, name.toUtf8().constData()).is_null())
            return true;
    }
    return false;
}

// Collects every absent member instead of stopping at the first, so one answer names them all.
QStringList missingMembers(const DocumentKind &kind, const Json &document)
{
    QStringList faults;
    for (const QString &name : kind.members) {
        if (!hasMember(document, name))
            faults << "Не заполнено поле " + name;
    }
    if (kind.list.isEmpty())
        return faults;
    const Json &list = memberOf(document, kind.list.toUtf8().constData());
    // An empty list has to be caught here: all_of is true for no elements, so the loop below would
    // pass it.
    if (!list.is_array() || list.empty())
        return faults << "Пустой список " + kind.list;
    for (const QString &name : kind.listMembers) {
        if (!std::all_of(list.begin(), list.end(),
                         [&](const Json &element) { return hasMember(element, name); }))
            faults << "Не заполнено поле " + kind.list + "." + name;
    }
    return faults;
}

/// Codes have many names in the documents, but all look alike. What lies in a package counts too.
void collectCodes(const Books &books, const Json &node, QStringList &codes)
{
    if (node.is_string()) {
        const QString text = textOf(node);
        // Looked up for text that isn't a code: a package stands for its direct contents, and
        // packages among those are not opened further.
        const std::optional<MarkedUnit> package = books.unit(text);
        // The shape of a marking code: 01, a GTIN of 14 digits up to position 15, 21 at positions
        // 16 and 17, and at least 13 characters of serial number, 31 in all. Such a code counts as
        // itself even when it is a package with contents.
        if (text.size() >= 31 && text.startsWith("01") && text.mid(16, 2) == "21")
            codes << text;
        else if (package)
            codes << package->children;
    }
    // Numbers, booleans and null end here; arrays and objects are gone through, so codes are found
    // at any depth under any name.
    if (!node.is_structured())
        return;
    for (const Json &inner : node)
        collectCodes(books, inner, codes);
}
} // namespace

QStringList applyDocument(OperatorBooks &books, const QString &type, const Json &document,
                          const QString &documentId, const QString &senderInn)
{
    const DocumentKind *kind = kindOf(type);
    if (!kind)
        return {};
    QStringList faults = missingMembers(*kind, document);
    QStringList codes;
    // Before apply, not after: dissolve empties the packages, and their contents could no longer
    // be found through them.
    collectCodes(books, document, codes);
    if (codes.isEmpty())
        faults << "В документе нет ни одного кода";
    for (const QString &code : std::as_const(codes)) {
        const std::optional<MarkedUnit> unit = books.unit(code);
        if (!unit)
            faults << "Код " + code + " не найден";
        else if (unit->ownerInn != senderInn)
            faults << "Код " + code + " принадлежит другому участнику";
        else if (!kind->from.isEmpty() && !kind->from.contains(unit->status))
            faults << "Недопустимый статус кода " + code + ": " + unit->status;
    }
    if (faults.isEmpty() && kind->apply)
        faults = kind->apply(books, document, senderInn);
    if (!faults.isEmpty())
        return faults;
    for (const QString &code : std::as_const(codes)) {
        // Read again after apply, which may have changed the state: remark has just introduced the
        // new codes, and an earlier value would undo that. A unit is there for each code, or the
        // faults would have ended the call.
        const QString status = kind->to.isEmpty() ? books.unit(code)->status : kind->to;
        books.setStatus(code, status, documentId, type);
        // The time comes from the last entry of the history, so this has to follow setStatus.
        // Goods that are returned or accepted get a new time too.
        if (kind->to == "INTRODUCED")
            books.change(code,
                         [](MarkedUnit &unit) { unit.introduced = unit.history.last().time; });
    }
    return {};
}
