#include "aggregation_tab.h"
#include "ui_aggregation_tab.h"

#include "dialogs.h"
#include "mass_packages_panel.h"
#include "program_state.h"
#include "sscc.h"
#include "sscc_panel.h"
#include "text.h"

#include <QLineEdit>

namespace
{
enum DocumentKind { Aggregation, Transformation, Disaggregation };
enum PackageKind { Group, Sscc, Transport, Set };

constexpr int longestPackageCode = 74;

/// The 18 digits of an SSCC with or without "00" in front; nothing for other codes.
QString sscc18(const QString &packageCode)
{
    return packageCode.size() == 18   ? packageCode
           : packageCode.size() == 20 ? packageCode.mid(2)
                                      : QString();
}

QString packageTitle(int packageKind)
{
    switch (packageKind) {
    case Group:
        return "Групповая упаковка (КИГУ)";
    case Transport:
        return "Транспортная упаковка (КИТУ)";
    case Set:
        return "Упаковка набора (КИН)";
    default:
        return "Транспортная упаковка";
    }
}
} // namespace

AggregationTab::AggregationTab(const DocumentParts &parts, std::function<bool()> prepareLabels,
                               QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::AggregationTab>())
    , m_sscc(new SsccPanel(parts))
    , m_mass(new MassPackagesPanel(m_state))
    , m_prepareLabels(std::move(prepareLabels))
{
    ui->setupUi(this);
    ui->lPanels->addWidget(m_sscc);
    ui->lPanels->addWidget(m_mass);
    m_sscc->hide();
    // The panels came last, but Tab reaches them before the buttons at the bottom.
    for (QWidget *button : {ui->sbStartPrint, ui->cbtnAgregatXML, ui->btnAgregat})
        setTabOrder(previousInFocusChain(), button);
    ui->cbATK->lineEdit()->setMaxLength(longestPackageCode);

    connect(ui->cbAgregat, &QComboBox::currentIndexChanged, this, &AggregationTab::cbAgregatChange);
    connect(ui->cbTypeUpak, &QComboBox::currentIndexChanged, this,
            &AggregationTab::cbTypeUpakChange);
    connect(ui->cbKillAll, &QCheckBox::toggled, this, &AggregationTab::showFields);
    connect(ui->cbClearSSCC, &QToolButton::clicked, this, &AggregationTab::cbClearSSCCClick);
    connect(ui->btnSSCCRnd, &QPushButton::clicked, this, &AggregationTab::btnSSCCRndClick);
    connect(ui->sbParamKIGU, &QToolButton::clicked, this, &AggregationTab::sbParamKIGUClick);
    connect(ui->sbStartPrint, &QPushButton::clicked, this, &AggregationTab::sbStartPrintClick);
    connect(m_sscc, &SsccPanel::generated, ui->edSSCC, &QLineEdit::setText);
    connect(m_sscc, &SsccPanel::divided, this, &AggregationTab::packagesFormed);
    connect(m_sscc, &SsccPanel::labelsWanted, this, &AggregationTab::ssccLabelsWanted);
    connect(m_sscc, &SsccPanel::labelTaskWanted, this, &AggregationTab::sbStartPrintClick);
    connect(ui->sbPrintSSCC, &QToolButton::clicked, this, &AggregationTab::sbPrintSSCCClick);
    connect(m_mass, &MassPackagesPanel::loaded, ui->pParamPrint, &QWidget::hide);
    connect(m_mass, &MassPackagesPanel::divided, this, &AggregationTab::packagesFormed);
    connect(m_mass, &MassPackagesPanel::saved, ui->pParamPrint, &QWidget::show);
    showFields();
}

AggregationTab::~AggregationTab() = default;

void AggregationTab::showAvailability(const Availability &available)
{
    m_available = available;
    m_sscc->showAvailability(available);
    m_mass->showAvailability(available);
    showFields();
}

bool AggregationTab::hasPackageTable() const
{
    return m_available.hasCodes && m_available.source == TableSource::Agregat;
}

