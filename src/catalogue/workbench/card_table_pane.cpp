/*
 * Shows the workbench's cards in a grid and handles opening, saving, searching, filtering,
 * colouring and deleting them. Three numberings meet here: rows of the view, rows of the table and
 * cards. m_view turns a view row into a table row and m_table turns that into a card, so positions
 * from the grid pass through both before a card is touched. Methods that replace or remove cards
 * change m_table first and then call refresh(), which sets the controls to match, fits the columns
 * and emits changed(). Whatever would discard composed cards has to ask mayLoseCards() first,
 * which relies on the table's unsaved flag.
 */
#include "card_table_pane.h"
#include "ui_card_table_pane.h"

#include "busy.h"
#include "card_workbooks.h"
#include "colours.h"
#include "common_card_parts.h"
#include "dialogs.h"
#include "marking_code.h"
#include "program_state.h"

#include <QHeaderView>
#include <QMenu>
#include <QScrollBar>

using namespace CardFields;

namespace
{
// Limits the list that faults() makes for a message box. With 15 faulty cards it has 12 lines and
// a last one that counts the other 3.
constexpr int ShownFaults = 12;
const QColor FaultColour(255, 190, 190);
const QString ReasonSeparator = ": "; ///< between a status and why the card has it
const QString AnyStatus = "Любой статус";

// The first match wins, so the order of the tests is the priority when a text contains several
// statuses. Texts are searched, not compared, because a status can stand inside a longer one. No
// match returns nothing, which leaves the row without colours of its own.
std::optional<StringGrid::RowColours> statusColours(const QString &status)
{
    if (status.contains(WantsChanges) || status.contains("Неизвестный статус"))
        return StringGrid::RowColours{QColor(255, 0, 0), Qt::black};
    if (status.contains(Archived))
        return StringGrid::RowColours{QColor(240, 240, 240), QColor(110, 110, 110)};
    if (status.contains(WaitsForSignature))
        return StringGrid::RowColours{QColor(204, 255, 204), Qt::black};
    if (status.contains(Draft))
        return StringGrid::RowColours{QColor(255, 255, 170), Qt::black};
    if (status.contains("На модерации"))
        return StringGrid::RowColours{QColor(255, 221, 221), Qt::black};
    return {};
}
} // namespace

