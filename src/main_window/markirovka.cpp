#include "markirovka.h"
#include "ui_markirovka.h"

#include "about_box.h"
#include "activation.h"
#include "admin_dialog.h"
#include "aggregation_tab.h"
#include "agregat_form.h"
#include "atk_tab.h"
#include "busy.h"
#include "catalogue_fill.h"
#include "code_checks.h"
#include "code_colours.h"
#include "code_enquiry.h"
#include "code_file_commands.h"
#include "code_file_split.h"
#include "code_questions.h"
#include "code_status_check.h"
#include "company_lookup.h"
#include "correction_tab.h"
#include "crpt_form.h"
#include "dialogs.h"
#include "fields.h"
#include "goods_request.h"
#include "gtin_form.h"
#include "hosts.h"
#include "introduction_tab.h"
#include "keyboard_layout.h"
#include "marking_code.h"
#include "new_version_dialog.h"
#include "operator_exchange.h"
#include "operator_form.h"
#include "package_contents.h"
#include "print_check.h"
#include "print_tab.h"
#include "product_columns.h"
#include "product_window.h"
#include "program_state.h"
#include "range_dialog.h"
#include "remark_tab.h"
#include "return_tab.h"
#include "scanners.h"
#include "sets_tab.h"
#include "shipment_tab.h"
#include "split_dialog.h"
#include "text.h"
#include "token_keeper.h"
#include "utilisation_tab.h"
#include "withdrawal_tab.h"
#include "write_off_tab.h"

#include <QFileInfo>
#include <QLabel>
#include <QPainter>
#include <QScrollArea>
#include <QTimer>

#include <numeric>

namespace
{
/// Shows a line between tools only where some stand on both sides of it.
void showSeparators(const QToolBar &bar)
{
    QAction *separator = nullptr;
    bool anyTool = false;
    for (QAction *action : bar.actions()) {
        if (action->isSeparator()) {
            action->setVisible(false);
            separator = anyTool ? action : nullptr;
        } else if (action->isVisible()) {
            if (separator)
                separator->setVisible(true);
            separator = nullptr;
            anyTool = true;
        }
    }
}
} // namespace

TMarkirovka::TMarkirovka(ProgramState &state, QWidget *parent)
    : QMainWindow(parent)
    , ui(std::make_unique<Ui::TMarkirovka>())
    , m_state(state)
    , m_exchange(std::make_unique<OperatorExchange>(state))
    , m_companies(std::make_unique<CompanyLookup>(m_exchange->http(), state.settings))
    , m_token(new TokenKeeper(state, this))
    , m_loaded(new QLabel(this))
    , m_fileName(new QLabel(this))
    , m_faults(new QLabel(this))
{
    ui->setupUi(this);
    m_files = new CodeFileCommands(state, *ui->sgKod);
    m_scanners = new Scanners(state, *ui->sgKod);
    connect(m_scanners, &Scanners::informationWanted, this,
            [this](QWidget *window, const MarkingCode &code) {
                showScannedCode(window, *m_exchange, code.identifier,
                                encodeDataMatrix(FNC1 + code.identifier + code.checkPart));
            });
    m_loaded->setMinimumWidth(156);
    ui->sBar->addWidget(m_loaded);
    ui->sBar->addWidget(m_fileName, 1);
    ui->sBar->addPermanentWidget(m_scanners->ProgressBar1());
    ui->sBar->addPermanentWidget(m_faults);
    m_faults->setStyleSheet("color: #b00000");
    ui->splitter->setStretchFactor(0, 1);
    ui->splitter->setStretchFactor(1, 0);
    ui->pOSU->hide();

    addTabs();
    connectParticipant();
    connectTable();
    connectActions();
    showEmptyColumns();
    showGroup();
    showSource();
    EnableButton();
    if (state.participant.inn().isEmpty())
        ui->INN_CZ->setFocus();
    else
        ui->sgKod->setFocus();
    m_scanners->start();
    new Activation(this, Activation::When::ShownOrReturnedTo, [this] { FormActivate(); });
}

TMarkirovka::~TMarkirovka() = default;

