#include "goods_request.h"

#include "busy.h"
#include "dialogs.h"
#include "gtin_list.h"
#include "list_request.h"
#include "operator_exchange.h"
#include "product_card.h"
#include "program_state.h"
#include "service_failure.h"

#include <QFile>
#include <QSet>

#include <optional>

namespace
{
constexpr int mostListed = 10'000; // cards that a question for a list gives
constexpr int mostDescribed = 1000;
const QString progressText = "Получение карточек товаров";

HttpReply RequestProductGtins(OperatorExchange &exchange, int limit, int page)
{
    HttpRequest request;
    request.keepAliveSeconds = 300;
    return exchange.askMonitoring(
        "/api/v4/true-api/product/gtin?includeSubaccount=false&limit=" + QString::number(limit) +
            "&page=" + QString::number(page) + "&pg=" + urlPart(exchange.state().group.GruppKod()),
        request);
}

HttpReply GetInfoGtinTrueApi(OperatorExchange &exchange, const QStringList &gtins)
{
    HttpRequest request;
    request.method = "POST";
    request.effect = HttpRequest::Effect::None;
    request.keepAliveSeconds = 300;
    request.body = toBytes(Json{{"gtins", arrayOf(gtins)}});
    return exchange.askMonitoring("/api/v4/true-api/product/info", request);
}

HttpReply RequestProductSearch(OperatorExchange &exchange)
{
    HttpRequest request;
    request.keepAliveSeconds = 300;
    return exchange.askMonitoring(
        "/api/v3/product/search?limit=" + QString::number(mostListed) +
            "&offset=0&page=0&pg=" + urlPart(exchange.state().group.GruppKod()),
        request);
}

QString errorTrueApi(const HttpReply &reply)
{
    if (reply.code == 200)
        return "Не удалось получить реквизиты карточек\r\n"
               "Воспользуйтесь методами Национального каталога";
    return failureText(Service::Monitoring, reply, {.refused = "Ошибка (%1).  %2"});
}

/// How far a question for cards has led. When it ended without any, another one may still help.
struct PageOutcome {
    std::vector<GridModel::Row> rows = {};
    QString message = {};
    bool isFinal = false;
    bool hasFailed = false;         ///< what there is remains unknown
    QSet<QString> undescribed = {}; ///< cards that the service named, and told nothing of
};

class PublishedCards
{
public:
    PublishedCards(QWidget *asking, OperatorExchange &exchange)
        : m_asking(asking)
        , m_exchange(exchange)
    {
    }

    PageOutcome load()
    {
        std::optional<HttpReply> reply;
        {
            Busy busy(m_asking);
            busy.allowStop("ПРЕРВАТЬ");
            reply = askPatiently(busy, progressText, 0, 0,
                                 [&] { return RequestProductGtins(m_exchange, 1, 0); });
        }
        if (!reply || !isList(*reply))
            return failed(reply);
        const int total = textOf(readAnswer(*reply), "total").toInt();
        if (total <= 0)
            return {.message = "У Вас нет опубликованных карточек для товарной группы " +
                               m_exchange.state().group.group().name};
        int listed = total;
        if (total > mostListed) {
            const auto answer = MessageDlgPosition(
                "У Вас описано более 10 000 GTIN ( Всего " + QString::number(total) +
                    " )\r\nВы уверены что хотите запросить все карточки?",
                QMessageBox::Warning, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
                m_asking);
            if (answer != QMessageBox::Yes && answer != QMessageBox::No)
                return {.isFinal = true};
            if (answer == QMessageBox::No)
                listed = mostListed;
        }
        PageOutcome outcome = loadPages(listed);
        if (listed < total && !outcome.hasFailed && !outcome.rows.empty())
            outcome.message = onlyPart(qsizetype(outcome.rows.size()),
                                       "Всего описано GTIN: " + QString::number(total));
        return outcome;
    }

private:
    PageOutcome loadPages(int total)
    {
        Busy busy(m_asking);
        busy.allowStop("ПРЕРВАТЬ");
        const int limit = std::min(total, mostListed);
        QStringList gtins;
        for (int page = 0; page * limit < total; ++page) {
            const auto reply = askPatiently(busy, progressText, int(gtins.size()), total, [&] {
                return RequestProductGtins(m_exchange, limit, page);
            });
            if (!reply || !isList(*reply))
                return failed(reply);
            const Json answer = readAnswer(*reply);
            const Json &results = memberOf(answer, "results");
            if (results.empty() && gtins.size() < total)
                return {.message = onlyPart(gtins.size(), "Честный знак прислал пустую страницу"),
                        .hasFailed = true};
            for (const Json &result : results)
                gtins << textOf(result, "gtin");
        }

        PageOutcome outcome;
        for (qsizetype first = 0; first < gtins.size(); first += mostDescribed) {
            const auto reply = askPatiently(busy, progressText, int(first), int(gtins.size()), [&] {
                return GetInfoGtinTrueApi(m_exchange, gtins.mid(first, mostDescribed));
            });
            if (!reply || !isList(*reply)) {
                PageOutcome part = failed(reply);
                if (!outcome.rows.empty())
                    part.message = onlyPart(qsizetype(outcome.rows.size()), part.message) +
                                   ". Список не сохранён";
                part.rows = std::move(outcome.rows);
                return part;
            }
            const Json answer = readAnswer(*reply);
            const std::vector<GridModel::Row> rows =
                goodsRows(answer, m_exchange.state().group.group(), Cards::Published);
            outcome.rows.insert(outcome.rows.end(), rows.begin(), rows.end());
            for (const QString &gtin : gtins.mid(first, mostDescribed))
                outcome.undescribed << gtin;
            for (const Json &described : memberOf(answer, "results"))
                outcome.undescribed.remove(textOf(described, "gtin"));
        }
        if (outcome.rows.empty())
            outcome.message = "Опубликованных карточек не найдено";
        return outcome;
    }