// m_view keeps a reference to m_table, so m_table has to stay declared before it in the class:
// members are built in that order and destroyed in the opposite one.
CardTablePane::CardTablePane(ProgramState &state, const WorkbenchGroup &group, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::CardTablePane>())
    , m_state(state)
    , m_group(group)
    , m_table(group)
    , m_view(m_table)
    , N1(new QAction("Просмотр", this))
    , N2(new QAction("На модерацию", this))
    , N3(new QAction("Удалить", this))
    , N4(new QAction("Подписать", this))
    , nAddNabor(new QAction("Добавить в набор", this))
{
    ui->setupUi(this);
    ui->sgNK->setModel(&m_view);
    ui->sgNK->setHint("В таблице пока нет карточек товаров.\n"
                      "Заполните карточку слева и добавьте её, откройте файл Excel или запросите "
                      "карточки из каталога.");
    // The grid asks with its own row number, which sorting and filtering make different from the
    // table's. A row that belongs to no card gives -1 and must not reach coloursOf(), which uses
    // the number as an index.
    ui->sgNK->setColourRule([this](int row) {
        const int card = m_table.cardOf(m_view.listRow(row));
        return card < 0 ? std::nullopt : coloursOf(card);
    });
    ui->cbStatOtbor->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    ui->cbStatOtbor->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed); // else it is cut off
    ui->pErr->hide();
    ui->mmErr->setMaximumHeight(6 * fontMetrics().lineSpacing());
    setTone(ui->mmErr, Tone::Good);

    // TabFocus lets the keyboard reach a button while a mouse click leaves the focus where it was,
    // for instance in the field that the user is typing in.
    const auto click = [this](QAbstractButton *button, auto handler) {
        static_cast<QAbstractButton *>(button)->setFocusPolicy(Qt::TabFocus);
        connect(button, &QAbstractButton::clicked, this, handler);
    };
    click(ui->sbOpenXLSX, &CardTablePane::sbOpenXLSXClick);
    click(ui->sbSaveXlsx, &CardTablePane::sbSaveXlsxClick);
    click(ui->sbDelOne, &CardTablePane::sbDelOneClick);
    click(ui->cbClearNK, &CardTablePane::cbClearNKClick);
    click(ui->sbSearch, &CardTablePane::sbSearchClick);
    click(ui->sbRek, &CardTablePane::attributesWanted);
    click(ui->sbCheck, &CardTablePane::checkWanted);
    click(ui->sbPerebor, &CardTablePane::matchWanted);
    connect(ui->edSearch, &QLineEdit::returnPressed, this, &CardTablePane::sbSearchClick);
    connect(ui->cbStatOtbor, &QComboBox::activated, this, &CardTablePane::cbStatOtborSelect);

    connect(N1, &QAction::triggered, this, &CardTablePane::cardWanted);
    connect(N2, &QAction::triggered, this, &CardTablePane::moderationWanted);
    connect(N3, &QAction::triggered, this, &CardTablePane::sbDelOneClick);
    connect(N4, &QAction::triggered, this, &CardTablePane::signatureWanted);
    N3->setShortcut(QKeySequence::Delete);
    // With this context Delete removes a card only while the grid itself has the focus; in the
    // search field the key still deletes text. The shortcut needs the action to be added to the
    // grid, as the menu holds it only while it is open.
    N3->setShortcutContext(Qt::WidgetShortcut);
    ui->sgNK->addAction(N3);
    connect(nAddNabor, &QAction::triggered, this, &CardTablePane::pieceWanted);
    connect(&m_table, &QAbstractItemModel::modelReset, this, [this] {
        ui->sgNK->horizontalScrollBar()->setValue(0); // other columns now
    });
    connect(ui->sgNK, &StringGrid::rowClicked, this, &CardTablePane::cardChosen);
    connect(ui->sgNK, &QAbstractItemView::doubleClicked, this, &CardTablePane::cardWanted);
    connect(ui->sgNK, &QWidget::customContextMenuRequested, this, &CardTablePane::showMenu);
}

CardTablePane::~CardTablePane() = default;

// All the rows of a set give the same card here, so the result is an index for cards() or listed()
// and not a row number.
int CardTablePane::currentCard() const
{
    return m_table.cardOf(m_view.listRow(ui->sgNK->currentRow()));
}

// The opposite way of currentCard(): a card becomes its first table row, and that the row in the
// view.
void CardTablePane::setCurrentCard(int card)
{
    ui->sgNK->setCurrentRow(m_view.viewRow(m_table.rowOf(card)));
}

// Listed cards take one row each, so a table row serves directly as an index into listed(). That
// doesn't hold for composed cards, whose sets take several rows; for them the result is empty.
QVector<ListedCard> CardTablePane::shownCards() const
{
    QVector<ListedCard> cards;
    if (!m_table.isComposed() && m_table.count() > 0) {
        for (const int row : m_view.listRows())
            cards << m_table.listed().at(row);
    }
    return cards;
}

void CardTablePane::refresh()
{
    const bool hasCards = m_table.count() > 0;
    // Buttons keep their places: a click must not meet one that has just come there.
    for (QWidget *button : {ui->sbSaveXlsx, ui->sbDelOne, ui->cbClearNK})
        button->setEnabled(hasCards);
    ui->sbRek->setEnabled(hasCards && !m_table.isComposed());
    ui->pSearsh->setVisible(hasCards);
    ui->pStatNK->setVisible(hasCards && !m_table.isComposed());
    ui->sgNK->horizontalHeader()->setVisible(hasCards);
    ui->sgNK->setShowGrid(hasCards);
    fitColumns();
    emit changed();
}