void TMarkirovka::addTabs()
{
    const auto add = [this](QWidget *page, auto *tab) {
        auto *layout = new QVBoxLayout(page);
        layout->setContentsMargins({});
        layout->addWidget(tab);
        // Scrolling fields lie on the page itself, not on a grey sheet of their own.
        for (QScrollArea *area : tab->template findChildren<QScrollArea *>()) {
            area->viewport()->setAutoFillBackground(false);
            area->widget()->setAutoFillBackground(false);
        }
        m_tabs << tab;
        return tab;
    };
    const DocumentParts parts{m_state, *m_exchange, *m_companies, *ui->sgKod, m_machine};
    m_print = add(ui->tsPrint, new PrintTab(parts, [this] { return CheckKodsForPrint(); }));
    connect(add(ui->tsUtilisation, new UtilisationTab(parts)), &UtilisationTab::introductionWanted,
            this, [this] { ui->PageControl1->setCurrentWidget(ui->tsIntroduse); });
    add(ui->tsIntroduse, new IntroductionTab(parts));
    connect(add(ui->tsShipment, new ShipmentTab(parts)), &ShipmentTab::bulkAccountingWanted,
            ui->pOSU, &QWidget::setVisible);
    add(ui->tsReceipt, new WithdrawalTab(parts));
    add(ui->tsKill, new WriteOffTab(parts));
    add(ui->tsNabor, new SetsTab(parts));
    add(ui->tsAgregat, new AggregationTab(parts, [this] {
            return prepareLabelTask(this, m_state.codeTable, *ui->sgKod);
        }));
    add(ui->tsATK, new AtkTab(parts));
    add(ui->tsReturn, new ReturnTab(parts));
    add(ui->tsRemark, new RemarkTab(parts));
    add(ui->tsKorrekt, new CorrectionTab(parts));
}

void TMarkirovka::connectParticipant()
{
    for (const ProductGroup &group : productGroups()) {
        if (group.isInSelector)
            ui->cbGrupp->addItem(group.name);
    }
    ui->cbGrupp->setCurrentText(m_state.group.group().name);
    ui->pTgGrupp->hide(); // the program works with tyres
    connect(ui->cbGrupp, &QComboBox::currentTextChanged, &m_state.group, &CurrentGroup::select);
    connect(&m_state.group, &CurrentGroup::changed, this, &TMarkirovka::showGroup);

    keepDigits(ui->INN_CZ, 12);
    ui->INN_CZ->setText(m_state.participant.inn());
    ui->edPolz->setText(m_state.participant.userName());
    INN_CZChange();
    connect(ui->INN_CZ, &QLineEdit::textChanged, this, &TMarkirovka::INN_CZChange);
    connect(ui->edPolz, &QLineEdit::textChanged, &m_state.participant, &Participant::setUserName);
    connect(ui->INN_CZ, &QLineEdit::editingFinished, this, [this] {
        if (!m_state.participant.isValid() || !ui->INN_CZ->isModified())
            return;
        ui->INN_CZ->setModified(false);
        if (const QString name = companyName(ui->INN_CZ->text()); !name.isEmpty())
            ui->edPolz->setText(name);
    });
    // Signing in with another certificate changes the participant elsewhere.
    connect(&m_state.participant, &Participant::changed, this, [this] {
        if (trimmedText(ui->INN_CZ->text()) != m_state.participant.inn())
            ui->INN_CZ->setText(m_state.participant.inn());
        if (ui->edPolz->text() != m_state.participant.userName())
            ui->edPolz->setText(m_state.participant.userName());
    });
    connect(ui->BitBtn6, &QPushButton::clicked, this, &TMarkirovka::BitBtn6Click);
    connect(&m_state.participant, &Participant::innWanted, this, [this] {
        showValid(ui->INN_CZ, false);
        ui->INN_CZ->setFocus();
    });
}

void TMarkirovka::connectTable()
{
    ui->sgKod->setGrid(&m_state.codeTable);
    dressCodeTable(*ui->sgKod);
    // A scanner types too, and must not overwrite the cell that was clicked last.
    ui->sgKod->setEditTriggers(QTableView::DoubleClicked | QTableView::EditKeyPressed);
    connect(ui->sgKod, &QTableView::doubleClicked, this, &TMarkirovka::sgKodDblClick);
    connect(ui->sgKod, &StringGrid::titleClicked, this, [this](int column) {
        const Busy busy(this);
        if (m_state.codeTable.sortBy(column))
            ui->sgKod->setSortArrow(column);
    });
    connect(ui->sgKod, &StringGrid::rowClicked, this, &TMarkirovka::sgKodClick);
    connect(m_files, &CodeFileCommands::loaded, this, [this] {
        showCheckParts();
        ui->sgKod->setFocus();
    });
    connect(&m_state.codeTable, &CodeTable::contentChanged, this, &TMarkirovka::EnableButton);
    connect(&m_state.codeTable, &CodeTable::sourceChanged, this, &TMarkirovka::showSource);
    // Once for many changes: all codes are looked through.
    auto *faults = new QTimer(this);
    faults->setSingleShot(true);
    faults->setInterval(100);
    connect(&m_state.codeTable, &CodeTable::contentChanged, faults, qOverload<>(&QTimer::start));
    connect(faults, &QTimer::timeout, this, [this] {
        const CodeTable &table = m_state.codeTable;
        m_faults->setText(table.hasCodes() ? faultSummary(table) : QString());
    });
    connect(&m_state.session, &Session::changed, this, &TMarkirovka::EnableButton);
    connect(m_token, &TokenKeeper::message, this,
            [this](const QString &text) { showWarning(this, text); });
}

