#include "catalogue_fill.h"

#include "busy.h"
#include "code_questions.h"
#include "code_table.h"
#include "dialogs.h"
#include "ean_of_code.h"
#include "operator_exchange.h"
#include "product_card.h"
#include "program_state.h"
#include "service_failure.h"
#include "text.h"

#include <QElapsedTimer>
#include <QHash>
#include <QRegularExpression>
#include <QSet>
#include <QThread>

#include <algorithm>
#include <optional>

namespace
{
constexpr qsizetype mostColumns = 50;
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
    std::vector<std::pair<QString, Json>> cards; ///< with what was asked for
    bool isComplete = false;                     ///< the catalogue has told of all of it
    QString failure;                             ///< why not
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

/// What the rows tell already that the columns of cards have a place for.
struct PresentData {
    QStringList attributes;
    std::vector<GridModel::Row> rows; ///< as FilledColumns arranges them
};

PresentData presentData(const CodeTable &table)
{
    static const QRegularExpression variable(" \\([0-9]+\\)$");
    const CodeLayout layout = table.layout();
    const QList<Fact> placed = {&CodeFacts::number,          &CodeFacts::identifier,
                                &CodeFacts::checkPart,       &CodeFacts::mark,
                                &CodeFacts::status,          &CodeFacts::extendedStatus,
                                &CodeFacts::catalogueStatus, &CodeFacts::productName};
    PresentData present;
    QList<int> columns = {table.column(&CodeFacts::catalogueStatus),
                          table.column(&CodeFacts::productName)};
    for (int column = 0; column < layout.size(); ++column) {
        const CodeColumn &own = layout.at(column);
        if (own.fact ? placed.contains(own.fact) : own.title.isEmpty())
            continue;
        columns << column;
        present.attributes << QString(own.title).remove(variable);
    }
    for (int row = 0; row < table.rows(); ++row) {
        GridModel::Row cells;
        for (const int column : std::as_const(columns))
            cells << table.text(row, column);
        present.rows.push_back(std::move(cells));
    }
    return present;
}

/// Returns how many codes there is no card for.
int showCards(CodeTable &table, const CatalogueData &data)
{
    // Rows of which the catalogue has told nothing keep what they have.
    const PresentData present = data.isComplete ? PresentData() : presentData(table);
    FilledColumns columns(present.attributes);
    QHash<QString, GridModel::Row> cellsOf;
    for (const auto &[key, card] : data.cards)
        cellsOf.insert(key, columns.cellsOf(card));

    CodeLayout layout = codeLayout(TableContent::Catalogue);
    const int first = columnOf(layout, &CodeFacts::catalogueStatus);
    const QStringList titles = columns.titles();
    for (qsizetype i = layout.size() - first; i < titles.size() && layout.size() < mostColumns; ++i)
        layout << CodeColumn{nullptr, titles.at(i)};

    int missing = 0;
    const GridModel::OneChange change(table);
    table.setDetails(layout);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            const QString key = catalogueKey(rows[i].value(CodeTable::Identifier));
            GridModel::Row cells = cellsOf.value(key);
            missing += cells.isEmpty() && !key.isEmpty();
            if (cells.isEmpty() && !data.isComplete)
                cells = present.rows[i];
            for (int column = first; column < layout.size(); ++column)
                GridModel::put(rows[i], column, cells.value(column - first));
        }
    });
    return missing;
}
} // namespace

GridModel::Row FilledColumns::cellsOf(const Json &card)
{
    GridModel::Row cells = {StatusListText(textOf(card, "good_detailed_status")),
                            textOf(card, "good_name")};
    const qsizetype first = cells.size();
    const Json &attributes = memberOf(card, "good_attrs");
    QSet<qsizetype> taken; // several attributes may have one name
    for (const Json &attribute : attributes.is_array() ? attributes : Json::array()) {
        const QString name = textOf(attribute, "attr_name");
        qsizetype place = m_attributes.indexOf(name);
        while (place >= 0 && taken.contains(place))
            place = m_attributes.indexOf(name, place + 1);
        if (place < 0) {
            place = m_attributes.size();
            m_attributes << name;
        }
        taken << place;
        cells.resize(std::max(cells.size(), first + place + 1));
        cells[first + place] = textOf(attribute, "attr_value");
    }
    return cells;
}

QStringList FilledColumns::titles() const
{
    const CodeLayout layout = codeLayout(TableContent::Catalogue);
    QStringList titles;
    for (int i = columnOf(layout, &CodeFacts::catalogueStatus); i < layout.size(); ++i)
        titles << layout.at(i).title;
    for (qsizetype i = 0; i < m_attributes.size(); ++i)
        titles << titleWithVariable(m_attributes.at(i), int(layout.size() + i));
    return titles;
}

void fillFromCatalogue(QWidget *asking, OperatorExchange &exchange, CodeTable &table)
{
    if (!canTakeProducts(asking, table))
        return;
    table.sortBy(CodeTable::Identifier);
    QStringList gtins;
    for (int row = 0; row < table.rows(); ++row)
        gtins << catalogueKey(table.text(row, CodeTable::Identifier));
    gtins.removeDuplicates();
    gtins.removeAll(QString());

    const CatalogueData data = readCatalogue(asking, exchange, gtins);
    int missing = table.rows();
    if (!data.cards.empty()) {
        const Busy busy(asking);
        missing = showCards(table, data);
    }

    if (!data.failure.isEmpty())
        showError(asking, data.failure);
    else if (missing > 0)
        showWarning(asking, "Не удалось получить данные для всех кодов. Всего " +
                                QString::number(missing) +
                                " шт\r\nПроверьте данные в таблице, если печатаете этикетки");
}
