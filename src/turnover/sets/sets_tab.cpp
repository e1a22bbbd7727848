/*
 * Takes sets from codes in files to documents for the operator. Opening files fills the tab's own
 * table and asks the catalogue what the sets hold; forming puts codes from the code table under
 * them and turns that table into labels; then the sets are sent or saved. m_areFormed and m_unsent
 * carry the state between these steps: new sets reset both, forming sets them, and sending, saving
 * or deleting takes codes out of m_unsent. Changes in the two tables come back as contentChanged,
 * which updates the view or calls followCodes().
 */
#include "sets_tab.h"
#include "ui_sets_tab.h"

#include "busy.h"
#include "code_status_check.h"
#include "dates.h"
#include "dialogs.h"
#include "document_checks.h"
#include "operator_exchange.h"
#include "package_documents.h"
#include "package_sending.h"
#include "program_state.h"
#include "set_checks.h"
#include "set_document.h"
#include "set_files.h"
#include "set_filling.h"
#include "set_labels.h"
#include "set_lookup.h"
#include "set_table.h"
#include "turnover_group.h"
#include "unsaved_codes.h"
#include "upload_file.h"

#include <QHeaderView>
#include <QSet>

#include <algorithm>

namespace
{
// No colours for any other state, so a set that nobody has asked about yet looks plain.
std::optional<StringGrid::RowColours> setColours(const QString &state)
{
    if (state == GoodsSet::Fault)
        return StringGrid::RowColours{QColor(255, 170, 170)};
    if (state == GoodsSet::Set)
        return StringGrid::RowColours{QColor(204, 255, 204)};
    return {};
}

bool agreed(QWidget *asking, const QString &question)
{
    return MessageDlgPosition(question, QMessageBox::Question,
                              QMessageBox::Ok | QMessageBox::Cancel, asking) == QMessageBox::Ok;
}

} // namespace

SetsTab::SetsTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::SetsTab>())
    , m_sets(new SetTable(this))
    , m_sending(new PackageSending(m_parts.exchange, this))
{
    ui->setupUi(this);
    StringGrid *grid = ui->sgNabor;
    grid->setGrid(m_sets);
    grid->horizontalHeader()->hide();
    grid->addActions({ui->N18, ui->nClearNabor});
    grid->setColourRule([this](int row) { return setColours(m_sets->text(row, SetTable::State)); });

    connect(ui->sbOpenKIN, &QPushButton::clicked, this, &SetsTab::sbOpenKINClick);
    connect(ui->sbNaborCode, &QPushButton::clicked, this, &SetsTab::goodsCodesWanted);
    connect(ui->sbCreateNabor, &QPushButton::clicked, this, &SetsTab::sbCreateNaborClick);
    connect(ui->sbSaveGIS, &QPushButton::clicked, this, &SetsTab::sbSaveGISClick);
    connect(ui->sbSaveNaborXml, &QPushButton::clicked, this, &SetsTab::sbSaveNaborXmlClick);
    connect(ui->sbSaveNaborXlsx, &QPushButton::clicked, this, &SetsTab::sbSaveNaborXlsxClick);
    connect(ui->N18, &QAction::triggered, this, &SetsTab::N18Click);
    connect(ui->nClearNabor, &QAction::triggered, this, &SetsTab::nClearNaborClick);
    connect(m_sending, &PackageSending::kept, this, &SetsTab::setsKept);
    connect(m_sending, &PackageSending::refused, this, &SetsTab::setsRefused);
    connect(&m_state.codeTable, &CodeTable::contentChanged, this, &SetsTab::followCodes);
    connect(grid->selectionModel(), &QItemSelectionModel::currentChanged, this,
            &SetsTab::showCurrentRow);
    connect(m_sets, &GridModel::contentChanged, this, &SetsTab::showCurrentRow);
    connect(m_sets, &GridModel::contentChanged, this, &SetsTab::showMenu);
    connect(m_sets, &GridModel::contentChanged, this, &SetsTab::showButtons);
    // The table is still empty and has signalled nothing, so the first state of view, menu and
    // buttons is set by hand.
    showCurrentRow();
    showMenu();
    showButtons();

    // The flags go before the rows: emptying the table calls showButtons(), which reads
    // m_areFormed.
    m_fields.take({{.widget = grid, .owner = FieldOwner::Document, .empty = [this] {
                        m_areFormed = false;
                        m_unsent.clear();
                        m_sets->clearSets();
                    }}});
}