void TMarkirovka::connectActions()
{
    connect(ui->OpenFile, &QAction::triggered, m_files, &CodeFileCommands::OpenFileExecute);
    connect(ui->Excel1, &QAction::triggered, m_files, &CodeFileCommands::Excel1Click);
    connect(ui->nTSD, &QAction::triggered, m_files, &CodeFileCommands::nTSDClick);
    connect(ui->pdf1, &QAction::triggered, this,
            [this] { m_files->pdf1Click(ui->cbTail->isChecked()); });
    connect(ui->pdfall, &QAction::triggered, m_files, &CodeFileCommands::pdfallClick);
    connect(ui->epspdf1, &QAction::triggered, m_files, &CodeFileCommands::epspdf1Click);
    connect(ui->nSaveKM, &QAction::triggered, this,
            [this] { m_files->nSaveKMClick(ui->cbTail->isChecked()); });
    for (const QAction *action : {ui->sbSaveXlsx, ui->nSaveCSV})
        connect(action, &QAction::triggered, m_files, &CodeFileCommands::sbSaveXlsxClick);

    connect(ui->btnClear, &QAction::triggered, this, &TMarkirovka::btnClearClick);
    for (const QAction *action : {ui->sbDel, ui->N1})
        connect(action, &QAction::triggered, this, &TMarkirovka::sbDelClick);
    connect(ui->sbDelAll, &QAction::triggered, this, &TMarkirovka::sbDelAllClick);
    connect(ui->N11, &QAction::triggered, this, &TMarkirovka::N11Click);
    connect(ui->N6, &QAction::triggered, this,
            [this] { TAboutBox(m_state.settings, this).exec(); });
    connect(ui->N8, &QAction::triggered, this, [this] { TAdminForm(m_machine, this).exec(); });
    ui->N8->setVisible(m_machine.mayWrite());
    connect(ui->N12, &QAction::triggered, this, &TMarkirovka::N12Click);
    for (const QAction *action : {ui->sbChZ, ui->N4})
        connect(action, &QAction::triggered, this, &TMarkirovka::showOperatorForm);
    // The operator form brings the user to the right place itself, once it is there.
    StationConnection *station = &m_exchange->station();
    for (const auto wanted :
         {&StationConnection::connectionIdWanted, &StationConnection::signInWanted}) {
        connect(station, wanted, this, [this, station, wanted] {
            if (m_operatorForm)
                return;
            showOperatorForm();
            emit(station->*wanted)();
        });
    }
    connect(ui->btnCheck, &QAction::triggered, this, &TMarkirovka::btnCheckClick);
    connect(ui->nCheckCZ, &QAction::triggered, this, [this] { showInformation(this); });
    connectGoods();
    connect(ui->nDuble, &QAction::triggered, this, &TMarkirovka::nDubleClickClick);
    connect(ui->nRusEng, &QAction::triggered, this, &TMarkirovka::nRusEngClick);
    connect(ui->nExit, &QAction::triggered, this, &QWidget::close);

    connect(ui->sbSearch, &QToolButton::clicked, this, &TMarkirovka::sbSearchClick);
    connect(ui->edSearch, &QLineEdit::returnPressed, this, &TMarkirovka::sbSearchClick);
    connect(ui->edSearch, &QLineEdit::textEdited, this, [this] { showValid(ui->edSearch, true); });
    connect(ui->cbTail, &QCheckBox::toggled, this, &TMarkirovka::cbTailClick);
    connect(ui->SpeedButton5, &QPushButton::clicked, this, &TMarkirovka::SpeedButton5Click);

    ui->N1->setShortcut(QKeySequence::Delete);
    ui->N1->setShortcutContext(Qt::WidgetShortcut);
    auto *find = new QAction(this);
    find->setShortcut(QKeySequence::Find);
    connect(find, &QAction::triggered, ui->edSearch, [this] { ui->edSearch->setFocus(); });
    addAction(find);
    ui->sgKod->addActions({ui->N1, ui->N2, ui->nCheckCZ, ui->nCheckGS1, ui->nAnalogAdd});
}

