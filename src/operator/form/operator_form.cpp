/*
 * Puts the panels on three tabs above the shared journal and passes their signals to one another
 * and on to the window's owner. A change of tab, product group or participant leads to
 * PageControl1Change(), which resets the journal and, once access is set up, has the services
 * asked when the program is idle. Changed orders are first marked with a flag; showChangedOrders()
 * asks for them when the order tab is in view and no dialog is open. FormShow() brings panels,
 * captions and height up to date for a showing.
 */
#include "operator_form.h"
#include "ui_operator_form.h"

#include "access_panel.h"
#include "activation.h"
#include "activity.h"
#include "card_query_panel.h"
#include "code_search_panel.h"
#include "colours.h"
#include "document_query_panel.h"
#include "edo_id_panel.h"
#include "edo_journal_panel.h"
#include "order_entry_panel.h"
#include "order_journal_panel.h"
#include "page_columns.h"
#include "program_state.h"
#include "station_panel.h"
#include "text.h"

#include <QApplication>
#include <QKeyEvent>
#include <QShowEvent>
#include <QTimer>

namespace
{
constexpr double largestTabShare = 0.6; // of the height; the rest is the journal's
}

// The journal gets this window as its parent, so Qt deletes it and the reference member owns
// nothing.
TSUZ_Form::TSUZ_Form(ProgramState &state, OperatorExchange &exchange, QWidget *parent)
    : QWidget(parent, Qt::Window)
    , ui(std::make_unique<Ui::TSUZ_Form>())
    , m_state(state)
    , m_journal(*new Journal(state, this))
{
    ui->setupUi(this);
    const OperatorParts parts{exchange, m_journal, m_orders};

    m_access = add(new AccessPanel(parts), GisMt, ui->access);
    m_codes = add(new CodeSearchPanel(parts), GisMt, ui->codes);
    const auto *documents = add(new DocumentQueryPanel(parts), GisMt, ui->documents);
    m_cards = add(new CardQueryPanel(parts), GisMt, ui->documents);
    m_station = add(new StationPanel(parts), Suz, ui->station);
    m_orderEntry = add(new OrderEntryPanel(parts), Suz, ui->orders);
    m_orderJournal = add(new OrderJournalPanel(parts), Suz, ui->orders);
    // It shows itself at once, and without a parent it would do so as a window.
    m_edoId = add(new EdoIdPanel(parts, this), Edo, ui->edo);
    m_edoJournal = add(new EdoJournalPanel(parts), Edo, ui->edo);

    connect(documents, &DocumentQueryPanel::gtinReturnWanted, this, &TSUZ_Form::gtinReturnWanted);
    connect(documents, &DocumentQueryPanel::invoiceWanted, this, &TSUZ_Form::invoiceWanted);
    connect(m_edoJournal, &EdoJournalPanel::commandWanted, this, &TSUZ_Form::edoCommandWanted);
    connect(m_edoJournal, &EdoJournalPanel::fileWanted, this, &TSUZ_Form::edoFileWanted);
    ui->orderTable->layout()->addWidget(m_orderEntry->pSgNew());
    ui->lists->addWidget(&m_journal);
    stackWhereNarrow(ui->tsGisMt, ui->queries);
    stackWhereNarrow(ui->tsSuz, ui->orders);
    ui->orderTable->hide();
    ui->splitter->setStretchFactor(0, 0);
    ui->splitter->setStretchFactor(1, 1);
    // When something in a tab appears, goes or changes its size, Qt sends the tab's content a
    // LayoutRequest. eventFilter() takes that as the sign to fit the height again.
    for (QWidget *content : {ui->tsGisMtContent, ui->tsSuzContent, ui->tsEdoContent})
        content->installEventFilter(this);
    // QSplitter doesn't emit this for setSizes(), so the fitting done by fitTab() isn't mistaken
    // for the user's choice.
    connect(ui->splitter, &QSplitter::splitterMoved, this, [this] { m_heightChosen = true; });

    connect(m_access, &AccessPanel::setUpChanged, this, &TSUZ_Form::showEdoTab);
    connect(&m_orders, &OrderTable::contentChanged, this, &TSUZ_Form::showOrderTable);
    connect(m_orderEntry, &OrderEntryPanel::ordersChanged, this, [this] {
        // The mark is set before the attempt: if the list can't be asked for now, it stays set for
        // a later one.
        m_ordersChanged = true;
        showChangedOrders();
    });
    connect(m_orderJournal, &OrderJournalPanel::codesTaken, m_station, &StationPanel::showBalance);
    // shown() reads its setting again, so options stored while the window is open take effect at
    // once.
    connect(m_orderJournal, &OrderJournalPanel::optionsStored, m_cards, &CardQueryPanel::shown);
    connect(m_orderJournal, &OrderJournalPanel::setCodesWanted, this, &TSUZ_Form::setCodesWanted);

    // Set before connecting, so that showing the log's state doesn't send it back to the log.
    ui->cb1->setChecked(state.exchangeLog.isEnabled());
    connect(ui->cb1, &QCheckBox::toggled, &state.exchangeLog, &ExchangeLog::setEnabled);
    connect(&state.exchangeLog, &ExchangeLog::failed, this, [this](const QString &text) {
        // Clearing the box also switches the log off through the connection above. The last
        // message is then shown again with the failure beneath it.
        ui->cb1->setChecked(false);
        m_logFailure = text;
        showError(m_error);
    });

    // A hidden window lets the change pass, since FormShow() calls showParticipant() at the next
    // showing.
    connect(&state.participant, &Participant::changed, this, [this] {
        if (isVisible())
            showParticipant();
    });
    // This has to come after the panels are made, because it may run PageControl1Change(), which
    // uses them.
    showParticipant();
    showEdoTab();
    connect(ui->PageControl1, &QTabWidget::currentChanged, this, &TSUZ_Form::PageControl1Change);
    new Activation(this, Activation::When::Shown, [this] { FormShow(); });
    m_journal.setFocus();
}

