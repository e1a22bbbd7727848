/*
 * Joins the card editor on the left with the card table on the right and routes their signals to
 * helpers that send cards, query the catalogue and edit rows. The editor, table pane, client and
 * sent cards are shared by reference or pointer, so construction order matters: parts first, then
 * helpers, then connections. Before the window is shown or fetches a card by NewTechKart,
 * followCompany swaps in the cards and settings of the present company. Changes made by the
 * program run with the window's signals blocked, which tellOfCards also takes as a sign that the
 * user did nothing.
 */
#include "catalogue_window.h"
#include "ui_catalogue_window.h"

#include "activation.h"
#include "busy.h"
#include "card_editor.h"
#include "card_requests.h"
#include "card_sending.h"
#include "card_table_pane.h"
#include "colours.h"
#include "company_cards.h"
#include "customs_codes_window.h"
#include "dates.h"
#include "deaf_to_enter.h"
#include "dialogs.h"
#include "gtin_supply.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "row_editing.h"
#include "settings_page.h"

#include <QShowEvent>

using namespace CardFields;
using namespace std::chrono_literals;

namespace
{
// Labels and buttons paint their text with different palette roles, so all three are set and one
// function serves both.
void colourText(QWidget *widget, const QColor &colour)
{
    QPalette palette = widget->palette();
    for (const QPalette::ColorRole role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        // The Disabled group is left alone, so a button that showTable disables still looks
        // greyed.
        for (const QPalette::ColorGroup group : {QPalette::Active, QPalette::Inactive})
            palette.setColor(group, role, readable(colour, palette));
    }
    widget->setPalette(palette);
}

} // namespace

// Members are initialised in the order of the header: m_table refers into the pane, so m_pane has
// to be declared before it. The editor and the pane are made without a parent and get one in
// placeParts.
CatalogueWindow::CatalogueWindow(ProgramState &state, OperatorExchange &exchange,
                                 const WorkbenchGroup &group, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::CatalogueWindow>())
    , m_state(state)
    , m_group(group)
    , m_client(exchange)
    , m_sentCards(state.folder.file("sent_cards.txt"), group, state.participant)
    , m_editor(new CardEditor(group, &m_sentCards))
    , m_pane(new CardTablePane(state, group))
    , m_table(m_pane->table())
    , m_support(*this, state, group, *m_pane, m_settings)
{
    // Has to run before anything touches a widget of the form; CardRequests, for one, is handed
    // cbStatusNK below.
    ui->setupUi(this);
    // Made before the sending, request and company helpers, since each of them is given a
    // reference to it.
    m_settingsPage = new SettingsPage(group);
    m_settingsTab = m_editor->addPage(m_settingsPage, "Настройки");
    m_editor->setPageVisible(m_settingsTab, false);
    m_client.setKeyBesideToken(group.keyBesideToken);
    m_sending = new CardSending(*this, m_client, group, *m_pane, *m_settingsPage, m_sentCards);
    m_requests =
        new CardRequests(*this, state, m_client, group, *m_pane, *m_settingsPage, *ui->cbStatusNK);
    m_rows = new RowEditing(*this, group, *m_editor, *m_pane);
    m_companyCards = std::make_unique<CompanyCards>(*m_editor, *m_pane, *m_settingsPage);
    // Needs m_rows, so it comes after it. No member keeps the pointer, as nothing here calls it
    // later.
    new GtinSupply(*this, state, m_client, *m_editor, *m_rows, *m_pane, m_sentCards);
    placeParts();
    // The connect methods use m_sending, m_requests and m_rows as senders or receivers. Called
    // before those exist, connect would only print a warning and the signals would go nowhere.
    connectButtons();
    connectEditor();
    connectTable();

    new Activation(this, Activation::When::Shown, [this] { shown(); });
    // Whoever comes back from another program finds what he typed as he left it.
    new Activation(this, Activation::When::ShownOrReturnedTo, [this] {
        loadSettings();
        m_editor->showPage(0);
    });
    followCompany();
    m_pane->refresh();
}

// Defined here and not in the header, because unique_ptr can delete the form and CompanyCards only
// where their types are complete.
CatalogueWindow::~CatalogueWindow() = default;

