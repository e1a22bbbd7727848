#include "introduction_tab.h"
#include "ui_introduction_tab.h"

#include "check_digits.h"
#include "countries.h"
#include "customs_codes_window.h"
#include "customs_declaration.h"
#include "dates.h"
#include "fields.h"
#include "introduction_kind.h"
#include "program_state.h"
#include "text.h"
#include "today_field.h"

IntroductionTab::IntroductionTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::IntroductionTab>())
{
    ui->setupUi(this);
    for (QDateEdit *date : {ui->DateVvod, ui->dtFTS, ui->PDDate, ui->dtCustom, ui->DateSertSootv})
        followToday(date);
    ui->ACcbCountry->setMatch(AutoCompleteBox::Match::Anywhere);
    ui->ACcbCountry->setEntries(countries());

    keepDigits(ui->edTnVED, 10);
    keepDigits(ui->edHu, 12);
    keepDigits(ui->edKodTo, 8);
    keepDigits(ui->edSplitFile, 6);
    keepDeclaration(ui->edFTS, ui->dtFTS);
    keepDeclaration(ui->edCustom, ui->dtCustom);

    connect(ui->cbVvodVid, &QComboBox::currentIndexChanged, this,
            &IntroductionTab::cbVvodVidChange);
    connect(ui->cbHu, &QComboBox::currentIndexChanged, this, &IntroductionTab::showFields);
    for (QCheckBox *box : {ui->cbAddRD, ui->cbTnvedGS, ui->sbSertGS})
        connect(box, &QCheckBox::toggled, this, &IntroductionTab::showFields);
    connect(ui->cbSplitFile, &QCheckBox::toggled, ui->edSplitFile, &QWidget::setEnabled);
    connect(ui->edHu, &QLineEdit::textChanged, this, &IntroductionTab::edHuChange);

    for (QLineEdit *field : {ui->edTnVED, ui->edFTS, ui->edCustom, ui->edPDNamber, ui->eExportInn,
                             ui->eNameInn, ui->edSplitFile})
        connect(field, &QLineEdit::textChanged, field, [field] { showValid(field, true); });
    connect(ui->btnTNVED, &QToolButton::clicked, this, &DocumentTab::customsCodeWanted);
    connect(ui->btnGisSendVvod, &QPushButton::clicked, this, &IntroductionTab::btnGisSendVvodClick);
    connect(ui->btnVvodOborotXML, &QPushButton::clicked, this,
            &IntroductionTab::btnVvodOborotXMLClick);

    ui->edSplitFile->setEnabled(false);
    showGroup(m_state.group.group());
    restoreSettings();
    edHuChange();
    showFields();
}

IntroductionTab::~IntroductionTab() = default;

const IntroductionKind &IntroductionTab::kind() const
{
    return introductionKind(ui->cbVvodVid->currentText());
}

void IntroductionTab::showGroup(const ProductGroup &group)
{
    if (m_group == &group)
        return; // what the user has chosen stays
    m_group = &group;
    ui->cbSertSootv->clear();
    ui->cbSertSootv->addItems(group.permitKinds);
    ui->cbSertSootv->setCurrentIndex(1);
    ui->cbVvodVid->clear();
    ui->cbVvodVid->addItems(group.introductionKinds);
}

void IntroductionTab::startDocument()
{
    for (QLineEdit *number : {ui->edFTS, ui->edPDNamber, ui->edCustom, ui->edSertSootv})
        number->clear();
    for (QDateEdit *date : {ui->DateVvod, ui->dtFTS, ui->PDDate, ui->dtCustom, ui->DateSertSootv})
        followToday(date);
}

void IntroductionTab::chooseKind(const QString &kind)
{
    if (const int index = ui->cbVvodVid->findText(kind); index >= 0)
        ui->cbVvodVid->setCurrentIndex(index);
}

void IntroductionTab::cbVvodVidChange()
{
    ui->cbAddRD->setChecked(false);
    showFields();
}