// Placing comes last because placeColumns() limits the widths that are fitted here. A column that
// is still hidden after CorrektColumn(), though isColumnShown() wants it, is given the width that
// its header asks for.
void CardTablePane::fitColumns()
{
    ui->sgNK->CorrektColumn();
    for (int column = 0; column < m_table.columns(); ++column) {
        if (ui->sgNK->isColumnHidden(column) && m_table.isColumnShown(column))
            ui->sgNK->setColumnWidth(column, ui->sgNK->horizontalHeader()->sectionSizeHint(column));
    }
    placeColumns();
}

/// What the user works by stands where he needn't scroll for it.
void CardTablePane::placeColumns()
{
    if (m_table.count() == 0)
        return;
    QHeaderView &header = *ui->sgNK->horizontalHeader();
    // First every column goes back to its own place, which undoes the last arrangement; the moves
    // below count on that. With main columns 4 and 2, the order 0 1 2 3 4 5 becomes 0 4 1 2 3 5
    // and then 0 4 2 1 3 5.
    for (int column = 0; column < header.count(); ++column)
        header.moveSection(header.visualIndex(column), column);
    int place = 1; // after the number
    for (const int column : m_table.mainColumns()) {
        // The limit of about 40 characters keeps one long value from pushing the other main
        // columns out of sight.
        ui->sgNK->setColumnWidth(
            column, qMin(ui->sgNK->columnWidth(column), 40 * fontMetrics().averageCharWidth()));
        header.moveSection(header.visualIndex(column), place++);
    }
}

std::optional<StringGrid::RowColours> CardTablePane::coloursOf(int card) const
{
    if (!m_table.isComposed())
        return statusColours(m_table.listed().at(card).detailedStatus);
    // setRefusals() writes the moderator's reason behind the status. Only the part before the
    // first ": " is judged, so that words in a reason can't choose the colour: "На модерации:
    // текст" counts as "На модерации".
    const QString status = m_table.cards().at(card)[Status].section(ReasonSeparator, 0, 0);
    // A fault goes before the status, so a card that can't be sent is red whatever the catalogue
    // says of it.
    if (!m_table.fault(card).isEmpty() || status.contains(WantsChanges))
        return StringGrid::RowColours{FaultColour, Qt::black};
    return statusColours(status);
}

void CardTablePane::showListed(const QVector<ListedCard> &cards)
{
    m_table.showListed(cards);
    ui->cbStatOtbor->clear();
    ui->cbStatOtbor->addItem(AnyStatus);
    // Only statuses that occur are offered. The test is the same search within detailedStatus that
    // the filter makes in cbStatOtborSelect(), so an entry has at least one card when the list is
    // filled.
    for (const QString &status :
         {Published, QString("На модерации"), WaitsForSignature, Draft, WantsChanges, Archived}) {
        const bool occurs = std::any_of(cards.begin(), cards.end(), [&](const ListedCard &card) {
            return card.detailedStatus.contains(status);
        });
        if (occurs)
            ui->cbStatOtbor->addItem(status);
    }
    refresh();
}

void CardTablePane::showComposed(const QVector<CatalogueCard> &cards)
{
    // The box for choosing a status is hidden for composed cards, so the user couldn't lift a
    // filter that was left over. The filter also reads a column number that is defined for listed
    // cards.
    m_view.setFilter({});
    m_table.showComposed(cards);
    refresh();
}

// Unlike showComposed() this emits no changed() and leaves the buttons alone, as the same cards
// stay. New values can need other widths, so the columns are fitted again.
void CardTablePane::changeCards(const QVector<CatalogueCard> &cards)
{
    if (!cards.isEmpty())
        m_table.changeCards(cards);
    fitColumns();
}

