#include "markirovka.h"
#include "ui_markirovka.h"

#include "aggregation_tab.h"
#include "atk_tab.h"
#include "busy.h"
#include "code_colours.h"
#include "code_files.h"
#include "correction_tab.h"
#include "dialogs.h"
#include "fields.h"
#include "introduction_tab.h"
#include "marking_code.h"
#include "print_tab.h"
#include "program_state.h"
#include "remark_tab.h"
#include "return_tab.h"
#include "sets_tab.h"
#include "shipment_tab.h"
#include "text.h"
#include "utilisation_tab.h"
#include "withdrawal_tab.h"
#include "write_off_tab.h"

#include <QFileInfo>
#include <QLabel>

TMarkirovka::TMarkirovka(ProgramState &state, QWidget *parent)
    : QMainWindow(parent)
    , ui(std::make_unique<Ui::TMarkirovka>())
    , m_state(state)
    , m_loaded(new QLabel(this))
    , m_fileName(new QLabel(this))
{
    ui->setupUi(this);
    m_loaded->setMinimumWidth(156);
    ui->sBar->addWidget(m_loaded);
    ui->sBar->addWidget(m_fileName, 1);
    ui->splitter->setStretchFactor(0, 1);
    ui->splitter->setStretchFactor(1, 0);

    for (const ProductGroup &group : productGroups())
        ui->cbGrupp->addItem(group.name);
    ui->pTgGrupp->hide(); // the program works with tyres

    keepDigits(ui->INN_CZ, 12);
    connect(ui->INN_CZ, &QLineEdit::textChanged, this, &TMarkirovka::INN_CZChange);
    connect(ui->edPolz, &QLineEdit::textChanged, &m_state.participant, &Participant::setUserName);
    ui->edPolz->setText(m_state.participant.userName());
    ui->INN_CZ->setText(m_state.participant.inn());
    INN_CZChange();

    ui->sgKod->setGrid(&m_state.codeTable);
    ui->sgKod->setColourRule(
        [this](int row) { return codeRowColours(m_state.codeTable.row(row)); });
    connect(ui->sgKod, &StringGrid::titleClicked, this, [this](int column) {
        const Busy busy(this);
        m_state.codeTable.sortBy(column);
    });
    connect(ui->sgKod, &StringGrid::rowClicked, this, &TMarkirovka::sgKodClick);

    addTabs();
    connectActions();
    connect(&m_state.codeTable, &CodeTable::contentChanged, this, &TMarkirovka::updateActions);
    connect(&m_state.codeTable, &CodeTable::sourceChanged, this, &TMarkirovka::showTable);
    connect(&m_state.session, &Session::changed, this, &TMarkirovka::updateActions);
    showTable();
    updateActions();
}

TMarkirovka::~TMarkirovka() = default;

void TMarkirovka::addTabs()
{
    const auto add = [this](QWidget *page, DocumentTab *tab) {
        auto *layout = new QVBoxLayout(page);
        layout->setContentsMargins({});
        layout->addWidget(tab);
        m_tabs << tab;
    };
    add(ui->tsPrint, new PrintTab(m_state));
    add(ui->tsUtilisation, new UtilisationTab(m_state));
    add(ui->tsIntroduse, new IntroductionTab(m_state));
    add(ui->tsShipment, new ShipmentTab(m_state));
    add(ui->tsReceipt, new WithdrawalTab(m_state));
    add(ui->tsKill, new WriteOffTab(m_state));
    add(ui->tsNabor, new SetsTab(m_state));
    add(ui->tsAgregat, new AggregationTab(m_state));
    add(ui->tsATK, new AtkTab(m_state));
    add(ui->tsReturn, new ReturnTab(m_state));
    add(ui->tsRemark, new RemarkTab(m_state));
    add(ui->tsKorrekt, new CorrectionTab(m_state));
}

void TMarkirovka::connectActions()
{
    connect(ui->OpenFile, &QAction::triggered, this, &TMarkirovka::OpenFileExecute);
    connect(ui->btnClear, &QAction::triggered, &m_state.codeTable, &CodeTable::clearCodes);
    connect(ui->sbDel, &QAction::triggered, this, &TMarkirovka::sbDelClick);
    connect(ui->N1, &QAction::triggered, this, &TMarkirovka::sbDelClick);
    connect(ui->nExit, &QAction::triggered, this, &QWidget::close);
    connect(ui->sbSearch, &QToolButton::clicked, this, &TMarkirovka::sbSearchClick);
    connect(ui->edSearch, &QLineEdit::returnPressed, this, &TMarkirovka::sbSearchClick);
}

