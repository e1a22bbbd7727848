#include "card_sending.h"

#include "busy.h"
#include "card_table_pane.h"
#include "dialogs.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "publication.h"
#include "settings_page.h"

using namespace CardFields;
using namespace std::chrono_literals;

CardSending::CardSending(QWidget &window, CatalogueClient &client, const WorkbenchGroup &group,
                         CardTablePane &pane, SettingsPage &settings)
    : QObject(&window)
    , m_window(window)
    , m_client(client)
    , m_group(group)
    , m_pane(pane)
    , m_table(pane.table())
    , m_settings(settings)
    , m_feed(window, client, group, pane)
    , m_sentCards(client.exchange().state().folder.file("sent_cards.txt"), group)
{
}

bool CardSending::sendOneCard(const CatalogueCard &card, bool moderation)
{
    if (m_sentCards.wouldRepeat(card) &&
        !confirmed(&m_window,
                   "Эта техническая карточка уже отправлялась и появится в каталоге еще раз."
                   "\r\n\r\nОтправить ее снова?"))
        return false;
    FeedOutcome outcome;
    {
        const Busy busy(&m_window);
        outcome = sendCards(m_client, {card}, m_group, FeedSource::Editor, moderation);
    }
    if (outcome.mayExist || !outcome.feedId.isEmpty())
        emit oneCardSent(card);
    return feedSent(outcome, {card}, 3000ms);
}

void CardSending::sendTable(bool moderation)
{
    m_pane.showProtocol({});
    if (!m_table.isComposed()) {
        QVector<ListedCard> drafts = m_pane.shownCards();
        drafts.removeIf([](const ListedCard &card) { return !mayBeModerated(card); });
        moderate(drafts);
        return;
    }
    const QVector<CatalogueCard> cards = m_feed.PrepareFeed();
    emit tablePrepared();
    if (cards.isEmpty())
        return;
    const auto repeats = std::count_if(cards.begin(), cards.end(), [this](const auto &card) {
        return m_sentCards.wouldRepeat(card);
    });
    const QString warning =
        repeats == 0 ? QString()
                     : QString("Технические карточки из этой таблицы уже отправлялись и появятся в "
                               "каталоге еще раз: %1\r\n\r\n")
                           .arg(repeats);
    const QString question =
        moderation ? QString("Вы действительно хотите отправить все карточки на модерацию?")
                   : QString("Вы действительно хотите сохранить черновики всех карточек?");
    if (!confirmed(&m_window,
                   warning + question + QString("\r\n\r\nКарточек: %1").arg(cards.size())))
        return;
    FeedOutcome outcome;
    {
        const Busy busy(&m_window);
        outcome = sendCards(m_client, cards, m_group, FeedSource::Table, moderation);
    }
    if (!outcome.feedId.isEmpty() && cards.size() == m_table.count())
        m_table.setUnsaved(false); // the catalogue has them all
    feedSent(outcome, cards, moderation ? 5000ms : 3000ms);
}

bool CardSending::feedSent(const FeedOutcome &outcome, const QVector<CatalogueCard> &sent,
                           std::chrono::milliseconds pause)
{
    const bool mayExist = outcome.mayExist || !outcome.feedId.isEmpty();
    if (mayExist) {
        m_sentCards.add(sent);
        QStringList gtins;
        for (const CatalogueCard &card : sent)
            gtins << card[Gtin];
        emit gtinsSent(gtins);
    }
    m_settings.setFeedId(outcome.feedId);
    if (!outcome.feedId.isEmpty()) {
        QHash<QString, QString> noLonger;
        for (const CatalogueCard &card : sent)
            noLonger.insert(card[Gtin], {});
        m_pane.setStatuses(noLonger);
    }
    showMessage(&m_window, outcome.message);
    return followFeed(pause) && mayExist;
}

bool CardSending::followFeed(std::chrono::milliseconds pause)
{
    if (m_settings.feedId().isEmpty())
        return true;
    {
        // The catalogue needs a moment before it can say anything of a feed.
        const Busy busy(&m_window);
        m_client.pause(pause);
    }
    return showFeedStatus();
}