void CatalogueWindow::placeParts()
{
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    // The cast isn't checked at run time: the layout of leftSide in the form must stay a box
    // layout. Inserting the editor also gives it its parent.
    static_cast<QBoxLayout *>(ui->leftSide->layout())->insertWidget(0, m_editor, 1);
    ui->splitter->addWidget(m_pane);
    // Factors 0 and 1 give the width gained by enlarging the window to the table, while the editor
    // keeps its own.
    ui->splitter->setStretchFactor(0, 0);
    ui->splitter->setStretchFactor(1, 1);
    // Just wide enough for the usual entries; the table has the rest.
    ui->leftSide->setMinimumWidth(44 * fontMetrics().horizontalAdvance(u'Ш'));
    // The left side asks for next to nothing and is held at its minimum width, so the table gets
    // the remainder whatever the window's size.
    ui->splitter->setSizes({1, 10000});
    ui->cbStatusNK->setCurrentText(Draft);
    setTone(ui->lbItog, Tone::Bad);
    colourText(ui->pGruptg, QColor(128, 0, 0));
    colourText(ui->pNameUOT, Qt::blue);
    colourText(ui->sbSaveGtin, QColor(0, 0, 128));
    QFont bold = ui->sbSaveGtin->font();
    bold.setBold(true);
    ui->sbSaveGtin->setFont(bold);
}

void CatalogueWindow::connectButtons()
{
    // With TabFocus a mouse click leaves the keyboard focus in the field being typed in, while Tab
    // still reaches the button. The handler may be a lambda or a method of this window; connect
    // takes both.
    const auto click = [this](QAbstractButton *button, auto handler) {
        static_cast<QAbstractButton *>(button)->setFocusPolicy(Qt::TabFocus);
        connect(button, &QAbstractButton::clicked, this, handler);
    };
    click(ui->sbSaveGtin, [this] { m_rows->sbSaveGtinClick(); });
    click(ui->sbCorrect, [this] { m_rows->sbCorrectClick(); });
    click(ui->sbSaveOneKard, [this] { sendOneCard(false); });
    click(ui->sbModerationOne, [this] { sendOneCard(true); });
    click(ui->sbXls, [this] { m_support.sbXlsClick(); });
    click(ui->sbSignAll, &CatalogueWindow::sbSignAllClick);
    click(ui->sbAllModeration, [this] { m_sending->sendTable(true); });
    click(ui->sbDraftAll, [this] { m_sending->sendTable(false); });
    click(ui->sbGetAll, [this] { m_requests->sbGetAllClick(); });
    click(ui->sbSettingsGS, &CatalogueWindow::sbSettingsGSClick);
    makeDeafToEnter(*this); // it belongs to the fields

    connect(m_settingsPage, &SettingsPage::saveWanted, this, &CatalogueWindow::sbSaveGSClick);
    connect(m_settingsPage, &SettingsPage::feedStatusWanted, m_sending,
            &CardSending::showFeedStatus);
}

void CatalogueWindow::connectEditor()
{
    connect(m_editor, &CardEditor::copyWanted, this, [this](const QString &gtin) {
        // Asked before the request, since the copy replaces what is in the fields. If the user
        // declines, the catalogue isn't asked; if no card comes, the fields stay as they were.
        if (!m_rows->mayLeaveCard())
            return;
        if (const std::optional<CatalogueCard> card = m_requests->readCard(gtin, Whose::Anybodys))
            m_editor->setCopy(*card);
    });
    connect(m_editor, &CardEditor::lookUpWanted, this, [this](const EditorField &field) {
        // A field without a find function is the customs code, which has its own window. For the
        // others an empty result changes no value and only puts the user back in the field.
        if (!field.button.find)
            chooseCustomsCode();
        else if (const auto found = field.button.find(*this, m_client.exchange(), m_editor->card()))
            m_editor->setValue(field.field, *found);
        else
            m_editor->comeTo(field.field);
    });
    connect(m_editor, &CardEditor::permitInfoWanted, this, [this] {
        const Busy busy(this);
        const QDate date(2024, 1, 15);
        if (m_group.looksUpCertificates)
            m_client.certificateInfo("ЕАЭС RU С-RU.АБ01.В.00001/24", date);
        else
            m_client.declarationInfo("ЕАЭС N RU Д-RU.РА01.В.00001/24", date);
    });
    connect(m_editor, &CardEditor::ownerChanged, this, &CatalogueWindow::showWhetherEdited);
    connect(m_editor, &CardEditor::ownerChanged, this, [this] {
        if (m_editor->owner().kind != FieldsOwner::TableCard) // to look at a row is no work
            tellOfCards();
    });
    connect(m_editor, &CardEditor::typed, this, &CatalogueWindow::tellOfCards);
    connect(m_editor, &CardEditor::countryForAll, m_rows, &RowEditing::fillCountry);
    connect(m_editor, &CardEditor::pictureWanted, this, &CatalogueWindow::pictureWanted);
    connect(m_editor, &CardEditor::setTemplateWanted, this,
            [this] { m_pane->saveSetTemplate(m_editor->card()); });
    // The kind of card decides whether the card can go to the table and whether the pane takes
    // pieces for a set, so the buttons are worked out again.
    connect(m_editor, &CardEditor::kindChosen, this, &CatalogueWindow::showTable);
    connect(m_editor, &CardEditor::pageShown, this, [this](int page) {
        // Leaving for another page hides the settings tab until sbSettingsGSClick shows it again.
        // The button panel does the reverse and is hidden while the settings are open.
        if (page != m_settingsTab)
            m_editor->setPageVisible(m_settingsTab, false);
        ui->pKnopki->setVisible(page != m_settingsTab);
    });
}