void TMarkirovka::OpenFileExecute()
{
    Dialogs::FileQuestion question;
    question.title = "Файл с кодами маркировки";
    question.folder = m_state.settings.ReadString("Application", "PathCIS");
    for (const CodeFileFilter &filter : codeFileFilters())
        question.filters << filter.nameFilter();

    const Dialogs::ChosenFiles chosen = Dialogs::instance().openFiles(this, question);
    if (chosen.names.isEmpty())
        return;
    m_state.settings.WriteString("Application", "PathCIS",
                                 QFileInfo(chosen.names.first()).absolutePath());
    openCodeFiles(chosen.names, chosen.filter);
}

void TMarkirovka::openCodeFiles(const QStringList &fileNames, int filter)
{
    CodeImport import;
    {
        Busy busy(this);
        import = readCodeFiles(fileNames, codeFileFilters().at(filter).kind,
                               m_state.group.GruppKod(), [&busy](int done, int total) {
                                   busy.progress("Загрузка кодов маркировки", done, total);
        return true;
    });
    if (import.ok()) {
        m_state.codeTable.load(std::move(import.rows), import.titles, TableSource::CZ,
                               import.description, import.fileName);
        ui->sgKod->CorrektColumn();
        for (const int column : import.hiddenColumns)
            ui->sgKod->setColumnWidth(column, -1);
        ui->sgKod->setCurrentRow(0);
    }
}
if (!import.error.isEmpty())
    showError(this, import.error);
else if (!import.warning.isEmpty())
    showWarning(this, import.warning);
}

void TMarkirovka::sbDelClick()
{
    const int row = ui->sgKod->currentRow();
    if (row < 0)
        return;
    m_state.codeTable.deleteRow(row);
    m_state.codeTable.numberFrom(1);
    ui->sgKod->setCurrentRow(std::min(row, m_state.codeTable.rows() - 1));
}

void TMarkirovka::sbSearchClick()
{
    const QString wanted = ui->edSearch->text();
    if (trimmedText(wanted).isEmpty())
        return;
    const CodeTable &table = m_state.codeTable;
    for (int row = m_searchPosition; row < table.rows(); ++row) {
        for (int column = CodeTable::Identifier; column < table.columns(); ++column) {
            if (!containsText(table.cell(column, row), wanted))
                continue;
            ui->sgKod->setCurrentRow(row);
            m_searchPosition = row + 1 < table.rows() ? row + 1 : 0;
            return;
        }
    }
    m_searchPosition = 0;
}

void TMarkirovka::sgKodClick(int row)
{
    const CodeTable &table = m_state.codeTable;
    const QString checkPart =
        ui->cbTail->isChecked() ? QString() : table.cell(CodeTable::CheckPart, row);
    ui->imgBarcode->ShowDataMatrix(FNC1 + table.cell(CodeTable::Identifier, row) + checkPart);
}

void TMarkirovka::INN_CZChange()
{
    m_state.participant.setInn(ui->INN_CZ->text());
    showValid(ui->INN_CZ, m_state.participant.isValid());
}

void TMarkirovka::updateActions()
{
    const bool hasCodes = m_state.codeTable.hasCodes();

    ui->lbItog->setText(QString::number(m_state.codeTable.codeCount()));
    for (QAction *action : {ui->sbSaveXlsx, ui->sbDel, ui->sbDelAll, ui->btnClear, ui->btnCheck,
                            ui->btnFillGTIN, ui->nSaveKM, ui->nSaveCSV, ui->nDopRek, ui->nDuble})
        action->setVisible(hasCodes);
    ui->btnCheckGS->setVisible(hasCodes && m_state.session.TokenValid());
    ui->pSearsh->setVisible(hasCodes);
    ui->sgKod->setShowGrid(hasCodes);

    ui->sgKod->setContextMenuPolicy(hasCodes ? Qt::ActionsContextMenu : Qt::NoContextMenu);

    const Availability available{hasCodes, m_state.session.TokenValid(),
                                 m_state.codeTable.SourceKind()};
    for (DocumentTab *tab : m_tabs)
        tab->showAvailability(available);
}

void TMarkirovka::showTable()
{
    m_loaded->setText(m_state.codeTable.description());
    m_fileName->setText(m_state.codeTable.fileName());
    m_fileName->setToolTip(m_state.codeTable.fileName());
}
