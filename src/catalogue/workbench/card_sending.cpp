#include "card_sending.h"

#include "busy.h"
#include "card_table_pane.h"
#include "dialogs.h"
#include "publication.h"
#include "settings_page.h"

using namespace CardFields;
using namespace std::chrono_literals;

namespace
{
/// The catalogue knows a card again by its GTIN or id: others are made anew each time.
bool wouldBeNew(const CatalogueCard &card)
{
    return card.kind() == CardKind::Technical && card[GoodId].isEmpty();
}
} // namespace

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
{
    connect(&m_table, &QAbstractItemModel::modelReset, this, [this] { m_wasSent = false; });
}

void CardSending::sendOneCard(const CatalogueCard &card, bool moderation)
{
    if (wouldBeNew(card) && card.values == m_sentCard.values &&
        !confirmed(&m_window,
                   "Эта техническая карточка уже отправлялась и появится в каталоге еще раз."
                   "\r\n\r\nОтправить ее снова?"))
        return;
    FeedOutcome outcome;
    {
        const Busy busy(&m_window);
        outcome = sendCards(m_client, {card}, m_group, FeedSource::Editor, moderation);
    }
    if (outcome.mayExist || !outcome.feedId.isEmpty())
        m_sentCard = card;
    feedSent(outcome, {card}, 3000ms);
}

void CardSending::feedSent(const FeedOutcome &outcome, const QVector<CatalogueCard> &sent,
                           std::chrono::milliseconds pause)
{
    m_settings.setFeedId(outcome.feedId);
    if (!outcome.feedId.isEmpty()) {
        QHash<QString, QString> noLonger;
        for (const CatalogueCard &card : sent)
            noLonger.insert(card[Gtin], {});
        m_pane.setStatuses(noLonger);
    }
    showMessage(&m_window, outcome.message);
    followFeed(pause);
}

void CardSending::followFeed(std::chrono::milliseconds pause)
{
    if (m_settings.feedId().isEmpty())
        return;
    {
        // The catalogue needs a moment before it can say anything of a feed.
        const Busy busy(&m_window);
        m_client.pause(pause);
    }
    showFeedStatus();
}

void CardSending::showFeedStatus()
{
    FeedStatus status;
    {
        const Busy busy(&m_window);
        status = feedStatus(m_client, m_settings.feedId());
    }
    m_pane.setRefusals(status.faults);
    if (!status.message.isEmpty())
        showMessage(&m_window, status.message);
}

void CardSending::sendTable(bool moderation)
{
    m_pane.showProtocol({});
    if (!m_table.isComposed()) {
        moderateListed();
        return;
    }
    const bool repeats =
        m_wasSent && std::any_of(m_table.cards().begin(), m_table.cards().end(), wouldBeNew);
    const QString question =
        (repeats ? QString("Эта таблица уже отправлялась. Её технические карточки появятся в "
                           "каталоге еще раз.\r\n\r\n")
                 : QString()) +
        (moderation ? QString("Вы действительно хотите отправить все карточки на модерацию?")
                    : QString("Вы действительно хотите сохранить черновики всех карточек?"));
    const QVector<CatalogueCard> cards = m_feed.PrepareFeed();
    emit tablePrepared();
    if (cards.isEmpty() || !confirmed(&m_window, question))
        return;
    FeedOutcome outcome;
    {
        const Busy busy(&m_window);
        outcome = sendCards(m_client, cards, m_group, FeedSource::Table, moderation);
    }
    m_wasSent = m_wasSent || outcome.mayExist || !outcome.feedId.isEmpty();
    feedSent(outcome, cards, moderation ? 5000ms : 3000ms);
}

void CardSending::moderateListed()
{
    QStringList ids;
    for (const ListedCard &card : m_pane.shownCards()) {
        if (mayBeModerated(card))
            ids << card.goodId;
    }
    QString message;
    {
        Busy busy(&m_window);
        busy.allowStop("ПРЕРВАТЬ");
        message = moderateCards(m_client, ids, [&](int done) {
            busy.progress("Отправка на модерацию", done, int(ids.size()));
            return !busy.stopRequested();
        });
    }
    showMessage(&m_window, message);
    followFeed(5000ms);
}

void CardSending::moderateCurrent()
{
    const int row = m_pane.currentCard();
    if (row < 0)
        return;
    if (m_table.isComposed()) {
        sendTable(true);
        return;
    }
    QString message;
    {
        const Busy busy(&m_window);
        message = moderateCard(m_client, m_table.listed().at(row).goodId);
    }
    showMessage(&m_window, message);
    followFeed(3000ms);
}

bool CardSending::signAll()
{
    if (m_group.readsSignedCards)
        m_pane.filterBy(WaitsForSignature);
    QStringList gtins;
    for (const ListedCard &card : m_pane.shownCards()) {
        if (mayBeSigned(card))
            gtins << card.gtin;
    }
    if (gtins.isEmpty()) {
        showMessage(&m_window, "Нет доступных карточек для публикации");
        return false;
    }
    const int wanted = int(gtins.size());
    int published = 0;
    bool isStopped = false;
    QStringList answers;
    while (!gtins.isEmpty()) {
        Publication run;
        {
            Busy busy(&m_window);
            busy.allowStop("ПРЕРВАТЬ");
            run = publishCards(m_client, gtins, [&](int done) {
                busy.progress("Подписание карточек", wanted - int(gtins.size()) + done, wanted);
                return !busy.stopRequested();
            });
        }
        published += run.published;
        answers << run.answers;
        const bool goesOn = !run.question.isEmpty() && confirmed(&m_window, run.question);
        isStopped = run.isStopped && !goesOn;
        gtins = goesOn ? run.left : QStringList();
    }
    m_pane.showProtocol(answers.join("\n"));
    showMessage(&m_window, publicationOutcome(published, wanted, answers));
    return !isStopped;
}

void CardSending::signCurrent()
{
    const int row = m_pane.currentCard();
    if (row < 0 || m_table.isComposed())
        return;
    Publication run;
    {
        const Busy busy(&m_window);
        run = publishCard(m_client, m_table.listed().at(row).gtin);
    }
    showMessage(&m_window, run.message);
}