void TMarkirovka::disableUnbuilt()
{
    for (QAction *action :
         {ui->sbNkGS, ui->sbWB, ui->sbOzon, ui->nNK, ui->WildBerriz1, ui->OZON1, ui->nAnalogAdd})
        action->setEnabled(false);
}

void TMarkirovka::connectGoods()
{
    for (const QAction *action : {ui->nGtin, ui->sbFullTovar}) {
        connect(action, &QAction::triggered, this, [this] {
            TGtin_Frm(
                m_state, [this](const QString &inn) { return companyName(inn); }, this)
                .exec();
        });
    }
    connect(ui->N2, &QAction::triggered, this, [this] {
        ui->cbTail->setChecked(false);
        m_print->N2Click(ui->sgKod->currentRow());
    });
    connect(ui->pdf2, &QAction::triggered, m_print, &PrintTab::pdf2Click);
    connect(ui->btnFillGTIN, &QAction::triggered, this, [this] {
        btnFillGTINClick(this, m_state, *ui->sgKod,
                         [this] { requestSavedGoods(this, *m_exchange); });
        showCheckParts();
    });
    connect(ui->btnCheckGS, &QAction::triggered, this,
            [this] { btnCheckGSClick(this, *m_exchange, *ui->sgKod); });
    connect(ui->nCheckGS1, &QAction::triggered, this, [this] {
        const int row = ui->sgKod->currentRow();
        N1rus1Click(this, *m_exchange, m_state.codeTable.cell(CodeTable::Identifier, row),
                    ui->imgBarcode->symbol());
    });
    connect(ui->nViwAgregat, &QAction::triggered, this,
            [this] { nViwAgregatClick(this, *m_exchange, *ui->sgKod); });
    connect(ui->sbSkaner, &QAction::triggered, this, [this] {
        m_scanners->sbSkanerClick();
        showCheckParts();
    });
    connect(ui->nDopRek, &QAction::triggered, this,
            [this] { nDopRekClick(this, m_state, *ui->sgKod); });
    connect(ui->crpt1, &QAction::triggered, this,
            [this] { crpt1Click(this, m_state, *ui->sgKod); });
}

void TMarkirovka::showOperatorForm()
{
    if (!m_operatorForm) {
        m_operatorForm = new TSUZ_Form(m_state, *m_exchange, this);
        connect(m_operatorForm, &TSUZ_Form::codesWanted, this,
                [this](const QStringList &files) { openCodeFiles(files, CodeFileKind::Station); });
        m_operatorForm->offerCodeInformation([this] { showInformation(m_operatorForm); });
    }
    m_operatorForm->show();
    m_operatorForm->raise();
    m_operatorForm->activateWindow();
}

void TMarkirovka::btnCheckClick()
{
    checkCodeStatus(this, *ui->sgKod, *m_exchange);
    showCheckParts();
}

void TMarkirovka::showInformation(QWidget *asking)
{
    const int row = ui->sgKod->currentRow();
    const QString identifier = m_state.codeTable.cell(CodeTable::Identifier, row);
    showCodeInformation(asking, *m_exchange, identifier, ui->imgBarcode->symbol());
}

void TMarkirovka::openCodeFiles(const QStringList &fileNames, CodeFileKind kind)
{
    m_files->open(fileNames, kind);
}

void TMarkirovka::FormActivate()
{
    m_searchPosition = 0;
    for (DocumentTab *tab : std::as_const(m_tabs))
        tab->activated();
    m_token->refresh();
}

void TMarkirovka::closeEvent(QCloseEvent *event)
{
    Settings &settings = m_state.settings;
    settings.WriteString("Application", "LastGrupp", ui->cbGrupp->currentText());
    if (m_state.participant.isValid()) {
        settings.WriteString("Ovner", "INN", m_state.participant.inn());
        settings.WriteString("Ovner", "User", m_state.participant.userName());
    }
    QMainWindow::closeEvent(event);
}