SetsTab::~SetsTab() = default;

void SetsTab::showAvailability(const Availability &available)
{
    m_available = available;
    showButtons();
}

void SetsTab::showButtons()
{
    // Columns beyond the fixed ones exist only when at least one set has goods, so a table of sets
    // without goods counts as having none here.
    const bool hasSets = m_sets->columns() > SetTable::FirstGoods;
    // m_areFormed alone isn't enough: the code table may have been filled with something else
    // since, and then its source is no longer NABOR.
    const bool isReady =
        m_areFormed && hasSets && m_available.hasCodes && m_available.source == TableSource::NABOR;
    ui->sbNaborCode->setVisible(hasSets);
    ui->sbCreateNabor->setVisible(hasSets && m_state.codeTable.rows() > 1);
    ui->sbSaveNaborXlsx->setVisible(isReady);
    ui->sbSaveNaborXml->setVisible(isReady);
    ui->sbSaveGIS->setVisible(isReady && m_available.tokenValid);
    ui->nClearNabor->setEnabled(m_available.tokenValid);
}

void SetsTab::fitColumns()
{
    ui->sgNabor->CorrektColumn();
    // Nobody reads it, and it would push the goods out of view.
    ui->sgNabor->setColumnWidth(SetTable::CheckPart, -1);
}

void SetsTab::showMenu()
{
    ui->sgNabor->setContextMenuPolicy(m_sets->isEmpty() ? Qt::NoContextMenu
                                                        : Qt::ActionsContextMenu);
}

void SetsTab::showCurrentRow()
{
    // The current row keeps the colour of its state, so that a faulty set still shows as one when
    // selected. Rows without a colour of their own get the green one.
    const QString state = m_sets->text(ui->sgNabor->currentRow(), SetTable::State);
    StringGrid::RowColours colours =
        setColours(state).value_or(StringGrid::RowColours{QColor(204, 255, 204)});
    colours.text = Qt::red;
    ui->sgNabor->setCurrentRowColours(colours);
}

void SetsTab::sbOpenKINClick()
{
    const Dialogs::ChosenFiles chosen =
        askForFiles(this, m_state.settings, "PathSet",
                    {.title = "Файл с кодами маркировки наборов",
                     .filters = {"Файл полученные из кабинета ЧЗ (*.csv *.txt)"}});
    if (!chosen.names.isEmpty())
        openSetCodes(chosen.names);
}

// The questions come in the order of what is lost: unsent sets before the new ones replace them,
// the code table only once there is a set to be formed. A "no" to the second leaves the new sets
// in place beside the old codes.
void SetsTab::openSetCodes(const QStringList &fileNames)
{
    const Activity::Mark mark;
    if (!mayLoseSets() || !readSetCodes(fileNames))
        return;
    if (!m_state.session.TokenValid()) {
        showMessage(this, "Невозможно получить информацию по КИН. Настройте обмен с ГИС МТ");
        return;
    }
    if (sbCheckNaborClick() && mayLoseCodes(this, m_state))
        m_state.codeTable.clearCodes(); // for those of the goods
}

bool SetsTab::readSetCodes(const QStringList &fileNames)
{
    // When nothing was read, the sets in the table and their unsent state stay as they were.
    const QList<GoodsSet> sets = readSets(this, m_state, fileNames);
    if (sets.isEmpty())
        return false;
    m_areFormed = false;
    m_unsent.clear();
    m_sets->replaceSets(sets);
    fitColumns();
    return true;
}

