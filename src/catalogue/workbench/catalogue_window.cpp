#include "catalogue_window.h"
#include "customs_codes.h"
#include "ui_catalogue_window.h"

#include "activation.h"
#include "busy.h"
#include "card_editor.h"
#include "card_sending.h"
#include "card_table_pane.h"
#include "card_workbooks.h"
#include "colours.h"
#include "customs_codes_window.h"
#include "dates.h"
#include "dialogs.h"
#include "goods_list_export.h"
#include "gtin_generation.h"
#include "marking_code.h"
#include "operator_exchange.h"
#include "order_check.h"
#include "program_state.h"
#include "settings_page.h"
#include "text.h"
#include "whole_file.h"

#include <QDir>
#include <QShowEvent>

using namespace CardFields;
using namespace std::chrono_literals;

namespace
{
/// As the catalogue's query has the choice of "cbStatusNK".
QString statusCode(int choice)
{
    return QStringList{"", "published", "draft", "archived"}.value(choice);
}

/// The tick only decides which fields there are to fill in.
CatalogueCard forTable(CatalogueCard card)
{
    card.values.remove(NoPermits);
    return card;
}

void colourText(QWidget *widget, const QColor &colour)
{
    QPalette palette = widget->palette();
    for (const QPalette::ColorRole role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        for (const QPalette::ColorGroup group : {QPalette::Active, QPalette::Inactive})
            palette.setColor(group, role, readable(colour, palette));
    }
    widget->setPalette(palette);
}

} // namespace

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
{
    ui->setupUi(this);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    static_cast<QBoxLayout *>(ui->leftSide->layout())->insertWidget(0, m_editor, 1);
    m_settingsPage = new SettingsPage(group);
    m_settingsTab = m_editor->addPage(m_settingsPage, "Настройки");
    m_editor->setPageVisible(m_settingsTab, false);
    m_client.setKeyBesideToken(group.keyBesideToken);
    m_sending = new CardSending(*this, m_client, group, *m_pane, *m_settingsPage, m_sentCards);
    ui->splitter->addWidget(m_pane);
    ui->splitter->setStretchFactor(0, 0);
    ui->splitter->setStretchFactor(1, 1);
    // Just wide enough for the usual entries; the table has the rest.
    ui->leftSide->setMinimumWidth(44 * fontMetrics().horizontalAdvance(u'Ш'));
    ui->splitter->setSizes({1, 10000});
    ui->cbStatusNK->setCurrentText(Draft);
    setTone(ui->lbItog, Tone::Bad);
    colourText(ui->pGruptg, QColor(128, 0, 0));
    colourText(ui->pNameUOT, Qt::blue);
    colourText(ui->sbSaveGtin, QColor(0, 0, 128));
    QFont bold = ui->sbSaveGtin->font();
    bold.setBold(true);
    ui->sbSaveGtin->setFont(bold);

    const auto click = [this](QAbstractButton *button, auto handler) {
        static_cast<QAbstractButton *>(button)->setFocusPolicy(Qt::TabFocus);
        connect(button, &QAbstractButton::clicked, this, handler);
    };
    click(ui->sbSaveGtin, &CatalogueWindow::sbSaveGtinClick);
    click(ui->sbCorrect, &CatalogueWindow::sbCorrectClick);
    click(ui->sbSaveOneKard, [this] { sendOneCard(false); });
    click(ui->sbModerationOne, [this] { sendOneCard(true); });
    click(ui->sbXls, &CatalogueWindow::sbXlsClick);
    click(ui->sbSignAll, &CatalogueWindow::sbSignAllClick);
    click(ui->sbAllModeration, [this] { m_sending->sendTable(true); });
    click(ui->sbDraftAll, [this] { m_sending->sendTable(false); });
    click(ui->sbGetAll, &CatalogueWindow::sbGetAllClick);
    click(ui->sbSettingsGS, &CatalogueWindow::sbSettingsGSClick);

    connect(m_editor, &CardEditor::gtinWanted, this,
            [this] { sbGenerateGTINClick(GtinFor::This); });
    connect(m_editor, &CardEditor::anotherGtinWanted, this,
            [this] { sbGenerateGTINClick(GtinFor::Another); });
    connect(m_editor, &CardEditor::freeGtinsWanted, this, &CatalogueWindow::sbMyGtinClick);
    connect(m_editor, &CardEditor::copyWanted, this, [this](const QString &gtin) {
        if (!mayLeaveCard())
            return;
        if (const std::optional<CatalogueCard> card = readAnybodysCard(gtin))
            m_editor->setCopy(*card);
    });
    connect(m_editor, &CardEditor::lookUpWanted, this, [this, &exchange](const EditorField &field) {
        if (!field.button.find)
            chooseCustomsCode();
        else if (const auto found = field.button.find(*this, exchange, m_editor->card()))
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
    const auto tellOfCards = [this] {
        if (isFilled())
            emit edited();
    };
    connect(m_editor, &CardEditor::ownerChanged, this, tellOfCards);
    connect(m_editor, &CardEditor::typed, this, tellOfCards);
    connect(m_pane, &CardTablePane::changed, this, tellOfCards);
    connect(m_editor, &CardEditor::countryForAll, this, &CatalogueWindow::fillCountry);
    connect(m_editor, &CardEditor::pictureWanted, this, &CatalogueWindow::pictureWanted);
    connect(m_editor, &CardEditor::setTemplateWanted, this,
            [this] { m_pane->saveSetTemplate(m_editor->card()); });
    connect(m_editor, &CardEditor::kindChosen, this, &CatalogueWindow::showTable);
    connect(m_settingsPage, &SettingsPage::saveWanted, this, &CatalogueWindow::sbSaveGSClick);
    connect(m_settingsPage, &SettingsPage::feedStatusWanted, m_sending,
            &CardSending::showFeedStatus);
    connect(m_sending, &CardSending::oneCardSent, this, &CatalogueWindow::oneCardSent);
    connect(m_sending, &CardSending::tablePrepared, this, [this] {
        showGivenGtin();
        m_pane->fitColumns();
    });

    connect(m_pane, &CardTablePane::cardChosen, this, &CatalogueWindow::rowChosen);
    connect(m_pane, &CardTablePane::changed, this, &CatalogueWindow::showTable);
    connect(m_pane, &CardTablePane::cardWanted, this, &CatalogueWindow::showRow);
    connect(m_pane, &CardTablePane::moderationWanted, m_sending, &CardSending::moderateCurrent);
    connect(m_pane, &CardTablePane::signatureWanted, m_sending, &CardSending::signCurrent);
    connect(m_pane, &CardTablePane::pieceWanted, this, &CatalogueWindow::addToSet);
    // What the filter leaves is what the user wants to work with.
    connect(m_pane, &CardTablePane::attributesWanted, this,
            [this] { readAttributes(m_pane->shownCards()); });
    connect(m_pane, &CardTablePane::checkWanted, this, &CatalogueWindow::sbCheckClick);
    connect(m_pane, &CardTablePane::matchWanted, this, &CatalogueWindow::sbPereborClick);
    connect(m_pane, &CardTablePane::workbookUsed, this,
            [this] { m_sentCards.addWorkbook(m_table.cards()); });
    connect(&m_table, &QAbstractItemModel::modelReset, this, &CatalogueWindow::followRow);
    connect(&m_table, &QAbstractItemModel::rowsRemoved, this, &CatalogueWindow::followRow);

    connect(m_editor, &CardEditor::pageShown, this, [this](int page) {
        if (page != m_settingsTab)
            m_editor->setPageVisible(m_settingsTab, false);
        ui->pKnopki->setVisible(page != m_settingsTab);
    });

    for (QPushButton *button : findChildren<QPushButton *>())
        button->setAutoDefault(false); // Enter belongs to the fields

    new Activation(this, Activation::When::Shown, [this] { shown(); });
    // Whoever comes back from another program finds what he typed as he left it.
    new Activation(this, Activation::When::ShownOrReturnedTo, [this] {
        loadSettings();
        m_editor->showPage(0);
    });
    connect(&state.participant, &Participant::anotherCompany, this,
            &CatalogueWindow::followCompany);
    loadSettings();
    m_pane->refresh();
}

CatalogueWindow::~CatalogueWindow() = default;

bool CatalogueWindow::mayLoseCards()
{
    return m_pane->mayLoseCards();
}

bool CatalogueWindow::isFilled() const
{
    return m_table.count() > 0 || !m_editor->owner().isBlank || m_editor->hasTyped();
}

void CatalogueWindow::startAnew()
{
    m_table.clearCards();
    m_pane->refresh();
    m_editor->offerGtins({});
    m_editor->clear();
}

void CatalogueWindow::showEvent(QShowEvent *event)
{
    if (!event->spontaneous() && parentWidget())
        resize(parentWidget()->window()->size());
    QDialog::showEvent(event);
}

void CatalogueWindow::shown()
{
    const QString inn = m_state.participant.inn();
    ui->pGruptg->setText("   " + productGroupOf(m_group).name);
    ui->pINN->setText(" ИНН: " + inn);
    ui->pNameUOT->setText(m_state.participant.userName());
    if (m_editor->owner().isBlank && !m_editor->hasTyped() && !inn.isEmpty())
        m_editor->setKind(readTechnicalOnly(m_state.settings, inn) ? CardKind::Technical
                                                                   : CardKind::Unit);
    m_editor->comeTo(Article);
}

/// GTINs come from the series of a company: they wait for it.
void CatalogueWindow::followCompany(const QString &before)
{
    m_waitingGtins.insert(before, m_editor->offeredGtins());
    m_editor->changeSeries(m_waitingGtins.take(m_state.participant.company()));
    loadSettings();
}

void CatalogueWindow::loadSettings()
{
    m_settings = readSettings(m_state.settings, m_state.participant.inn(), m_group);
    m_settings.to = m_listedUntil.value_or(m_settings.to);
    m_settingsPage->setValues(m_settings);
    m_client.setApiKey(m_settings.apiKey);
    m_editor->setNaming(m_settings.naming);
}

// The editor

int CatalogueWindow::editedRow() const
{
    const FieldsOwner &owner = m_editor->owner();
    return owner.kind == FieldsOwner::TableCard ? m_table.cardWith(owner.key) : -1;
}

int CatalogueWindow::rowWithGtin(const CatalogueCard &card) const
{
    const QString gtin = gtinOf(card[Gtin]);
    const QVector<CatalogueCard> &cards = m_table.cards();
    const auto found = std::find_if(cards.begin(), cards.end(), [&](const CatalogueCard &other) {
        return !gtin.isEmpty() && gtinOf(other[Gtin]) == gtin;
    });
    return found == cards.end() ? -1 : int(found - cards.begin());
}

/// The card in the fields may have gone from the table, or come back with a workbook.
void CatalogueWindow::followRow()
{
    if (m_editor->owner().kind != FieldsOwner::TableCard || editedRow() >= 0)
        return;
    if (const int row = rowWithGtin(m_editor->owner().card); row >= 0)
        m_editor->moveToRow(m_table.keyOf(row));
    else
        m_editor->leaveRow();
}

bool CatalogueWindow::mayLeaveCard()
{
    if (!m_editor->hasTyped())
        return true;
    const bool isNew = m_editor->owner().kind == FieldsOwner::NewCard;
    return confirmed(this, (isNew ? QString("Эта карточка не добавлена в таблицу и не отправлена:")
                                  : QString("Изменения этой карточки не внесены в таблицу и не "
                                            "отправлены:")) +
                               "\r\n" + m_editor->card()[Name] +
                               "\r\n\r\nПерейти к другой карточке и потерять введённое?");
}

void CatalogueWindow::sbSaveGtinClick()
{
    m_editor->showPage(0);
    if (!m_editor->CheckKartNK(CardEditor::Use::Add))
        return;
    const CatalogueCard card = m_editor->card();
    for (const CatalogueCard &other : m_table.cards()) {
        const QString obstacle = m_group.mayJoin ? m_group.mayJoin(other, card) : QString();
        if (!obstacle.isEmpty()) {
            showMessage(this, obstacle);
            return;
        }
        if (!card[Gtin].isEmpty() && gtinOf(other[Gtin]) == gtinOf(card[Gtin])) {
            showMessage(this, "Вы пытаетесь добавить GTIN, который уже есть в таблице. "
                              "Сгенерируйте новый!");
            return;
        }
    }
    m_table.addCard(forTable(card));
    const int row = m_table.count() - 1;
    m_editor->stay(m_table.keyOf(row));
    m_pane->refresh();
    m_pane->setCurrentCard(row);
}

void CatalogueWindow::sbCorrectClick()
{
    const int row = editedRow();
    if (row < 0)
        return;
    updateRow(row, m_editor->card());
    m_editor->stay(m_table.keyOf(row));
    m_editor->tellOfLostCountry();
    m_pane->fitColumns();
}

/// What the editor has no field for stays as it was, and so does what it only has in part.
void CatalogueWindow::updateRow(int row, CatalogueCard card)
{
    card = forTable(card);
    const QHash<CardField, QString> before = m_table.cards().at(row).values;
    if (card[CardFields::TariffCode].size() != CustomsCodeLength)
        card.values.remove(CardFields::TariffCode);
    if (card[Country].isEmpty())
        card.values.remove(Country);
    if (!card.components.isEmpty())
        card.values.remove(SetContents); // the fields list the pieces instead
    // A field that the card never had and that stays empty is no change, to be saved or lost.
    card.values.removeIf([&](const auto &value) {
        return value.value().isEmpty() && !before.contains(value.key());
    });
    for (auto value = before.begin(); value != before.end(); ++value) {
        if (!card.values.contains(value.key()))
            card.set(value.key(), *value);
    }
    m_table.setCard(row, card);
}

void CatalogueWindow::sendOneCard(bool moderation)
{
    if (m_editor->CheckKartNK(CardEditor::Use::Send))
        m_sending->sendOneCard(m_editor->card(), moderation);
}

void CatalogueWindow::oneCardSent(const CatalogueCard &card)
{
    // The table may have been read after the card came into the fields.
    const int row = editedRow() >= 0 ? editedRow() : rowWithGtin(card);
    if (row >= 0)
        updateRow(row, card);
    m_editor->stay(row >= 0 ? m_table.keyOf(row) : 0);
}

void CatalogueWindow::sbGenerateGTINClick(GtinFor card)
{
    GivenGtins given;
    {
        const Busy busy(this);
        given = generateGtin(m_client);
    }
    if (!given.gtins.isEmpty() && card == GtinFor::Another)
        m_editor->beginAnother(given.gtins);
    else if (!given.gtins.isEmpty())
        m_editor->offerGtins(given.gtins);
    if (!given.gtins.isEmpty() || given.technicalOnly)
        writeTechnicalOnly(m_state.settings, m_state.participant.inn(), given.technicalOnly);
    if (!given.message.isEmpty())
        showMessage(this, given.message);
    if (given.technicalOnly && m_editor->owner().kind == FieldsOwner::NewCard)
        m_editor->setKind(CardKind::Technical);
}

void CatalogueWindow::sbMyGtinClick()
{
    GivenGtins given;
    {
        const Busy busy(this);
        given = freeGtins(m_client);
    }
    if (!given.message.isEmpty())
        showMessage(this, given.message);
    if (given.gtins.isEmpty())
        return;
    QSet<QString> used;
    for (const CatalogueCard &card : m_table.cards())
        used.insert(gtinOf(card[Gtin]));
    const auto removed = given.gtins.removeIf([&](const QString &gtin) {
        return used.contains(gtinOf(gtin)) || m_sentCards.isTaken(gtin);
    });
    if (given.gtins.isEmpty()) {
        showMessage(this, QString("Доступные ГТИН уже стоят в таблице, в сохранённых таблицах или "
                                  "в отправленных карточках: %1. Сгенерируйте новый!")
                              .arg(removed));
        return;
    }
    for (int row = 0; row < m_table.cards().size() && !given.gtins.isEmpty(); ++row) {
        CatalogueCard card = m_table.cards().at(row);
        if (!takesGtin(card))
            continue;
        card.set(Gtin, given.gtins.takeFirst());
        m_table.setCard(row, card);
    }
    showGivenGtin();
    // A row keeps the fields: only those without a GTIN were to be filled.
    if (m_editor->owner().kind == FieldsOwner::SentCard && !given.gtins.isEmpty())
        m_editor->beginAnother(given.gtins);
    else
        m_editor->offerGtins(given.gtins);
    m_pane->fitColumns();
}

void CatalogueWindow::chooseCustomsCode()
{
    CustomsCodesWindow window(productGroupOf(m_group), this);
    window.showCode(m_editor->card()[CardFields::TariffCode]);
    if (window.exec() == QDialog::Accepted)
        m_editor->setCustomsCode(window.chosen().code);
}

void CatalogueWindow::fillCountry(const QString &country)
{
    QVector<CatalogueCard> cards = m_table.cards();
    for (CatalogueCard &card : cards)
        card.set(Country, country);
    m_pane->changeCards(cards);
}

std::optional<CatalogueCard> CatalogueWindow::readAnybodysCard(const QString &gtin)
{
    OneCard read;
    {
        const Busy busy(this);
        read = readOneCard(m_client, gtin, m_group, Whose::Anybodys);
    }
    if (!read.card)
        showMessage(this, read.message);
    return read.card;
}

bool CatalogueWindow::NewTechKart(const QString &gtin)
{
    const std::optional<CatalogueCard> card =
        mayLeaveCard() ? readAnybodysCard(gtin) : std::nullopt;
    if (card)
        m_editor->setForeignCopy(*card);
    return card.has_value();
}

// The table

void CatalogueWindow::showWhetherEdited()
{
    ui->sbCorrect->setEnabled(editedRow() >= 0);
}

/// The row in the editor may have got its GTIN with all others: updating it must not wipe it out.
void CatalogueWindow::showGivenGtin()
{
    const int row = editedRow();
    if (row < 0 || !m_table.cards().at(row)[GoodId].isEmpty())
        return;
    const QString gtin = m_table.cards().at(row)[Gtin];
    if (!gtin.isEmpty() && m_editor->card()[Gtin] != gtin)
        m_editor->setGivenGtin(gtin);
}

void CatalogueWindow::showTable()
{
    const bool hasCards = m_table.count() > 0;
    const bool composed = m_table.isComposed();
    const QVector<ListedCard> listed = m_pane->shownCards();
    const auto any = [&](auto passes) { return std::any_of(listed.begin(), listed.end(), passes); };
    m_editor->setComposing(composed || !hasCards);
    m_editor->setFillsTable(composed && hasCards);
    const bool isSet = m_editor->kind() == CardKind::Set;
    // Buttons keep their places: a double click must not meet one that has just come there.
    ui->sbSaveGtin->setEnabled(!isSet || m_group.setsInTable);
    ui->sbDraftAll->setEnabled(hasCards && composed);
    ui->sbAllModeration->setEnabled(hasCards && (composed || any(mayBeModerated)));
    ui->sbSignAll->setEnabled(any(mayBeSigned));
    m_pane->setTakesPieces(isSet);
    ui->lbItog->setText(!hasCards  ? QString()
                        : composed ? QString::number(m_table.count())
                                   : QString::number(listed.size()));
    showWhetherEdited();
}

void CatalogueWindow::rowChosen()
{
    const int row = m_pane->currentCard();
    if (!m_table.isComposed() || row < 0)
        return;
    if (mayLeaveCard())
        m_editor->setCard(m_table.cards().at(row), m_table.keyOf(row));
    else if (editedRow() >= 0)
        m_pane->setCurrentCard(editedRow());
}

void CatalogueWindow::addToSet()
{
    const int row = m_pane->currentCard();
    if (m_table.isComposed() || row < 0)
        return;
    const ListedCard &card = m_table.listed().at(row);
    if (gtinOf(card.gtin) == gtinOf(m_editor->card()[Gtin]))
        showMessage(this, "Набор не может входить сам в себя");
    else
        m_editor->addToSet({card.gtin, {}, card.name});
}

void CatalogueWindow::showRow()
{
    const int row = m_pane->currentCard();
    if (m_table.isComposed() || row < 0 || !mayLeaveCard())
        return;
    const QString gtin = m_table.listed().at(row).gtin;
    m_pane->setSearchText(gtin);
    m_editor->clear(); // if none comes, the fields must not show another row's card
    OneCard read;
    {
        const Busy busy(this);
        read = readOneCard(m_client, gtin, m_group, Whose::Own);
    }
    if (read.card)
        m_editor->setCard(*read.card);
    else
        showMessage(this, read.message);
}

void CatalogueWindow::sbCheckClick()
{
    QVector<CatalogueCard> cards = m_table.cards();
    if (cards.isEmpty())
        return;
    OrderCheck check;
    {
        const Busy busy(this);
        check = checkOrder(cards, m_group, productGroupOf(m_group), m_settings.naming);
        m_table.showComposed(cards);
        m_table.setUnsaved(true);
    }
    m_pane->refresh();
    for (const OrderCheck::Finding &finding : check.findings) {
        const QString fileName = m_state.folder.file(finding.fileName);
        const bool isListed =
            finding.fileName.isEmpty() ||
            writeWholeFile(fileName, toWindows1251(finding.values.join("\r\n") + "\r\n"));
        showMessage(this, finding.message +
                              (isListed ? QString() : "\r\nНе удалось записать файл " + fileName));
    }
    if (check.isReady)
        showMessage(this, "Сохраните таблицу для последующей работы");
}

void CatalogueWindow::sbPereborClick()
{
    const CardListing listing = readListing();
    QVector<CatalogueCard> cards = m_table.cards();
    if (cards.isEmpty() || matchWithCatalogue(cards, listing.cards) == 0)
        return;
    m_pane->showComposed(cards);
    m_table.setUnsaved(true);
}

void CatalogueWindow::sbXlsClick()
{
    const QString folder = m_state.folder.path();
    for (const QString &heading : m_group.uploadHeadings) {
        const bool occurs =
            std::any_of(m_table.cards().begin(), m_table.cards().end(),
                        [&](const CatalogueCard &card) { return card[Heading] == heading; });
        if (!occurs)
            continue;
        const QString fileName = QDir(folder).filePath(uploadFileName(heading));
        if (!writeUploadWorkbook(folder, heading, m_table.cards(), m_group)) {
            showError(this, "Не удалось сохранить файл " + fileName);
            return;
        }
        showMessage(this, "Шаблон успешно сохранен в файл " + fileName);
    }
}

// The catalogue

CardListing CatalogueWindow::readListing()
{
    CardListing listing;
    {
        Busy busy(this);
        busy.allowStop("ПРЕРВАТЬ");
        const WorkbenchSettings settings = m_settingsPage->values();
        listing = listCards(
            m_client, {settings.from, settings.to, statusCode(ui->cbStatusNK->currentIndex())},
            m_group, [&](int done, int total) {
                busy.progress("Запрос карточек", done, total);
                return !busy.stopRequested();
            });
    }
    if (!listing.message.isEmpty())
        showMessage(this, listing.message);
    if (listing.tooMany)
        sbSettingsGSClick();
    return listing;
}

void CatalogueWindow::sbGetAllClick()
{
    if (m_table.isComposed() && m_table.count() > 0 &&
        !confirmed(this, QString(8, u' ') +
                             "Вы уверены, что хотите запросить карточки из НК?\r\nТабличная часть "
                             "будет очищена и заполнена карточками из каталога."))
        return;
    if (!m_pane->mayLoseCards())
        return;
    m_pane->showProtocol({});
    const CardListing listing = readListing();
    if (!listing.isAnswered)
        return;
    if (listing.cards.isEmpty()) {
        if (listing.message.isEmpty())
            showMessage(this, "У Вас нет карточек в статусе: " + ui->cbStatusNK->currentText());
        m_sending->followFeed(0ms);
        return;
    }
    m_pane->showListed(listing.cards);
    m_sending->followFeed(0ms);
}

void CatalogueWindow::readAttributes(const QVector<ListedCard> &listed)
{
    ReadCards read;
    {
        Busy busy(this);
        busy.allowStop("ПРЕРВАТЬ");
        read = readCards(m_client, listed, m_group, m_settings.batch, [&](int done, int total) {
            busy.progress("Запрос реквизитов карточек", done, total);
            return !busy.stopRequested();
        });
    }
    if (read.unread == read.cards.size()) {
        showMessage(this, "Реквизиты карточек не получены. Попробуйте позже");
        return;
    }
    m_pane->showComposed(read.cards);
    const QString failure = exportToGoodsList(m_state, read.cards, m_group);
    if (!failure.isEmpty())
        showError(this, failure);
    if (read.unread > 0)
        showMessage(this, QString("Реквизиты не получены для карточек: %1 из %2. Их нельзя "
                                  "отправить, пока они не будут запрошены снова")
                              .arg(read.unread)
                              .arg(read.cards.size()));
}

void CatalogueWindow::sbSignAllClick()
{
    const QVector<ListedCard> cards = m_sending->signAll();
    if (cards.isEmpty() || !m_group.readsSignedCards)
        return;
    readAttributes(cards);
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
    if (!m_state.participant.isValid()) {
        showError(this, inn.isEmpty() ? QString("Вы не указали ИНН участника оборота!")
                                      : QString("Введен некорректный ИНН участника оборота"));
        m_state.participant.askForInn();
        reject();
        return;
    }
    WorkbenchSettings values = m_settingsPage->values();
    if (values.apiKey.trimmed() == inn) {
        values.apiKey = m_settings.apiKey;
        emit closingAllOrdersAllowed();
    }
    if (!writeSettings(m_state.settings, inn, m_group, values))
        return;
    if (values.to != now().date())
        m_listedUntil = values.to;
    m_settings = values;
    m_client.setApiKey(values.apiKey);
    m_editor->setNaming(values.naming);
    m_editor->showPage(0);
}