void IntroductionTab::showFields()
{
    const IntroductionKind &shown = kind();

    QFormLayout *goods = ui->goods;
    ui->cbAddRD->setVisible(shown.permits == IntroductionKind::PermitsOnDemand);
    goods->setRowVisible(ui->DateVvod, !shown.dateCaption.isEmpty());
    ui->lbDateVvod->setText(shown.dateCaption);
    goods->setRowVisible(ui->pTnved, shown.customsCode);
    goods->setRowVisible(ui->cbHu, shown.contract);
    goods->setRowVisible(ui->edHu, shown.contract);
    goods->setRowVisible(ui->pFtsVvod, shown.declaration);
    goods->setRowVisible(ui->cbReshTamog, shown.customsDecision);
    goods->setRowVisible(ui->edKodTo, shown.customsDecision);
    goods->setRowVisible(ui->cbTrans, shown.exporter);
    goods->setRowVisible(ui->edNameTovar, shown.goodsName);
    goods->setRowVisible(ui->pSplitFile, shown.split);
    ui->lbHu->setText(ui->cbHu->currentIndex() == 0 ? QString("ИНН собственника")
                                                    : "ИНН производителя");

    const bool codeFromCards = ui->cbTnvedGS->isChecked();
    ui->edTnVED->setVisible(!codeFromCards);
    ui->btnTNVED->setVisible(!codeFromCards);
    ui->cbTnvedGS->setText(codeFromCards ? QString("Заполнение из карточек") : QString());

    const bool onDemand = shown.permits == IntroductionKind::PermitsOnDemand;
    const bool documents =
        shown.permits == IntroductionKind::WithPermits || (onDemand && ui->cbAddRD->isChecked());
    if (!m_group->permitAtIntroduction) {
        ui->sbSertGS->setChecked(false);
        ui->edSertSootv->clear();
    }
    const bool permits = documents && m_group->permitAtIntroduction;
    const bool typedPermit = permits && !ui->sbSertGS->isChecked();
    QFormLayout *papers = ui->documents;
    papers->setRowVisible(ui->pExport, shown.exporter);
    papers->setRowVisible(ui->pPD, shown.exporter);
    papers->setRowVisible(ui->ACcbCountry, onDemand && documents);
    papers->setRowVisible(ui->pCustom, onDemand && documents);
    papers->setRowVisible(ui->sbSertGS, permits);
    papers->setRowVisible(ui->cbSertSootv, typedPermit);
    papers->setRowVisible(ui->pSertNumber, typedPermit);

    showButtons();
}

void IntroductionTab::showAvailability(const Availability &available)
{
    m_available = available;
    showButtons();
}

void IntroductionTab::showButtons()
{
    const bool asFile = kind().asFile;
    ui->btnGisSendVvod->setVisible(m_available.hasCodes && m_available.tokenValid);
    ui->btnVvodOborotXML->setVisible(asFile || !ui->btnGisSendVvod->isVisibleTo(this));
    ui->btnVvodOborotXML->setEnabled(asFile && m_available.hasCodes);
    ui->btnVvodOborotXML->setToolTip(
        asFile ? QString() : "Документ этого вида можно только отправить в ГИС МТ");
}

void IntroductionTab::takeCustomsCode(const CustomsCode &code)
{
    ui->edTnVED->setText(code.code);
    ui->edTnVED->setToolTip(code.hint);
}

void IntroductionTab::edHuChange()
{
    showValid(ui->edHu, CheckINN(ui->edHu->text()));
}

void IntroductionTab::restoreSettings()
{
    const Settings &settings = m_state.settings;
    const int kindIndex = settings.ReadInteger("Entering", "VidVvod");
    if (kindIndex > 0 && kindIndex < ui->cbVvodVid->count())
        ui->cbVvodVid->setCurrentIndex(kindIndex);

    // Goods from abroad have a customs code and a permit of their own, as far as they were stored.
    const bool fromAbroad = kind().exporter;
    const auto read = [&](const QString &key, const QString &missing = {}) {
        const QString value = settings.ReadString("Entering", key, missing);
        return fromAbroad ? settings.ReadString("Entering", key + "_Cross", value) : value;
    };
    const auto choose = [](QComboBox *list, const QString &index) {
        if (const int wanted = toInteger(index).value_or(-1); wanted >= 0 && wanted < list->count())
            list->setCurrentIndex(wanted);
    };
    choose(ui->cbHu, settings.ReadString("Entering", "Tip_Contract"));
    ui->edHu->setText(settings.ReadString("Entering", "INN_Contract"));
    ui->eExportInn->setText(settings.ReadString("Entering", "INN_Cross"));
    ui->eNameInn->setText(settings.ReadString("Entering", "Name_Cross"));
    choose(ui->cbTrans, settings.ReadString("Entering", "Country_Cross"));
    ui->edTnVED->setText(read("TNVED"));
    choose(ui->cbSertSootv, read("Sert_T"));
    ui->edSertSootv->setText(read("Sert_N"));
    if (const std::optional<QDate> date = toDate(read("Sert_D")))
        showKnownDate(ui->DateSertSootv, *date);
}

void IntroductionTab::SaveVvodSettings()
{
    Settings &settings = m_state.settings;
    m_state.participant.store();

    const auto write = [&](const QString &key, const QString &value) {
        settings.WriteString("Entering", key, value);
    };
    const auto writeBoth = [&](const QString &key, const QString &value) {
        write(key, value);
        if (kind().exporter)
            write(key + "_Cross", value);
    };
    write("VidVvod", QString::number(ui->cbVvodVid->currentIndex()));
    write("INN_Contract", ui->edHu->text());
    write("Name_Contract", ui->lbHu->text());
    write("Tip_Contract", QString::number(ui->cbHu->currentIndex()));
    writeBoth("TNVED", ui->edTnVED->text());
    if (!ui->edSertSootv->text().isEmpty()) {
        writeBoth("Sert_N", ui->edSertSootv->text());
        writeBoth("Sert_D", dateText(ui->DateSertSootv->date()));
        writeBoth("Sert_T", QString::number(ui->cbSertSootv->currentIndex()));
    }
    if (kind().exporter) {
        write("INN_Cross", ui->eExportInn->text());
        write("Name_Cross", ui->eNameInn->text());
        write("Country_Cross", QString::number(ui->cbTrans->currentIndex()));
    }
}