/// Whether there are sets that can be formed.
bool SetsTab::sbCheckNaborClick()
{
    // Works on a copy, which goes back into the table after the questions, also when the user
    // stopped them: what was learnt until then is kept.
    QList<GoodsSet> sets = m_sets->sets();
    QString failure;
    {
        Busy busy(this);
        busy.allowStop("ПРЕРВАТЬ");
        failure = lookUpSets(m_parts.exchange, sets, [&](int done) {
            busy.progress("Запрос состава наборов", done, int(sets.size()));
            return !busy.stopRequested();
        });
        m_sets->replaceSets(sets);
        fitColumns();
    }
    if (!failure.isEmpty())
        showError(this, failure);
    // One set that can be formed is enough to go on, even if others failed.
    if (std::any_of(sets.begin(), sets.end(), [](const GoodsSet &set) { return set.isSet(); }))
        return true;
    // The failure has been shown already, and after it nothing can be said about the file: the
    // sets stay in the table.
    if (!failure.isEmpty())
        return false;
    // These are sets by their state but not by isSet(): the catalogue named no goods for them.
    // They stay visible, while a file without any sets is cleared away below.
    if (std::any_of(sets.begin(), sets.end(),
                    [](const GoodsSet &set) { return set.state == GoodsSet::Set; })) {
        showMessage(this, "Вы загрузили коды наборов в карточках которых не указаны вложенные ГТИН"
                          "\r\nСоздание наборов для таких карточек в программе не возможно!");
        return false;
    }
    m_sets->clearSets();
    showMessage(this, "В выбранном файле отсутствуют КИН (коды идентификации наборов)");
    return false;
}

void SetsTab::sbCreateNaborClick()
{
    const Activity::Mark mark; // both tables must stay as they are until the sets are formed
    if (!mayLosePackages(this, m_state))
        return;
    QList<GoodsSet> sets = m_sets->sets();
    QList<MarkingCode> goods;
    const CodeTable &table = m_state.codeTable;
    const int checkParts = table.column(&CodeFacts::checkPart);
    for (int row = 0; row < table.rows(); ++row)
        goods << MarkingCode{table.text(row, CodeTable::Identifier), table.text(row, checkParts)};

    // From here to the end m_areFormed is false. Each early return thus leaves the filled sets on
    // view, but nothing that could be sent or saved as formed.
    const FilledSets filled = fillSets(sets, goods);
    m_areFormed = false;
    m_unsent.clear();
    m_sets->replaceSets(sets);
    fitColumns();
    if (filled.count == 0) {
        showMessage(this, "Не удалось создать ни одного набора. Проверьте открываемые файлы.");
        return;
    }
    const QString count = QString::number(filled.count);
    // With 10 sets and goods for 7 the user is asked whether 7 will do.
    if (filled.count < sets.size() &&
        !agreed(this, "ВНИМАНИЕ!!!\r\nПолучится сформировать " + count + " наборов из " +
                          QString::number(sets.size()) + " возможных\r\nСоздаем " + count +
                          " наборов?"))
        return;
    // The labels will replace the code table, so codes left over must be saved before that. If
    // they can't be, the table stays.
    if (!keepUnused(this, m_state, filled.unused))
        return;
    // Declining the check goes straight on. Agreeing to it makes both checks binding, and the sets
    // are asked about only when the goods have passed.
    if (agreed(this, "ВНИМАНИЕ!\r\nВсе коды единиц, входящие в набор должны быть в обороте\r\n"
                     "Будет проведена проверка которая может занять продолжительное время\r\n"
                     "Если Вы уверены, что все коды в обороте, то можете от нее отказаться\r\n\r\n"
                     "Проверить коды в таблице?") &&
        !(checkGoods() && checkSets()))
        return;
    // Set before the labels go into the code table: nothing here calls showButtons(), so the
    // buttons follow with the next change and must find the flag in place by then.
    m_areFormed = true;
    for (const GoodsSet &set : std::as_const(sets)) {
        if (set.isSet())
            m_unsent << set.code.identifier;
    }
    showSetLabels(this, m_parts.exchange, filled.toPrint);
}