void TMarkirovka::EnableButton()
{
    const Availability available{m_state.codeTable.hasCodes(), m_state.session.TokenValid(),
                                 m_state.codeTable.SourceKind()};

    ui->lbItog->setText(QString::number(m_state.codeTable.codeCount()));
    for (QAction *action : {ui->sbSaveXlsx, ui->sbDel, ui->sbDelAll, ui->btnClear, ui->btnFillGTIN,
                            ui->nSaveKM, ui->nSaveCSV, ui->nDopRek, ui->nDuble})
        action->setVisible(available.hasCodes);
    for (QAction *action : {ui->btnCheck, ui->btnCheckGS, ui->nCheckCZ, ui->nCheckGS1})
        action->setVisible(available.hasCodes && available.tokenValid);
    showSeparators(*ui->CoolBar1);
    ui->pSearsh->setVisible(available.hasCodes);
    ui->sgKod->setShowGrid(available.hasCodes);
    ui->sgKod->setContextMenuPolicy(available.hasCodes ? Qt::ActionsContextMenu
                                                       : Qt::NoContextMenu);
    for (DocumentTab *tab : std::as_const(m_tabs))
        tab->showAvailability(available);

    // What status checks and look-ups have filled in may be typed over, the codes may not.
    QList<int> editable(std::max(0, m_state.codeTable.columns() - CodeTable::Status));
    std::iota(editable.begin(), editable.end(), int(CodeTable::Status));
    m_state.codeTable.setEditableColumns(editable);
    showSymbol();
}

void TMarkirovka::showGroup()
{
    const ProductGroup &group = m_state.group.group();
    const auto show = [this](const QWidget *page, ProductGroup::Shown shown) {
        if (shown)
            ui->PageControl1->setTabVisible(ui->PageControl1->indexOf(page), *shown);
    };
    show(ui->tsUtilisation, group.utilisationTab);
    show(ui->tsNabor, group.setsTab);
    show(ui->tsReturn, group.returnTab);
    show(ui->tsRemark, group.remarkTab);
    show(ui->tsKorrekt, group.correctionTab);
    ui->sbNkGS->setEnabled(group.hasCatalogue);
    ui->nNK->setVisible(group.hasCatalogue);
    ui->nAnalogAdd->setVisible(group.hasCatalogue);
    for (DocumentTab *tab : std::as_const(m_tabs))
        tab->showGroup(group);
    disableUnbuilt();
}

void TMarkirovka::showSource()
{
    m_loaded->setText(m_state.codeTable.description());
    m_fileName->setText(m_state.codeTable.fileName());
    m_fileName->setToolTip(m_state.codeTable.fileName());
}

void TMarkirovka::sgKodClick(int row)
{
    showSymbol();
    for (DocumentTab *tab : std::as_const(m_tabs))
        tab->rowChosen(row);
}

void TMarkirovka::showSymbol()
{
    const CodeTable &table = m_state.codeTable;
    const int row = std::max(0, ui->sgKod->currentRow());
    const QString identifier = table.cell(CodeTable::Identifier, row);
    if (identifier.isEmpty()) {
        const QString site = serviceUrl(m_state.settings, Service::Maker, {});
        ui->imgBarcode->ShowDataMatrix(site.isEmpty() ? u"Gondavel"_qs : site);
        return;
    }
    const QString checkPart =
        ui->cbTail->isChecked() ? QString() : table.cell(CodeTable::CheckPart, row);
    ui->imgBarcode->ShowDataMatrix(FNC1 + identifier + checkPart);
}

void TMarkirovka::sgKodDblClick(const QModelIndex &cell)
{
    const int width = ui->sgKod->fontMetrics().horizontalAdvance(cell.data().toString() + "  ");
    if (ui->sgKod->columnWidth(cell.column()) < width)
        ui->sgKod->setColumnWidth(cell.column(), width);
}

bool TMarkirovka::CheckKodsForPrint()
{
    ui->cbTail->setChecked(false);
    const bool printable = ::CheckKodsForPrint(this, m_state.codeTable);
    ui->sgKod->CorrektColumn();
    if (!m_state.codeTable.hasCodes())
        ui->INN_CZ->setFocus();
    return printable;
}

void TMarkirovka::cbTailClick()
{
    showSymbol();
    showCheckParts();
}