void CardTablePane::filterBy(const QString &status)
{
    // A status that no listed card has is missing from the box; the filter then stays as it is.
    if (ui->cbStatOtbor->findText(status) < 0)
        return;
    // Setting the text from code doesn't emit activated(), so the handler has to be called here.
    ui->cbStatOtbor->setCurrentText(status);
    cbStatOtborSelect();
}

void CardTablePane::showProtocol(const QString &text)
{
    ui->mmErr->setPlainText(text);
    ui->pErr->setVisible(!text.isEmpty());
}

void CardTablePane::setSearchText(const QString &text)
{
    ui->edSearch->setText(text);
}

// Cards are matched by goodId. One that isn't among the given cards keeps its values; one with a
// reason keeps its status and shows the reason; an empty reason makes it published.
void CardTablePane::showSigned(const QVector<ListedCard> &cards)
{
    QHash<QString, QString> reasons;
    for (const ListedCard &card : cards)
        reasons.insert(card.goodId, card.reason);
    QVector<ListedCard> listed = m_table.listed();
    for (ListedCard &card : listed) {
        const auto reason = reasons.constFind(card.goodId);
        if (reason == reasons.constEnd())
            continue;
        card.reason = *reason;
        if (reason->isEmpty())
            card.status = card.detailedStatus = Published;
    }
    m_table.changeListed(listed);
    refresh();
}

void CardTablePane::setRefusals(const QHash<QString, QString> &reasons)
{
    // Works on a copy, in which each reason becomes a status: WantsChanges, the separator and then
    // the reason. coloursOf() cuts the text at that separator again, so both have to use the same
    // one.
    QHash<QString, QString> statuses = reasons;
    for (QString &status : statuses)
        status.prepend(WantsChanges + ReasonSeparator);
    setStatuses(statuses);
}

// Both sides go through gtinOf() before they are compared, or a card whose GTIN lost its first
// zero would miss its status. Cards without a GTIN are passed over, and those that byGtin doesn't
// name keep what they have. If nothing differs, the table isn't touched at all.
void CardTablePane::setStatuses(const QHash<QString, QString> &byGtin)
{
    QHash<QString, QString> statuses; // by whole GTINs: workbooks leave the first zero out
    for (auto status = byGtin.begin(); status != byGtin.end(); ++status)
        statuses.insert(gtinOf(status.key()), *status);
    QVector<CatalogueCard> cards = m_table.cards();
    bool isChanged = false;
    for (CatalogueCard &card : cards) {
        const QString gtin = gtinOf(card[Gtin]);
        const QString status = statuses.value(gtin, card[Status]);
        if (gtin.isEmpty() || status == card[Status])
            continue;
        card.set(Status, status);
        isChanged = true;
    }
    if (!isChanged)
        return;
    // Has to be read before changeCards(), so that the flag can be put back to what it was: a new
    // status alone must not make the user save.
    const bool wasUnsaved = m_table.hasUnsaved();
    changeCards(cards);
    m_table.setUnsaved(wasUnsaved); // what the catalogue says can be asked for again
}

QString CardTablePane::faults() const
{
    QStringList lines;
    int more = 0;
    for (const int row : m_view.listRows()) {
        const int card = m_table.cardOf(row);
        const QString fault = m_table.fault(card);
        // Only a card's first row counts, so a set with five pieces is reported once. The number
        // in the line is the row's place in the view, counted from 1, so that the user finds it on
        // the screen.
        if (fault.isEmpty() || m_table.rowOf(card) != row)
            continue;
        if (lines.size() < ShownFaults)
            lines << QString("Строка %1: %2").arg(m_view.viewRow(row) + 1).arg(fault);
        else
            ++more;
    }
    if (more > 0)
        lines << QString("и ещё строк с ошибками: %1").arg(more);
    return lines.join("\r\n");
}