    static PageOutcome failed(const std::optional<HttpReply> &reply)
    {
        return {.message = reply ? errorTrueApi(*reply) : QString(),
                .isFinal = !reply || reply->code == 0,
                .hasFailed = true};
    }

    QWidget *m_asking;
    OperatorExchange &m_exchange;
};

PageOutcome searchCards(QWidget *asking, OperatorExchange &exchange, Cards cards)
{
    const Busy busy(asking);
    const HttpReply reply = RequestProductSearch(exchange);
    if (!isList(reply))
        return {.message = errorTrueApi(reply)};
    const Json answer = readAnswer(reply);
    PageOutcome outcome{.rows = goodsRows(answer, exchange.state().group.group(), cards)};
    const QString total = textOf(answer, "total");
    if (outcome.rows.empty())
        outcome.message = "Карточки товаров для заказа кодов не найдены";
    else if (total.toInt() > mostListed)
        outcome.message = "У Вас описано " + total +
                          " карточек\r\nПолучить более 10 000 ГТИН методами API ГИС МТ не возможно"
                          "\r\nИспользуйте методы национального каталога";
    return outcome;
}

/// Cards that were not described this time stay as the saved list has them.
void keepSavedCards(PageOutcome &outcome, const QString &file, const QStringList &titles)
{
    if (outcome.undescribed.isEmpty())
        return;
    const bool hadNone = outcome.rows.empty();
    const std::vector<GridModel::Row> saved = readGtinList(file);
    const bool isAlike = !saved.empty() && saved.front().mid(0, titles.size()) == titles;
    for (std::size_t i = 1; isAlike && i < saved.size(); ++i) {
        if (outcome.undescribed.remove(saved[i].value(1)))
            outcome.rows.push_back(saved[i]);
    }
    if (hadNone && !outcome.rows.empty())
        outcome.message.clear();
    if (!outcome.undescribed.isEmpty())
        outcome.message = onlyPart(qsizetype(outcome.rows.size()),
                                   "Честный знак не описал карточек: " +
                                       QString::number(outcome.undescribed.size()));
}
} // namespace

GoodsList requestGoods(QWidget *asking, OperatorExchange &exchange, Cards cards)
{
    Participant &participant = exchange.state().participant;
    if (!participant.isValid()) {
        participant.askForInn();
        const qsizetype length = participant.inn().size();
        return {.message = length == 10 || length == 12
                               ? u"Введен некорректный ИНН собственника"_qs
                               : u"Для получения списка GTIN нужен ИНН собственника."_qs};
    }
    const ProductGroup &group = exchange.state().group.group();
    PageOutcome outcome;
    if (cards == Cards::Published)
        outcome = PublishedCards(asking, exchange).load();
    // After a failure the search may know fewer cards than the list that was saved before.
    const QString file = gtinListFile(exchange.state());
    const bool keepsList = outcome.hasFailed && QFile::exists(file);
    if ((outcome.rows.empty() || outcome.hasFailed) && !outcome.isFinal && !keepsList) {
        PageOutcome found = searchCards(asking, exchange, cards);
        if (found.rows.size() > outcome.rows.size() || outcome.message.isEmpty())
            outcome = std::move(found);
    }
    const QStringList titles = goodsTitles(group);
    keepSavedCards(outcome, file, titles);
    if (outcome.rows.empty())
        return {.message = outcome.message};

    GoodsList list{titles, std::move(outcome.rows), outcome.message};
    if (!outcome.hasFailed && !writeGtinList(file, list.titles, list.rows, list.message))
        list.message = "Не удалось сохранить список товаров в папке с программой";
    return list;
}

void requestSavedGoods(QWidget *asking, OperatorExchange &exchange)
{
    const GoodsList list = requestGoods(asking, exchange, Cards::Published);
    if (!list.message.isEmpty())
        showMessage(asking, list.message);
}