void CatalogueWindow::connectTable()
{
    connect(m_pane, &CardTablePane::changed, this, &CatalogueWindow::tellOfCards);
    connect(m_pane, &CardTablePane::changed, this, &CatalogueWindow::showTable);
    connect(m_pane, &CardTablePane::cardChosen, m_rows, &RowEditing::rowChosen);
    connect(m_pane, &CardTablePane::cardWanted, this, &CatalogueWindow::showRow);
    connect(m_pane, &CardTablePane::pieceWanted, m_rows, &RowEditing::addToSet);
    // Filed under the company of the table, the one its cards belong to, which can differ from the
    // present participant until followCompany runs.
    connect(m_pane, &CardTablePane::workbookUsed, this,
            [this] { m_sentCards.addWorkbook(m_table.company(), m_table.cards()); });
    connect(m_pane, &CardTablePane::checkWanted, this, [this] { m_support.sbCheckClick(); });

    connect(m_pane, &CardTablePane::moderationWanted, m_sending, &CardSending::moderateCurrent);
    connect(m_pane, &CardTablePane::signatureWanted, m_sending, &CardSending::signCurrent);
    connect(m_sending, &CardSending::oneCardSent, m_rows, &RowEditing::oneCardSent);
    connect(m_sending, &CardSending::tablePrepared, this, &CatalogueWindow::tellOfCards);
    connect(m_sending, &CardSending::tablePrepared, this, [this] {
        m_rows->showGivenGtin();
        m_pane->fitColumns();
    });

    // What the filter leaves is what the user wants to work with.
    connect(m_pane, &CardTablePane::attributesWanted, this,
            [this] { m_requests->readAttributes(m_pane->shownCards()); });
    connect(m_pane, &CardTablePane::matchWanted, m_requests, &CardRequests::sbPereborClick);
    connect(m_requests, &CardRequests::answered, this, [this] { m_sending->followFeed(0ms); });
    connect(m_requests, &CardRequests::periodWanted, this, &CatalogueWindow::sbSettingsGSClick);
}

bool CatalogueWindow::mayLoseCards()
{
    // Whoever has only looked at them for the next company saves them with the numbers they had.
    if (m_table.hasUnsaved() && !m_workedFor.isEmpty() && m_workedFor != m_table.company()) {
        // Example: cards composed for company A are unsaved, and the window now shows them for B.
        // B's are put aside without the unsaved mark, A's are brought back with their own numbers,
        // and the question below is about A's. The blocker keeps m_workedFor at A meanwhile.
        const QSignalBlocker byProgram(this);
        m_table.setUnsaved(false); // for this company there is nothing to save
        m_companyCards->putAside();
        m_companyCards->bringBack(m_workedFor);
    }
    return m_pane->mayLoseCards();
}

bool CatalogueWindow::isFilled() const
{
    // An opened card counts even if nothing was typed, and typed text counts even if the fields
    // belong to no card yet.
    return !m_table.cards().isEmpty() || !m_editor->owner().isBlank || m_editor->hasTyped();
}

void CatalogueWindow::tellOfCards()
{
    // Blocking signals would silence edited() by itself, but m_workedFor would still be
    // overwritten; hence the explicit test. Emptying the window is no work either, so it isn't
    // told.
    if (!isFilled() || signalsBlocked())
        return;
    m_workedFor = m_table.company();
    emit edited();
}