void TMarkirovka::showCheckParts()
{
    if (m_state.codeTable.columns() <= CodeTable::CheckPart)
        return;
    if (ui->cbTail->isChecked())
        ui->sgKod->setColumnWidth(CodeTable::CheckPart, -1);
    else
        ui->sgKod->AutoSizeGridColumn(CodeTable::CheckPart);
}

void TMarkirovka::btnClearClick()
{
    m_state.codeTable.clearCodes();
    showEmptyColumns();
}

void TMarkirovka::showEmptyColumns()
{
    ui->sgKod->setColumnWidth(CodeTable::Number, 62);
    ui->sgKod->setColumnWidth(CodeTable::Identifier, 260);
    ui->sgKod->setColumnWidth(CodeTable::CheckPart, 790);
}

void TMarkirovka::sbDelClick()
{
    QSet<int> rows;
    for (const QModelIndex &index : ui->sgKod->selectionModel()->selectedRows())
        rows << index.row();
    if (rows.isEmpty())
        return;
    const int first = *std::min_element(rows.begin(), rows.end());
    m_state.codeTable.deleteRows(rows);
    ui->sgKod->setCurrentRow(first);
}

void TMarkirovka::sbDelAllClick()
{
    const int last = m_state.codeTable.rows();
    TDiapazon_frm range(1, last, this);
    if (range.exec() != QDialog::Accepted)
        return;
    m_state.codeTable.deleteRows(range.RangeFirst() - 1, range.RangeLast() - 1);
    if (m_state.codeTable.hasCodes())
        ui->sgKod->setFocus();
    else
        ui->INN_CZ->setFocus();
}

void TMarkirovka::N11Click()
{
    const QString &loaded = m_state.codeTable.fileName();
    TfrmDrop split(canBeSplit(loaded) ? loaded : QString(), this);
    split.exec();
    if (split.SplitPartCount() > 0)
        showMessage(this, "Файл успешно разделен на " + QString::number(split.SplitPartCount()) +
                              " частей.");
}

void TMarkirovka::N12Click()
{
    if (!m_newVersion) {
        m_newVersion = new TNewVers(m_state.settings, m_state.exchangeLog, this);
        connect(m_newVersion, &TNewVers::programReplaced, qApp, &QCoreApplication::quit);
    }
    m_newVersion->checkForUpdate();
}

void TMarkirovka::sbSearchClick()
{
    const QString wanted = ui->edSearch->text();
    if (trimmedText(wanted).isEmpty())
        return;
    const int row = findRow(m_state.codeTable, wanted, m_searchPosition);
    showValid(ui->edSearch, row >= 0);
    m_searchPosition = 0;
    if (row < 0)
        return;
    ui->sgKod->setCurrentRow(row);
    showSymbol();
    if (row + 1 < m_state.codeTable.rows())
        m_searchPosition = row + 1;
}

void TMarkirovka::nDubleClickClick()
{
    if (SortKode(this, m_state.codeTable, true) == 0)
        showMessage(this, "Повторов не обнаружено");
}

void TMarkirovka::nRusEngClick()
{
    const Busy busy(this);
    m_state.codeTable.editRows([](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows) {
            for (int column = CodeTable::Identifier; column <= CodeTable::CheckPart; ++column) {
                if (column < row.size())
                    RusLayoutToLatin(row[column]);
            }
        }
    });
}

void TMarkirovka::SpeedButton5Click()
{
    constexpr int Side = 720;
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(this, {.title = "Сохранить Data Matrix как рисунок",
                                            .filters = {"Картинка в формате bmp (*.bmp)"},
                                            .suffix = "bmp"});
    if (chosen.names.isEmpty())
        return;
    QImage picture(Side, Side, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    drawDataMatrix(painter, picture.rect(), ui->imgBarcode->symbol(), 1);
    painter.end();
    if (!picture.save(chosen.names.first(), "BMP"))
        showError(this, "Не удалось сохранить рисунок в файл " + chosen.names.first());
}

void TMarkirovka::INN_CZChange()
{
    m_state.participant.setInn(ui->INN_CZ->text());
    showValid(ui->INN_CZ, m_state.participant.isValid());
}

QString TMarkirovka::companyName(const QString &inn)
{
    const Busy busy(this);
    return m_companies->SearchNameFromINN(inn);
}

void TMarkirovka::BitBtn6Click()
{
    const QString name = companyName(ui->INN_CZ->text());
    if (name.isEmpty() && !m_companies->missingSetting().isEmpty())
        showWarning(this, m_companies->missingSetting());
    else
        ui->edPolz->setText(name);
}