bool CardSending::showFeedStatus()
{
    FeedStatus status;
    {
        const Busy busy(&m_window);
        status = feedStatus(m_client, m_settings.feedId());
    }
    m_pane.setRefusals(status.faults);
    if (!status.message.isEmpty())
        showMessage(&m_window, status.message);
    return !status.isRejected;
}

void CardSending::moderateCurrent()
{
    if (m_table.isComposed())
        sendTable(true);
    else if (const int row = m_pane.currentCard(); row >= 0)
        moderate({m_table.listed().at(row)});
}

/// What the catalogue answers is final: there is no feed that could be followed.
void CardSending::moderate(const QVector<ListedCard> &cards)
{
    if (cards.isEmpty()) {
        showMessage(&m_window, "Ни одна из карточек не отправлена на модерацию");
        return;
    }
    const bool isOne = cards.size() == 1;
    const QString what =
        isOne ? "карточку?\r\n\r\nГТИН " + cards.first().gtin + "\r\n" + cards.first().name
              : QString("карточки?\r\n\r\nКарточек: %1").arg(cards.size());
    if (!confirmed(&m_window, "Отправить на модерацию " + what))
        return;
    QStringList ids;
    for (const ListedCard &card : cards)
        ids << card.goodId;
    QString message;
    {
        Busy busy(&m_window);
        busy.allowStop("ПРЕРВАТЬ");
        message = isOne ? moderateCard(m_client, ids.first())
                        : moderateCards(m_client, ids, [&](int done) {
                              busy.progress("Отправка на модерацию", done, int(ids.size()));
                              return !busy.stopRequested();
                          });
    }
    showMessage(&m_window, message);
}

QVector<ListedCard> CardSending::signAll()
{
    if (m_group.readsSignedCards)
        m_pane.filterBy(WaitsForSignature);
    QVector<ListedCard> cards = m_pane.shownCards();
    cards.removeIf([](const ListedCard &card) { return !mayBeSigned(card); });
    if (cards.isEmpty()) {
        showMessage(&m_window, "Нет доступных карточек для публикации");
        return {};
    }
    const int wanted = int(cards.size());
    if (!confirmed(&m_window,
                   QString("Подписать карточки и опубликовать их в каталоге?\r\n\r\nКарточек: %1")
                       .arg(wanted)))
        return {};
    int published = 0;
    bool isStopped = false;
    QStringList answers;
    QHash<QString, QString> faults;
    QVector<ListedCard> left = cards;
    while (!left.isEmpty()) {
        Publication run;
        {
            Busy busy(&m_window);
            busy.allowStop("ПРЕРВАТЬ");
            run = publishCards(m_client, left, [&](int done) {
                busy.progress("Подписание карточек", wanted - int(left.size()) + done, wanted);
                return !busy.stopRequested();
            });
        }
        published += run.published;
        answers << run.answers;
        faults.insert(run.faults);
        const bool goesOn = !run.question.isEmpty() && confirmed(&m_window, run.question);
        isStopped = run.isStopped && !goesOn;
        left = goesOn ? run.left : QVector<ListedCard>();
        for (const ListedCard &card : goesOn ? QVector<ListedCard>() : run.left)
            faults.insert(card.gtin, "Подписание остановлено");
    }
    for (ListedCard &card : cards)
        card.reason = faults.value(card.gtin);
    m_pane.showSigned(cards);
    m_pane.showProtocol(answers.join("\n"));
    showMessage(&m_window, publicationOutcome(published, wanted, answers));
    return isStopped ? QVector<ListedCard>() : cards;
}

void CardSending::signCurrent()
{
    const int row = m_pane.currentCard();
    if (row < 0 || m_table.isComposed())
        return;
    const ListedCard card = m_table.listed().at(row);
    if (!confirmed(&m_window, "Подписать карточку и опубликовать ее в каталоге?\r\n\r\nГТИН " +
                                  card.gtin + "\r\n" + card.name))
        return;
    Publication run;
    {
        const Busy busy(&m_window);
        run = publishCard(m_client, card.gtin);
    }
    showMessage(&m_window, run.message);
}