bool SetsTab::checkGoods()
{
    if (!m_state.session.TokenValid()) {
        showError(this, "ОШИБКА! Настройте обмен с ГИС МТ и попробуйте снова");
        return false;
    }
    if (!checkCodeStatus(this, m_parts.exchange))
        return false;
    // Goods that still need introduction get a warning, and the signal leads the user there. Like
    // any other fault this ends the forming, which has to be started again afterwards.
    const GoodsFault fault = goodsFault(m_state.codeTable);
    if (fault.needsIntroduction) {
        showWarning(this, fault.text);
        emit introductionWanted(turnoverGroup(m_state.group.group()).introductionOfSets);
    } else if (!fault.text.isEmpty()) {
        showError(this, fault.text);
    }
    return fault.text.isEmpty();
}

bool SetsTab::checkSets()
{
    QString failure;
    {
        Busy busy(this);
        QStringList codes;
        for (const GoodsSet &set : m_sets->sets())
            codes << set.code.identifier;
        failure = askSetCodes(m_parts.exchange, codes, [&](int done) {
            busy.progress("Проверка кодов наборов", done, int(codes.size()));
        });
    }
    if (!failure.isEmpty())
        showError(this, failure);
    return failure.isEmpty();
}

// Built from the table at each call, so that rows deleted since the forming are left out.
SetsAggregation SetsTab::aggregation() const
{
    return {.inn = m_state.participant.inn(), .sets = m_sets->sets()};
}

/// A set's code is used once, whatever goods are put under it later.
bool SetsTab::sendSets()
{
    const SetsAggregation all = aggregation();
    QList<Package> packages;
    for (const GoodsSet &set : all.sets) {
        if (set.isSet())
            packages << Package{set.code.identifier, set.goods};
    }
    // Makes the document for just those packages it is given: of sets A, B and C with only B left,
    // it holds B. Packages carry only code and goods, so the full sets are found again by code in
    // `all`. That is captured by reference, so the function must not be called after sendSets()
    // has returned.
    const auto makeDocument = [&all](const QList<Package> &left) {
        QSet<QString> codes;
        for (const Package &package : left)
            codes << package.code;
        SetsAggregation document{.inn = all.inn, .sets = {}};
        for (const GoodsSet &set : all.sets) {
            if (codes.contains(set.code.identifier))
                document.sets << set;
        }
        return PackageSending::Document{summary(document), turnoverDocument(document)};
    };
    return m_sending->send(packages, makeDocument, PackageSending::Way::One, SendQuestion);
}

void SetsTab::sbSaveGISClick()
{
    const Activity::Mark mark;
    // Each step needs the one before: the labels are offered only after sending succeeded, and
    // wanted only when the operator has told what is a set.
    if (hasParticipantInn(this, m_state.participant) && sendSets() &&
        m_state.session.TokenValid() && confirmed(this, "Вы хотите распечатать этикетки?") &&
        numberSets(this, m_parts.exchange))
        emit labelsWanted();
}

void SetsTab::sbSaveNaborXmlClick()
{
    const Activity::Mark mark;
    saveSets();
}

bool SetsTab::saveSets()
{
    if (!hasParticipantInn(this, m_state.participant))
        return false;
    const bool isSaved = saveFile(
        {.title = "Сохранение файла формирования наборов",
         .filter = "Файл для формирования наборов (*.xml)",
         .fileName = "Наборы ИНН" + m_state.participant.inn() + "_" + dateText(now().date()),
         .success = "Документ формирования наборов успешно записан в файл  "},
        uploadFile(aggregation()));
    // A file is a way to send the sets, so nothing is unsent any more and closing asks no
    // question.
    if (isSaved)
        m_unsent.clear();
    return isSaved;
}