void AggregationTab::showFields()
{
    const int kind = ui->cbAgregat->currentIndex();
    const bool aggregation = kind == Aggregation;
    const bool sscc = ui->cbTypeUpak->currentIndex() == Sscc;
    const bool table = hasPackageTable();

    QFormLayout *rows = ui->lPackage;
    rows->setRowVisible(ui->pTipUpak, aggregation);
    rows->setRowVisible(ui->pSSCC, aggregation && (sscc || !table));
    rows->setRowVisible(ui->pKITU, !aggregation);
    rows->setRowVisible(ui->pTipAgregat, kind == Transformation);
    rows->setRowVisible(ui->pKillAll, kind == Disaggregation || (aggregation && table));

    ui->lbSsCc->setText(sscc ? QString("SSCC-&код: ") : "&Код упаковки: ");
    ui->btnSSCCRnd->setVisible(sscc && !table);
    ui->cbClearSSCC->setVisible(sscc);
    ui->sbPrintSSCC->setVisible(sscc);
    ui->sbTsdAgr->setVisible(sscc);
    ui->cbKillAll->setText(aggregation ? QString("Единый документ на все агрегации")
                                       : "Расформировать все упаковки из таблицы");
    static const QStringList fileCaptions{"Со&здать файл для агрегации",
                                          "Со&здать файл для трансформации",
                                          "Со&здать файл расформирования"};
    ui->cbtnAgregatXML->setText(fileCaptions.value(kind));
    ui->btnAgregat->setVisible(m_available.hasCodes && m_available.tokenValid);

    const bool onePackage = kind != Disaggregation || !ui->cbKillAll->isChecked();
    ui->cbATK->setEnabled(onePackage);
    ui->btnSSCCGet->setEnabled(onePackage && m_available.tokenValid);
    ui->sbManyAgr->setEnabled(aggregation);
    ui->sbTsdAgr->setEnabled(aggregation);
    ui->cbtnAgregatXML->setEnabled(m_available.hasCodes);
    disableUnbuilt();
}

void AggregationTab::disableUnbuilt()
{
    for (QWidget *button : QWidgetList{ui->btnAgregat, ui->cbtnAgregatXML, ui->btnSSCCGet,
                                       ui->sbManyAgr, ui->sbTsdAgr})
        button->setEnabled(false);
}

void AggregationTab::cbAgregatChange()
{
    m_sscc->hide();
    m_mass->hide();
    proposeOneDocument();
    showFields();
}

void AggregationTab::proposeOneDocument()
{
    // "One document for all" must not turn into "dissolve all".
    ui->cbKillAll->setChecked(ui->cbAgregat->currentIndex() == Aggregation &&
                              ui->cbTypeUpak->currentIndex() == Set);
}

/// The code table holds new packages with their contents.
void AggregationTab::packagesFormed()
{
    proposeOneDocument();
    showFields();
}

void AggregationTab::cbTypeUpakChange()
{
    m_sscc->hide();
    ClearKituGrid();
    ui->edSSCC->clear();
    if (hasPackageTable()) {
        const int packageKind = ui->cbTypeUpak->currentIndex();
        if (packageKind == Sscc)
            ui->edSSCC->setText(sscc18(factsOf(m_state.codeTable, 0).package));
        m_state.codeTable.setTitle(m_state.codeTable.column(&CodeFacts::package),
                                   packageTitle(packageKind));
    }
    showFields();
}

void AggregationTab::ClearKituGrid()
{
    ui->pParamPrint->hide();
    m_mass->ClearKituGrid();
}

void AggregationTab::sbStartPrintClick()
{
    if (m_prepareLabels())
        ClearKituGrid();
}

void AggregationTab::cbClearSSCCClick()
{
    m_mass->hide();
    if (m_sscc->showsParameters())
        m_sscc->hide();
    else
        m_sscc->open();
}

void AggregationTab::btnSSCCRndClick()
{
    if (const std::optional<QString> code = m_sscc->nextCode())
        ui->edSSCC->setText(*code);
    else
        m_mass->hide();
}

void AggregationTab::sbPrintSSCCClick()
{
    const QString sscc = withoutSsccPrefix(trimmedText(ui->edSSCC->text()));
    ui->edSSCC->setText(sscc);
    if (sscc.size() == 18) {
        emit ssccLabelWanted(sscc);
        return;
    }
    showMessage(this, "Ошибка! SSCC-код должен состоять из 18 или 20 цифр");
    ui->edSSCC->setFocus();
}

void AggregationTab::sbParamKIGUClick()
{
    m_sscc->hide();
    m_mass->setVisible(m_mass->isHidden());
}

void AggregationTab::rowChosen(int row)
{
    const CodeTable &table = m_state.codeTable;
    const QString code = table.cell(CodeTable::Identifier, row);
    if (code.size() == 18)
        ui->cbATK->setEditText(code);
    if (hasPackageTable())
        ui->edSSCC->setText(sscc18(factsOf(table, row).package));
}
