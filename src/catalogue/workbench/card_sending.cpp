/*
 * Takes cards to the catalogue in one of two ways, by what the table holds. Composed cards go as a
 * feed: repeats are warned of, send() passes them on, and feedSent() keeps the feed's id, waits
 * and shows its status. Listed cards are already in the catalogue and are moderated or signed
 * there, with the answer shown at once. Questions and messages stand outside the Busy scopes, and
 * SentCards keeps what was sent, so that later questions can warn of it.
 */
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

namespace
{
// How many replaced cards a question names before it only counts the rest.
constexpr qsizetype NamedReplacements = 12;
}

CardSending::CardSending(QWidget &window, CatalogueClient &client, const WorkbenchGroup &group,
                         CardTablePane &pane, SettingsPage &settings, SentCards &sent)
    : QObject(&window)
    , m_window(window)
    , m_client(client)
    , m_group(group)
    , m_pane(pane)
    , m_table(pane.table())
    , m_settings(settings)
    , m_feed(window, client, group, pane)
    , m_sentCards(sent)
{
}

FeedOutcome CardSending::send(const QVector<CatalogueCard> &cards, FeedSource source,
                              bool moderation)
{
    const Busy busy(&m_window);
    // The cards are noted before the request goes out and taken back only when there is neither a
    // feed id nor a chance that the feed exists. In doubt they stay noted, so a second attempt
    // brings a warning.
    m_sentCards.add(cards);
    const FeedOutcome outcome = sendCards(m_client, cards, m_group, source, moderation);
    if (outcome.feedId.isEmpty() && !outcome.mayExist)
        m_sentCards.takeBack();
    return outcome;
}

void CardSending::sendOneCard(const CatalogueCard &card, bool moderation)
{
    const FeedOutcome outcome = send({card}, FeedSource::Editor, moderation);
    // Emitted before feedSent(), which holds the flow with a message and a pause.
    if (outcome.mayExist || !outcome.feedId.isEmpty())
        emit oneCardSent(card);
    feedSent(outcome, {card}, 3000ms);
}

/// The end of a question, where several companies work here.
QString CardSending::forCompany() const
{
    const QString company = m_client.exchange().state().participant.signedFor();
    // The line break comes with the name, so callers can append the result to any question as it
    // is.
    return company.isEmpty() ? company : "\r\n" + company;
}

/// What the catalogue would have twice, or lose.
QString CardSending::repeatWarnings(const QVector<CatalogueCard> &cards) const
{
    int repeats = 0;
    QStringList replaced;
    for (const CatalogueCard &card : cards) {
        // A technical card without a catalogue id is only checked for having been sent before. The
        // others are checked for a name that the sending would replace.
        if (card.kind() == CardKind::Technical && card[GoodId].isEmpty()) {
            // has() counts as 0 or 1 here.
            repeats += m_sentCards.has(card);
        } else if (const QString name = m_sentCards.replacedName(card); !name.isEmpty()) {
            replaced << card[Gtin] + " " + name + " → " + card[Name];
        }
    }
    QString warnings;
    if (repeats > 0)
        warnings += QString("Технические карточки из этой таблицы уже отправлялись и появятся в "
                            "каталоге ещё раз: %1\r\n\r\n")
                        .arg(repeats);
    if (const qsizetype namesakes = m_sentCards.countNamesakes(cards); namesakes > 0)
        warnings += QString("Карточки с такими же наименованиями уже отправлялись с другими ГТИН "
                            "и появятся в каталоге ещё раз: %1\r\n\r\n")
                        .arg(namesakes);
    if (!replaced.isEmpty()) {
        // With 15 replaced cards 12 are named and 3 counted; with 5 the difference is -7 and no
        // count is added.
        const qsizetype more = replaced.size() - NamedReplacements;
        warnings += "Карточки с этими ГТИН уже отправлялись с другими наименованиями и будут "
                    "изменены:\r\n" +
                    replaced.first(std::min(NamedReplacements, replaced.size())).join("\r\n") +
                    (more > 0 ? QString("\r\nи ещё карточек: %1").arg(more) : QString()) +
                    "\r\n\r\n";
    }
    return warnings;
}