// The entries depend on the current row; the position only says where the menu opens. The actions
// belong to the pane, so they outlive the menu that borrows them for one call.
void CardTablePane::showMenu(const QPoint &position)
{
    const int card = currentCard();
    if (card < 0)
        return;
    const bool listed = !m_table.isComposed();
    N1->setVisible(listed);
    // A composed card can go to moderation only when it has a GoodId, while mayBeModerated()
    // decides for a listed one.
    N2->setVisible(listed ? mayBeModerated(m_table.listed().at(card))
                          : !m_table.cards().at(card)[GoodId].isEmpty());
    N4->setVisible(listed && mayBeSigned(m_table.listed().at(card)));
    nAddNabor->setVisible(listed && m_takesPieces);
    QMenu menu;
    menu.addActions({N1, N4, N2, nAddNabor, N3});
    menu.exec(ui->sgNK->viewport()->mapToGlobal(position));
}

void CardTablePane::sbOpenXLSXClick()
{
    const Dialogs::ChosenFiles chosen =
        askForFile(this, m_state.settings, "PathNC",
                   {.title = "Файл выгрузки из Национального каталога",
                    .filters = {"Файлы выгрузки из Национального каталога(*.xlsx)"}});
    // The file is chosen before the question about unsaved cards, so giving up in either dialog
    // leaves the table as it was.
    if (chosen.names.isEmpty() || !mayLoseCards())
        return;
    CardWorkbook workbook;
    {
        // The block ends before any message is shown, so that the busy state is over when the user
        // has to answer. A file that couldn't be read leaves the present cards in the table.
        const Busy busy(this);
        workbook = readCardWorkbook(chosen.names.first(), m_group);
        if (workbook.failure.isEmpty())
            m_table.showComposed(workbook.cards);
    }
    if (workbook.isUploadTemplate && m_group.refusesUploadTemplates) {
        showMessage(this, "Вы открыли шаблон, предназначенный для загрузки на сайте честного знака"
                          "\r\nРабота с этим файлом не поддерживается. Сделайте шаблон из "
                          "программы");
        m_table.clearCards();
        refresh();
        return;
    }
    if (!workbook.failure.isEmpty()) {
        showError(this, workbook.failure);
        return;
    }
    if (!workbook.unknownTitles.isEmpty())
        showMessage(this, "Программа не знает этих колонок и не прочитала их:\r\n" +
                              workbook.unknownTitles.join("\r\n"));
    if (workbook.isUploadTemplate)
        showMessage(this,
                    "Вы открыли файл, предназначенный для загрузки в \"Национальный Каталог\" "
                    "технических карточек\r\nВ таком файле нет информации о стране "
                    "производства и ГТИН. Он используется для перемаркировки");
    refresh();
    emit workbookUsed();
    if (const QString list = faults(); !list.isEmpty())
        showMessage(this, "В файле есть карточки с ошибками, в таблице они выделены красным:\r\n" +
                              list +
                              "\r\n\r\nВыберите такую строку, исправьте карточку и нажмите "
                              "\"Обновить строку\"");
}

void CardTablePane::sbSaveXlsxClick()
{
    saveCards();
}

// Writes a workbook with this one set and leaves the table and its unsaved flag alone. Without a
// name or a brand nothing is written.
void CardTablePane::saveSetTemplate(const CatalogueCard &set)
{
    if (const auto missing = missingValue(set, {{Name, "Вы не указали название набора"},
                                                {Brand, "Вы не указали товарный знак набора"}})) {
        showMessage(this, missing->message);
        return;
    }
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(this, {.title = "Сохранить шаблон наборов",
                                            .fileName = "Описание наборов для НК Gondavel ИНН " +
                                                        m_state.participant.inn() + ".xlsx",
                                            .filters = {"Таблица в формате Excel (*.xlsx)"},
                                            .suffix = "xlsx"});
    if (!chosen.names.isEmpty() && !writeCardWorkbook(chosen.names.first(), {set}, m_group))
        showError(this, "Не удалось сохранить файл " + chosen.names.first());
}