TSUZ_Form::~TSUZ_Form() = default;

// The order of the calls matters: it is the order of the panels within a shared layout and that of
// their shown() calls in FormShow().
template <typename Panel>
Panel *TSUZ_Form::add(Panel *panel, Tab tab, QLayout *place)
{
    place->addWidget(panel);
    m_panels << panel;
    connect(panel, &OperatorPanel::errorText, this, &TSUZ_Form::showError);
    connect(panel, &OperatorPanel::doneText, this, [this](const QString &text) {
        showError(text);
        // showError() has just set the bad tone. It stays when the label also carries a failure of
        // the log.
        if (m_logFailure.isEmpty())
            setTone(ui->lbErr, Tone::Good);
    });
    connect(panel, &OperatorPanel::setupNeeded, this, [this, tab] { showPlace(tab); });
    connect(panel, &OperatorPanel::codesWanted, this, [this](const QStringList &files) {
        // Closed before the signal goes out, so that this window is out of the way when the files
        // are taken over.
        close();
        emit codesWanted(files);
    });
    connect(panel, &OperatorPanel::codesTransferred, this, &QWidget::close);
    return panel;
}

void TSUZ_Form::allowClosingAll(bool allowed)
{
    m_orderJournal->allowClosingAll(allowed);
}

bool TSUZ_Form::event(QEvent *event)
{
    // Sent when a modal dialog that blocked this window has gone. showChangedOrders() does nothing
    // while such a dialog is open, so what it held back gets another try here.
    if (event->type() == QEvent::WindowUnblocked) {
        // The command that has asked goes on first.
        QTimer::singleShot(0, this, [this] {
            Activity::instance().whenIdle(this, [this] { showChangedOrders(); });
        });
    }
    return QWidget::event(event);
}

void TSUZ_Form::offerCodeInformation(const std::function<void()> &show)
{
    m_codes->offerCodeInformation(show);
}

void TSUZ_Form::refreshEdoDocuments()
{
    m_edoJournal->refresh();
}

void TSUZ_Form::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        close();
    else
        QWidget::keyPressEvent(event);
}

void TSUZ_Form::showEvent(QShowEvent *event)
{
    // A spontaneous event comes from the window system, as when a minimized window is restored;
    // the window then keeps the place it has.
    if (!event->spontaneous() && parentWidget()) {
        const QWidget *main = parentWidget()->window();
        setGeometry(main->geometry());
        // A maximized state is taken over, but a minimized one would keep this window out of
        // sight.
        setWindowState(main->windowState() & ~Qt::WindowMinimized);
    }
    QWidget::showEvent(event);
}

void TSUZ_Form::hideEvent(QHideEvent *event)
{
    if (!event->spontaneous())
        m_journal.setFocus(); // where the next showing begins
    QWidget::hideEvent(event);
}

bool TSUZ_Form::eventFilter(QObject *watched, QEvent *event)
{
    // The event is only watched, not consumed, so the content still does its own layout.
    if (event->type() == QEvent::LayoutRequest)
        fitTab();
    return QWidget::eventFilter(watched, event);
}

/// Once for each showing: what the user types meanwhile outlives the dialogs that he opens.
void TSUZ_Form::FormShow()
{
    m_logFailure.clear();
    showError({});
    for (OperatorPanel *panel : std::as_const(m_panels))
        panel->shown();
    // A pass phrase may have been asked for over the main window, which then came to the front.
    raise();
    activateWindow();
    // Catches a change of group or participant that came while the window was hidden.
    showParticipant();
    fitTab();
    showChangedOrders();
}