void CatalogueWindow::startAnew()
{
    // Comes first, so that cards of a former company are put aside under that company before the
    // table is emptied. If the company is the same, its cards are simply cleared.
    followCompany();
    m_table.clearCards();
    m_pane->refresh();
    m_editor->clear();
}

void CatalogueWindow::showEvent(QShowEvent *event)
{
    // A spontaneous event comes from the window system, as when a minimised window is restored.
    // Handling it too would undo the size the user has chosen.
    if (!event->spontaneous())
        followCompany();
    if (!event->spontaneous() && parentWidget()) {
        // What was hidden before the first showing takes its room until the layouts hear of it.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
        resize(parentWidget()->window()->size());
    }
    QDialog::showEvent(event);
}

void CatalogueWindow::shown()
{
    const QString inn = m_state.participant.inn();
    ui->pGruptg->setText("   " + productGroupOf(m_group).name);
    ui->pINN->setText(" ИНН: " + inn);
    ui->pNameUOT->setText(m_state.participant.userName());
    // The company's usual kind is set only in untouched fields, so a card in progress keeps its
    // own kind when the window is shown again.
    if (m_editor->owner().isBlank && !m_editor->hasTyped() && !inn.isEmpty())
        m_editor->setKind(readTechnicalOnly(m_state.settings, inn) ? CardKind::Technical
                                                                   : CardKind::Unit);
    m_editor->comeTo(Article);
}

/// The company may have changed since the window was open: before the user sees it, or it asks the
/// catalogue for anything, the cards are the present one's.
void CatalogueWindow::followCompany()
{
    const QString company = m_state.participant.company();
    const bool isAnother = company != m_table.company();
    const QSignalBlocker byProgram(this); // nothing was typed or opened
    // A table without a company, as at the first call, has nothing to put aside.
    if (isAnother && !m_table.company().isEmpty())
        m_companyCards->putAside();
    // Stands between the two steps on purpose: CompanyCards works with the settings page, which
    // this fills with the new company's values. The old cards go before that, the new ones come
    // after.
    loadSettings();
    if (isAnother)
        m_companyCards->bringBack(company);
}

void CatalogueWindow::loadSettings()
{
    m_settings = readSettings(m_state.settings, m_state.participant.inn(), m_group);
    // A closing date chosen in this run wins over the stored one, or each return to the window
    // would undo the choice.
    m_settings.to = m_listedUntil.value_or(m_settings.to);
    m_settingsPage->setValues(m_settings);
    m_client.setApiKey(m_settings.apiKey);
    m_editor->setNaming(m_settings.naming);
}

// The editor

void CatalogueWindow::sendOneCard(bool moderation)
{
    // Nothing goes out unless the card passes the check for sending.
    if (m_editor->CheckKartNK(CardEditor::Use::Send))
        m_sending->sendOneCard(m_editor->card(), moderation);
}

void CatalogueWindow::chooseCustomsCode()
{
    CustomsCodesWindow window(productGroupOf(m_group), this);
    window.showCode(m_editor->card()[CardFields::TariffCode]);
    // Cancelling leaves the code in the field as it was.
    if (window.exec() == QDialog::Accepted)
        m_editor->setCustomsCode(window.chosen().code);
}

bool CatalogueWindow::NewTechKart(const QString &gtin)
{
    // The window may have been hidden while the company changed. Switching first keeps the new
    // card from landing among those of the former company.
    followCompany();
    const std::optional<CatalogueCard> card =
        m_rows->mayLeaveCard() ? m_requests->readCard(gtin, Whose::Anybodys) : std::nullopt;
    if (card)
        m_editor->setForeignCopy(*card);
    return card.has_value();
}

// The table

void CatalogueWindow::showWhetherEdited()
{
    // A negative row means that the fields don't belong to a row of the table, so there is nothing
    // to write back to.
    ui->sbCorrect->setEnabled(m_rows->editedRow() >= 0);
}