// True only when the file has been written. Giving up in the dialog and a failed write both return
// false, which mayLoseCards() passes on, so the cards then stay. Composed cards are written with
// all their columns, listed ones only as GTINs and names for an order.
bool CardTablePane::saveCards()
{
    const QString owner = (m_group.keyInFileNames ? m_group.key + " ИНН " : QString("ИНН ")) +
                          m_table.company(); // another one may work already
    const QString name = m_table.isComposed() ? "Описание товаров для НК Gondavel " + owner
                                              : "Описание Gtin для заказов Gondavel " + owner;
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(this, {.title = "Сохранить таблицу",
                                            .fileName = name + ".xlsx",
                                            .filters = {"Таблица в формате Excel (*.xlsx)"},
                                            .suffix = "xlsx"});
    if (chosen.names.isEmpty())
        return false;
    bool written = false;
    {
        const Busy busy(this);
        written = m_table.isComposed()
                      ? writeCardWorkbook(chosen.names.first(), m_table.cards(), m_group)
                      : writeGtinWorkbook(chosen.names.first(), m_table.listed());
    }
    if (written) {
        m_table.setUnsaved(false);
        emit workbookUsed();
    } else {
        showError(this, "Не удалось сохранить файл " + chosen.names.first());
    }
    return written;
}

bool CardTablePane::mayLoseCards()
{
    if (!m_table.hasUnsaved())
        return true;
    const QMessageBox::StandardButton answer = Dialogs::instance().message(
        this,
        {.icon = QMessageBox::Warning,
         .text = QString("В таблице каталога есть несохранённые карточки, всего карточек: %1. "
                         "Сохранить таблицу?")
                     .arg(m_table.count()),
         .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
         .captions = {{QMessageBox::Yes, "Сохранить"}, {QMessageBox::No, "Не сохранять"}}});
    if (answer == QMessageBox::Yes)
        return saveCards();
    // Only an explicit "No" gives the cards up. Cancel keeps them, and so does a saving that
    // failed or was given up.
    return answer == QMessageBox::No;
}

void CardTablePane::sbDelOneClick()
{
    // Holds a card and not a row, as deleteCard() expects: deleting from any row of a set removes
    // the whole set.
    const int row = currentCard();
    if (row < 0)
        return;
    m_table.deleteCard(row);
    refresh();
}

void CardTablePane::cbClearNKClick()
{
    if (!mayLoseCards())
        return;
    m_table.clearCards();
    ui->pErr->hide();
    refresh();
}

void CardTablePane::sbSearchClick()
{
    const QString wanted = ui->edSearch->text();
    if (wanted.trimmed().isEmpty())
        return;
    const int rows = m_view.rowCount();
    // Goes from m_nextFound to the end without starting over. With ten rows and hits in rows 3 and
    // 9, the first search stops at 3, the second at 9, and (9 + 1) % 10 sends the third back to
    // the top. A start beyond the last row, after rows have gone, becomes 0. Without rows the loop
    // doesn't run, so the remainder is never taken of 0.
    for (int row = m_nextFound < rows ? m_nextFound : 0; row < rows; ++row) {
        // Column 0 is left out because it holds the row's number, which would match nearly any
        // search for digits.
        for (int column = 1; column < m_view.columnCount(); ++column) {
            if (ui->sgNK->text(row, column).contains(wanted, Qt::CaseInsensitive)) {
                ui->sgNK->setCurrentRow(row);
                m_nextFound = (row + 1) % rows;
                emit cardChosen();
                return;
            }
        }
    }
    m_nextFound = 0; // the next search begins at the top
}

void CardTablePane::cbStatOtborSelect()
{
    const QString status = ui->cbStatOtbor->currentText();
    if (status == AnyStatus)
        m_view.setFilter({});
    else
        m_view.setFilter([status](const GridModel::Row &row) {
            return row.value(CardTable::DetailedStatus).contains(status);
        });
    refresh();
}