void CardSending::sendTable(bool moderation)
{
    m_pane.showProtocol({});
    if (!m_table.isComposed()) {
        // Listed cards aren't sent as a feed, so the moderation argument plays no part here: those
        // of the shown cards that may be moderated go to moderation.
        QVector<ListedCard> drafts = m_pane.shownCards();
        drafts.removeIf([](const ListedCard &card) { return !mayBeModerated(card); });
        moderate(drafts);
        return;
    }
    const QVector<CatalogueCard> cards = m_feed.PrepareFeed();
    // Emitted even when no card is left to send, since the preparation may have changed the table
    // by then.
    emit tablePrepared();
    if (cards.isEmpty())
        return;
    const QString question =
        moderation ? QString("Вы действительно хотите отправить все карточки на модерацию?")
                   : QString("Вы действительно хотите сохранить черновики всех карточек?");
    QString warnings;
    do { // a colleague may send cards while the question stands
        warnings = repeatWarnings(cards);
        if (!confirmed(&m_window, warnings + question +
                                      QString("\r\n\r\nКарточек: %1").arg(cards.size()) +
                                      forCompany()))
            return;
    } while (warnings != repeatWarnings(cards));
    const FeedOutcome outcome = send(cards, FeedSource::Table, moderation);
    // The feed may have fewer cards than the table. In that case the table keeps its unsaved mark,
    // as some of its cards weren't sent.
    if (!outcome.feedId.isEmpty() && cards.size() == m_table.count())
        m_table.setUnsaved(false); // the catalogue has them all
    feedSent(outcome, cards, moderation ? 5000ms : 3000ms);
}

void CardSending::feedSent(const FeedOutcome &outcome, const QVector<CatalogueCard> &sent,
                           std::chrono::milliseconds pause)
{
    // Set even when there is no id: followFeed() then stops at once instead of reporting on an
    // earlier feed.
    m_settings.setFeedId(outcome.feedId);
    if (!outcome.feedId.isEmpty()) {
        // The sent cards get an empty status by their GTINs, so what was said of them earlier
        // doesn't pass for an answer to this feed.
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
    // The faults are handed over before the message, so the rows are already marked when the user
    // reads it.
    m_pane.setRefusals(status.faults);
    if (!status.message.isEmpty())
        showMessage(&m_window, status.message);
}

void CardSending::moderateCurrent()
{
    // Composed cards go as a whole table, whichever row is current; only in a list is a single
    // card meant.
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
    // A single card is named in the question and goes by a request of its own, which has no
    // progress to report.
    const bool isOne = cards.size() == 1;
    const QString what =
        isOne ? "карточку?\r\n\r\nГТИН " + cards.first().gtin + "\r\n" + cards.first().name
              : QString("карточки?\r\n\r\nКарточек: %1").arg(cards.size());
    if (!confirmed(&m_window, "Отправить на модерацию " + what + forCompany()))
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
    // Filtering has to come first, because shownCards() below gives what the filter leaves.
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
                           .arg(wanted) +
                       forCompany()))
        return {};
    int published = 0;
    bool isStopped = false;
    QStringList answers;
    QHash<QString, QString> faults;
    // Each round publishes what is left. A round may end with a question; if the user agrees, the
    // next one takes up the cards that this one left, otherwise the loop ends.
    QVector<ListedCard> left = cards;
    while (!left.isEmpty()) {
        Publication run;
        {
            Busy busy(&m_window);
            busy.allowStop("ПРЕРВАТЬ");
            run = publishCards(m_client, left, [&](int done) {
                // Counts over all rounds: of 10 cards with 4 left at the start of this round, the
                // first one done shows as 7.
                busy.progress("Подписание карточек", wanted - int(left.size()) + done, wanted);
                return !busy.stopRequested();
            });
        }
        published += run.published;
        answers << run.answers;
        faults.insert(run.faults);
        const bool goesOn = !run.question.isEmpty() && confirmed(&m_window, run.question);
        // A stop only counts if the user doesn't go on after it.
        isStopped = run.isStopped && !goesOn;
        left = goesOn ? run.left : QVector<ListedCard>();
        // Cards that never had their turn get a reason too, or they would look published in the
        // table.
        for (const ListedCard &card : goesOn ? QVector<ListedCard>() : run.left)
            faults.insert(card.gtin, "Подписание остановлено");
    }
    for (ListedCard &card : cards)
        card.reason = faults.value(card.gtin);
    m_pane.showSigned(cards);
    m_pane.showProtocol(answers.join("\n"));
    showMessage(&m_window, publicationOutcome(published, wanted, answers));
    // The table shows the outcome even after a stop; only the caller gets nothing then.
    return isStopped ? QVector<ListedCard>() : cards;
}

void CardSending::signCurrent()
{
    const int row = m_pane.currentCard();
    if (row < 0 || m_table.isComposed())
        return;
    // A copy, so that the card asked about is the one that gets published, whatever happens to the
    // row meanwhile.
    const ListedCard card = m_table.listed().at(row);
    if (!confirmed(&m_window, "Подписать карточку и опубликовать её в каталоге?\r\n\r\nГТИН " +
                                  card.gtin + "\r\n" + card.name + forCompany()))
        return;
    Publication run;
    {
        const Busy busy(&m_window);
        run = publishCard(m_client, card.gtin);
    }
    showMessage(&m_window, run.message);
}