void CatalogueWindow::showTable()
{
    const bool hasCards = m_table.count() > 0;
    const bool composed = m_table.isComposed();
    const QVector<ListedCard> listed = m_pane->shownCards();
    const auto any = [&](auto passes) { return std::any_of(listed.begin(), listed.end(), passes); };
    // An empty table counts as composing, so that a first card can be begun; filling the table
    // from the editor needs composed cards to be there already.
    m_editor->setComposing(composed || !hasCards);
    m_editor->setFillsTable(composed && hasCards);
    const bool isSet = m_editor->kind() == CardKind::Set;
    // Buttons keep their places: a double click must not meet one that has just come there.
    ui->sbSaveGtin->setEnabled(!isSet || m_group.setsInTable);
    ui->sbDraftAll->setEnabled(hasCards && composed);
    // Composed cards can go to moderation as they are; of listed ones, at least one that the
    // filter shows must qualify. With nothing shown, any() is false.
    ui->sbAllModeration->setEnabled(hasCards && (composed || any(mayBeModerated)));
    ui->sbSignAll->setEnabled(any(mayBeSigned));
    m_pane->setTakesPieces(isSet);
    // A composed table shows its full count, a listed one what the filter leaves: 120 listed cards
    // filtered to 15 give 15.
    ui->lbItog->setText(!hasCards  ? QString()
                        : composed ? QString::number(m_table.count())
                                   : QString::number(listed.size()));
    showWhetherEdited();
}

void CatalogueWindow::showRow()
{
    const int row = m_pane->currentCard();
    // The row is an index into listed(), so a composed table is ruled out first. The user is asked
    // about leaving the card only when there is a row to go to.
    if (m_table.isComposed() || row < 0 || !m_rows->mayLeaveCard())
        return;
    const QString gtin = m_table.listed().at(row).gtin;
    m_pane->setSearchText(gtin);
    m_editor->clear(); // if none comes, the fields must not show another row's card
    if (const std::optional<CatalogueCard> card = m_requests->readCard(gtin, Whose::Own))
        m_editor->setCard(*card);
}

// The catalogue

void CatalogueWindow::sbSignAllClick()
{
    const QVector<ListedCard> cards = m_sending->signAll();
    if (cards.isEmpty() || !m_group.readsSignedCards)
        return;
    // The statuses are set after this reading, from the cards that signAll returned. A card with a
    // reason gets "status: reason"; those without one are left out of the hash.
    m_requests->readAttributes(cards);
    QHash<QString, QString> faults;
    for (const ListedCard &card : cards) {
        if (!card.reason.isEmpty())
            faults.insert(card.gtin, card.detailedStatus + ": " + card.reason);
    }
    m_pane->setStatuses(faults);
}

// Settings

void CatalogueWindow::sbSettingsGSClick()
{
    // Forgets the date of this run, so that the page shows what is stored. Only the page is filled
    // here: m_settings stays in force until the user saves.
    m_listedUntil.reset();
    m_settingsPage->setValues(readSettings(m_state.settings, m_state.participant.inn(), m_group));
    m_editor->setPageVisible(m_settingsTab, true);
    m_editor->showPage(m_settingsTab);
    const QString text = unreadableDate(m_state.settings, m_state.participant.inn());
    if (!text.isEmpty())
        showError(this, "В файле настроек вместо даты записано \"" + text + '"');
}

void CatalogueWindow::sbSaveGSClick()
{
    const QString inn = m_state.participant.inn();
    // Settings are stored by INN, so without a valid one there is nowhere to write them. The user
    // is asked for it and the window closes.
    if (!m_state.participant.isValid()) {
        showError(this, inn.isEmpty() ? QString("Вы не указали ИНН участника оборота!")
                                      : QString("Введен некорректный ИНН участника оборота"));
        m_state.participant.askForInn();
        reject();
        return;
    }
    if (!m_settingsPage->checkDates())
        return;
    WorkbenchSettings values = m_settingsPage->values();
    if (values.apiKey.trimmed() == inn) {
        // The INN typed in place of the key must not be stored as one, so the key in force is put
        // back before writing.
        values.apiKey = m_settings.apiKey;
        emit closingAllOrdersAllowed();
    }
    // If writing fails, nothing below is applied and the page stays open with the user's entries.
    if (!writeSettings(m_state.settings, inn, m_group, values))
        return;
    // Example: saved on the 20th with the 10th as the last day, m_listedUntil holds the 10th and
    // loadSettings keeps it. If the 20th is chosen, it stays empty, as sbSettingsGSClick left it.
    if (values.to != now().date())
        m_listedUntil = values.to;
    // The client and the editor hold values of their own, so they are updated along with
    // m_settings, as in loadSettings.
    m_settings = values;
    m_client.setApiKey(values.apiKey);
    m_editor->setNaming(values.naming);
    m_editor->showPage(0);
}