/// Lists of another product group or company go.
void TSUZ_Form::showParticipant()
{
    const QString group = m_state.group.group().name;
    const QString &inn = m_state.participant.inn();
    ui->pGrupp->setText("   " + group);
    ui->pINN->setText(" ИНН: " + inn);
    ui->pNameUOT->setText(m_state.participant.userName());

    const QString shownFor = group + inn;
    // exchange() stores the new key and returns the old one. If "tires" with 7701234567 was shown
    // and is shown again, the keys are equal and the lists stay; another group or INN goes on to
    // reset them. The captions above are renewed either way.
    if (std::exchange(m_shownFor, shownFor) == shownFor)
        return;
    // Setting the index that is already current emits no currentChanged, so the reset has to be
    // called directly in that case.
    if (ui->PageControl1->currentIndex() == GisMt)
        PageControl1Change();
    else
        ui->PageControl1->setCurrentIndex(GisMt);
}

void TSUZ_Form::showPlace(Tab tab)
{
    // FormShow() uses up a change of participant here by storing the new m_shownFor. When it runs
    // again for the showing itself, showParticipant() finds the same key and leaves the tab alone.
    if (!isVisible())
        FormShow(); // another participant would lead away from the place afterwards
    ui->PageControl1->setCurrentIndex(tab);
    show();
    raise();
    activateWindow();
}

void TSUZ_Form::PageControl1Change()
{
    const int tab = ui->PageControl1->currentIndex();
    showError({});
    m_journal.setMode(tab == Edo ? ZakazGridMode::EDO_IN : ZakazGridMode::GTIN);
    m_journal.ClearZakazGrid();
    m_journal.offerSavedGoods(tab == Suz);
    if (tab == Suz)
        m_journal.showSavedGoods();
    showOrderTable();
    fitTab();
    // Before access is set up the tab changes without any request to the services.
    if (m_access->isSetUp())
        Activity::instance().whenIdle(this, [this] { askServices(); });
}

void TSUZ_Form::askServices()
{
    // Read anew, because the user may have gone to another tab while this call was waiting.
    const int tab = ui->PageControl1->currentIndex();
    if (tab == Suz) {
        m_station->showBalance();
        showChangedOrders();
    } else if (tab == Edo && !m_state.participant.inn().isEmpty()) {
        if (m_edoId->askForId())
            m_edoJournal->showIncoming();
    }
}

/// Orders may become ready while the user is somewhere else: he finds them when he comes back.
/// While a question is open the list stays as it is, for it is about that list that he is asked.
void TSUZ_Form::showChangedOrders()
{
    // The exchange() has to stay last: it clears the flag only when all the other conditions hold.
    // Orders that change while another tab is open keep it set; back on the order tab they are
    // asked for once, and the next call finds it false.
    if (isVisible() && ui->PageControl1->currentIndex() == Suz &&
        !QApplication::activeModalWidget() && std::exchange(m_ordersChanged, false))
        m_orderJournal->askForOrders();
}

void TSUZ_Form::showEdoTab()
{
    ui->PageControl1->setTabVisible(Edo, m_access->isSetUp());
}

void TSUZ_Form::showOrderTable()
{
    const bool shown = ui->PageControl1->currentIndex() == Suz && m_orders.rows() > 0;
    // isVisibleTo() leaves aside whether the window itself is shown; isVisible() would be false
    // for a hidden window. Returning when nothing changes also keeps the widths that the user has
    // given the two lists.
    if (shown == ui->orderTable->isVisibleTo(ui->lists))
        return;
    ui->orderTable->setVisible(shown);
    if (shown)
        ui->lists->setSizes({ui->lists->width() / 2, ui->lists->width() / 2});
}

/// A tab gets the height that it needs, unless the user has chosen one.
void TSUZ_Form::fitTab()
{
    // Before the window is shown its heights are not yet those of the final layout.
    if (m_heightChosen || !isVisible())
        return;
    // The cast is unchecked, so each page of the tab widget has to be a QScrollArea.
    const auto *page = static_cast<QScrollArea *>(ui->PageControl1->currentWidget());
    // What the tab bar and frames take beyond the visible page. With a splitter of 1000, a frame
    // of 40 and content that wants 500, the tab gets 540 and the journal 460; content that wants
    // 700 is held at 600 and scrolls.
    const int frame = ui->PageControl1->height() - page->viewport()->height();
    const int height = ui->splitter->height();
    const int wanted =
        std::min(page->widget()->sizeHint().height() + frame, int(height * largestTabShare));
    ui->splitter->setSizes({wanted, height - wanted});
}

void TSUZ_Form::showError(const QString &text)
{
    // Kept so that a later failure of the log can be shown together with this text.
    m_error = text;
    setTone(ui->lbErr, Tone::Bad);
    // A log that can't be written is told beside what the operation has to say.
    ui->lbErr->setText(text.isEmpty() ? m_logFailure : trimmedText(text + '\n' + m_logFailure));
}