bool SetsTab::mayClose()
{
    return m_sending->mayClose() && mayLoseSets();
}

bool SetsTab::mayLoseSets()
{
    if (m_unsent.isEmpty())
        return true;
    const QMessageBox::StandardButton answer = askToSave(
        this, "Наборы сформированы, но не отправлены: " + QString::number(m_unsent.size()) +
                  " шт. Сохранить их в файл для отправки?");
    // Save counts only if the file was written: a failed or cancelled saving keeps the user here,
    // as does cancelling the question.
    return answer == QMessageBox::Save ? saveSets() : answer == QMessageBox::Discard;
}

void SetsTab::setsKept(const QStringList &codes)
{
    // Of three unsent sets with two kept, one remains, and the document isn't done.
    m_unsent.subtract(QSet<QString>(codes.begin(), codes.end()));
    // After a refusal or a lost answer the sets are still to be sent: they stay.
    if (m_unsent.isEmpty())
        documentTried(true);
}

void SetsTab::setsRefused(const QStringList &codes)
{
    // Codes no longer in the table are left out: there is nothing to send for them.
    for (const GoodsSet &set : m_sets->sets()) {
        if (set.isSet() && codes.contains(set.code.identifier))
            m_unsent << set.code.identifier;
    }
    if (!m_unsent.isEmpty())
        m_sets->replaceSets(m_sets->sets()); // they are there to be sent, as if just opened
    // While m_unsent was empty, followCodes() ignored the code table. Deletions made in that time
    // are caught up with now.
    followCodes();
}

/// A code that the user has deleted won't go into a set.
void SetsTab::followCodes()
{
    const CodeTable &labels = m_state.codeTable;
    // Other codes in the table say nothing of the sets.
    if (m_unsent.isEmpty() || labels.isEmpty() || labels.SourceKind() != TableSource::NABOR)
        return;
    QList<GoodsSet> sets = m_sets->sets();
    // Changes the copy and returns the codes of the sets that lost something.
    const QStringList broken = takeOutMissing(sets, identifiers(labels));
    if (broken.isEmpty())
        return;
    m_unsent.subtract(QSet<QString>(broken.begin(), broken.end()));
    // When the last whole set breaks, this turns false, and replacing the rows then hides the
    // buttons for sending and saving.
    m_areFormed =
        std::any_of(sets.begin(), sets.end(), [](const GoodsSet &set) { return set.isSet(); });
    m_sets->replaceSets(sets);
    fitColumns();
}

void SetsTab::sbSaveNaborXlsxClick()
{
    saveSetWorkbook(this, m_state, *m_sets);
}

void SetsTab::deleteSet()
{
    const int row = ui->sgNabor->currentRow();
    // The code is read from the row, so this comes before the row is deleted. Otherwise closing
    // would still ask about a set that is gone.
    m_unsent.remove(m_sets->text(row, SetTable::Identifier));
    m_sets->deleteRow(row);
    m_sets->numberRows();
}

void SetsTab::nClearNaborClick()
{
    const Activity::Mark mark;
    const QString set = m_sets->text(ui->sgNabor->currentRow(), SetTable::Identifier);
    // Without a set in the current row there is nothing to disband.
    if (set.isEmpty())
        return;
    const Disaggregation document{.participantInn = m_state.participant.inn(), .packages = {set}};
    // The command stands in a menu beside "Удалить", which only takes the row out of the table. It
    // is no document of the codes in the table.
    if (agreesToSign(this, m_parts.exchange, summary(document),
                     "Вы уверены, что хотите расформировать набор " + set + "?"))
        CreateDocTrueApi(this, m_parts.exchange, summary(document), turnoverDocument(document));
}
