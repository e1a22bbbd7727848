#include "catalogue_fill.h"

#include "busy.h"
#include "check_digits.h"
#include "code_questions.h"
#include "code_table.h"
#include "dialogs.h"
#include "ean_of_code.h"
#include "filled_columns.h"
#include "group_description.h"
#include "operator_exchange.h"
#include "product_card.h"
#include "program_state.h"
#include "service_failure.h"
#include "text.h"

#include <QElapsedTimer>
#include <QHash>
#include <QThread>

#include <algorithm>
#include <optional>

namespace
{
constexpr int usualWait = 120; // seconds

/// What the catalogue is asked for. Empty for packages, those of a group of packs too.
QString catalogueKey(const QString &identifier)
{
    const qsizetype length = trimmedText(identifier).size();
    return length <= 12 || length == 25 ? QString() : eanOf(identifier);
}

/// The card of own goods; that of others the catalogue gives on another path, a hundred at a time.
HttpReply InfoTovarGS_sgKod(OperatorExchange &exchange, const QString &gtin)
{
    const HttpReply reply = exchange.askCatalogue("/v3/feed-product?gtin=" + urlPart(gtin));
    return reply.code == 403 ? GetProductNK(exchange, gtin) : reply;
}

bool agreesToWait(QWidget *asking, int seconds)
{
    return confirmed(asking, "Информация по GTIN, не принадлежащих производителю, ограничена со "
                             "стороны GS1 100 запросами \r\n"
                             "Для продолжения заполнения требуется перерыв " +
                                 QString::number(seconds) +
                                 " сек.\r\nВы уверены, что готовы к такому ожиданию?");
}

/// False when the user has had enough of it.
bool waitFor(QWidget *asking, int seconds)
{
    Busy busy(asking);
    busy.allowStop("ПРЕРВАТЬ");
    QElapsedTimer time;
    time.start();
    for (int passed = 0; passed <= seconds; passed = int(time.elapsed() / 1000)) {
        busy.progress("Перерыв по требованию ГС1. Осталось " + QString::number(seconds - passed) +
                          " сек.",
                      passed, seconds);
        if (busy.stopRequested())
            return false;
        QThread::msleep(50);
    }
    return true;
}

struct CatalogueData {
    FilledColumns::Cards cards = {};
    bool isComplete = false; ///< the catalogue has told of all of it
    QString failure = {};    ///< why not
};

CatalogueData readCatalogue(QWidget *asking, OperatorExchange &exchange, const QStringList &gtins)
{
    CatalogueData data;
    bool isAllTold = true;
    auto busy = std::make_optional<Busy>(asking);
    for (qsizetype i = 0; i < gtins.size(); ++i) {
        busy->progress("Получение данных из ГС1", int(i), int(gtins.size()));
        HttpReply reply = InfoTovarGS_sgKod(exchange, gtins.at(i));
        if (reply.code == 429) {
            const int told = retryAfter(reply).value_or(0);
            const int seconds = told > 0 ? told : usualWait;
            busy.reset(); // its hourglass and bar would stand over the question
            if (!agreesToWait(asking, seconds) || !waitFor(asking, seconds))
                return data;
            busy.emplace(asking);
            reply = InfoTovarGS_sgKod(exchange, gtins.at(i));
        }
        if (reply.code == 0) {
            data.failure = failureText(
                Service::Catalogue, reply,
                {.unanswered =
                     "Сервер Национального каталога не доступен или отсутствует интернет"});
            return data;
        }
        if (reply.code == 401) {
            data.failure = failureText(Service::Catalogue, reply,
                                       {.refused = "Ошибка получения данных из GS1 rus (%1). %2"});
            return data;
        }
        const Json answer = readAnswer(reply);
        const Json &cards = memberOf(answer, "result");
        if (reply.code == 200 && cards.is_array() && !cards.empty())
            data.cards.emplace_back(gtins.at(i), cards.back());
        // Any other failure does not say that there is no card.
        else if (!cards.is_array() && reply.code != 404)
            isAllTold = false;
    }
    data.isComplete = isAllTold;
    return data;
}

/// The most cards that one request may ask for.
constexpr int batchSize = 25;

/// How many of them the participant wants at once.
int batchOf(const ProgramState &state)
{
    const int batch = state.settings.ReadInteger(state.participant.inn(), "CountNK", batchSize);
    return batch < 1 ? batchSize : std::min(batch, batchSize);
}

/// Cards of these goods, own or others'.
HttpReply RequestRekvizitGS(OperatorExchange &exchange, const QStringList &gtins)
{
    const QString query = "?gtins=" + gtins.join(u';');
    const HttpReply reply = exchange.askCatalogue("/v3/feed-product" + query);
    const bool isAnswered = reply.code == 0 || reply.code == 200;
    return isAnswered ? reply : exchange.askCatalogue("/v3/product" + query);
}

/// Takes the cards out of the list of those that are wanted. False when the rest isn't to be asked
/// for.
bool FillRekvizitBatches(QWidget *asking, OperatorExchange &exchange, QStringList &wanted, int size,
                         CatalogueData &data)
{
    const QStringList gtins = wanted;
    auto busy = std::make_optional<Busy>(asking);
    for (qsizetype i = 0; i < gtins.size(); i += size) {
        busy->progress("Получение данных из ГС1", int(i), int(gtins.size()));
        const QStringList batch = gtins.mid(i, size);
        const HttpReply reply = RequestRekvizitGS(exchange, batch);
        const Json answer = readAnswer(reply);
        const Json &cards = memberOf(answer, "result");
        for (const Json &card : cards.is_array() ? cards : Json::array()) {
            const QString gtin = cardEan(card);
            if (!textOf(card, "good_name").isEmpty() && wanted.removeOne(gtin))
                data.cards.emplace_back(gtin, card);
        }
        // One that isn't there is no failure, nor does it stop the others.
        if (reply.code == 200 || (reply.code == 404 && batch.size() == 1))
            continue;
        data.isComplete = false;
        busy.reset(); // its hourglass and bar would stand over the question
        const QString failure =
            reply.code == 0
                ? u"ОШИБКА!\r\nНациональный каталог не доступен или отсутствует интернет"_qs
                : QString("ОШИБКА (%1)!\r\nНе удалось получить реквизиты по ГТИН из каталога")
                      .arg(reply.code);
        const bool isLast = i + size >= gtins.size();
        // A whole batch may still be asked for one by one.
        if (isLast && (size == 1 || batch.size() < size)) {
            showError(asking, failure);
            return false;
        }
        if (!confirmed(asking, failure + "\r\nПродолжить заполнение?"))
            return false;
        busy.emplace(asking);
    }
    return true;
}

/// For groups whose attributes have places of their own.
CatalogueData GetAllRekvizitGS(QWidget *asking, OperatorExchange &exchange, QStringList gtins)
{
    gtins.removeIf([](const QString &gtin) { return gtin.size() < 13 || !IsDigits(gtin); });
    CatalogueData data{.isComplete = true};
    // A batch leaves out what it doesn't find; asked for alone it may be there.
    if (FillRekvizitBatches(asking, exchange, gtins, batchOf(exchange.state()), data))
        FillRekvizitBatches(asking, exchange, gtins, 1, data);
    return data;
}

/// Whether the table has quantities of goods in place of codes.
bool holdsGtins(const CodeTable &table)
{
    for (int row = 0; row < table.rows(); ++row) {
        const QString identifier = trimmedText(table.text(row, CodeTable::Identifier));
        if (!IsDigits(identifier) || identifier.size() < 13 || identifier.size() > 14)
            return false;
    }
    return table.rows() > 0;
}

/// What was asked for earlier. It stays in the rows of which the catalogue hasn't told anything.
QList<int> keptColumns(const CodeTable &table)
{
    const CodeLayout layout = table.layout();
    // These two are filled in any case.
    const CodeLayout ofGtins =
        holdsGtins(table) ? codeLayout(TableContent::Gtins).sliced(3, 2) : CodeLayout();
    QList<int> columns;
    for (int column = 0; column < layout.size(); ++column) {
        const CodeColumn &own = layout.at(column);
        const bool isStatus =
            own.fact == &CodeFacts::status || own.fact == &CodeFacts::extendedStatus;
        const bool isOfGtins =
            std::any_of(ofGtins.begin(), ofGtins.end(),
                        [&own](const CodeColumn &other) { return other.title == own.title; });
        if (own.isAnswer && !own.title.isEmpty() && !isStatus && !isOfGtins)
            columns << column;
    }
    return columns;
}

/// Returns how many codes there is no card for.
int showCards(CodeTable &table, const QList<LabelAttribute> &places, const CatalogueData &data)
{
    // Rows of which the catalogue has told nothing keep what they have.
    const QList<int> kept = data.isComplete ? QList<int>() : keptColumns(table);
    QList<CodeColumn> present;
    for (const int column : kept)
        present << table.layout().at(column);
    const FilledColumns columns(places, present, data.cards);
    const CodeLayout &ofGtins = codeLayout(TableContent::Gtins);
    const bool hasGtins = !places.isEmpty() && holdsGtins(table);
    CodeLayout layout = columns.layout();
    if (hasGtins)
        std::ranges::copy(ofGtins, layout.begin());

    QHash<QString, GridModel::Row> cellsOf;
    for (const auto &[key, card] : data.cards)
        cellsOf.insert(key, columns.cellsOf(card));
    std::vector<GridModel::Row> keptRows;
    for (int row = 0; !kept.isEmpty() && row < table.rows(); ++row) {
        QStringList texts;
        for (const int column : kept)
            texts << table.text(row, column);
        keptRows.push_back(columns.arranged(texts));
    }

    int missing = 0;
    const GridModel::OneChange change(table);
    constexpr int firstDetail = 3; // of the layout
    const int first = table.setDetails(layout) + FilledColumns::First - firstDetail;
    for (int column = CodeTable::Identifier; hasGtins && column < firstDetail; ++column)
        table.setTitle(column, ofGtins.at(column).title);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const QString key = catalogueKey(rows[i].value(CodeTable::Identifier));
            GridModel::Row cells = cellsOf.value(key);
            // Where labels name each attribute, packages would be printed without any.
            missing += cells.isEmpty() && (!key.isEmpty() || !places.isEmpty());
            if (cells.isEmpty() && !keptRows.empty())
                cells = keptRows[i];
            for (int column = 0; column < layout.size() - FilledColumns::First; ++column)
                GridModel::put(rows[i], first + column, cells.value(column));
            if (hasGtins)
                GridModel::put(rows[i], first, key.left(2));
        }
    });
    return missing;
}
} // namespace

void fillFromCatalogue(QWidget *asking, OperatorExchange &exchange, CodeTable &table)
{
    if (!canTakeProducts(asking, table))
        return;
    QStringList gtins;
    for (int row = 0; row < table.rows(); ++row)
        gtins << catalogueKey(table.text(row, CodeTable::Identifier));
    gtins.removeDuplicates();
    gtins.removeAll(QString());

    const QList<LabelAttribute> &places =
        descriptionOf(exchange.state().group.group()).labelAttributes;
    const CatalogueData data = places.isEmpty() ? readCatalogue(asking, exchange, gtins)
                                                : GetAllRekvizitGS(asking, exchange, gtins);
    int missing = table.rows();
    if (!data.cards.empty()) {
        const Busy busy(asking);
        missing = showCards(table, places, data);
    }

    if (!data.failure.isEmpty())
        showError(asking, data.failure);
    else if (missing > 0)
        showWarning(asking, "Не удалось получить данные для всех кодов. Всего " +
                                QString::number(missing) +
                                " шт\r\nПроверьте данные в таблице, если печатаете этикетки");
}
