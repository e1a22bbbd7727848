#include "print_tab.h"
#include "ui_print_tab.h"

#include "activity.h"
#include "dialogs.h"
#include "fields.h"
#include "program_state.h"
#include "text.h"

#include <QPrinterInfo>

namespace
{
/// Chooses the first of the texts that the list has, else its first item.
void selectText(QComboBox *list, const QStringList &texts)
{
    int index = -1;
    for (const QString &text : texts) {
        if (index < 0)
            index = list->findText(text);
    }
    list->setCurrentIndex(qMax(index, 0));
}
} // namespace

PrintTab::PrintTab(const DocumentParts &parts, MayPrint mayPrint, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::PrintTab>())
    , m_layouts(m_state)
    , m_mayPrint(std::move(mayPrint))
{
    ui->setupUi(this);
    ui->cbRazm->addItems(m_layouts.names());
    for (QLineEdit *number : {ui->edN, ui->edK, ui->edFirstNMB})
        keepDigits(number, 9);

    connect(ui->cbRazm, &QComboBox::currentIndexChanged, this, &PrintTab::cbRazmChange);
    connect(ui->cbEAN13, &QCheckBox::toggled, ui->edEan13, &QWidget::setVisible);
    connect(ui->cbEAN13, &QCheckBox::toggled, ui->sbEANParam, &QWidget::setVisible);
    connect(ui->cbNom, &QCheckBox::toggled, this, &PrintTab::cbNomClick);
    connect(ui->cbView, &QCheckBox::toggled, this, &PrintTab::cbViewClick);
    connect(ui->cbOstatki, &QCheckBox::toggled, ui->PanelObuv, &QWidget::setVisible);
    connect(ui->edFirstNMB, &QLineEdit::editingFinished, this, &PrintTab::edFirstNMBExit);
    connect(ui->sbPrintCsv, &QPushButton::clicked, this, &PrintTab::sbPrintCsvClick);
    connect(ui->sbPrintPdf, &QPushButton::clicked, this, &PrintTab::sbPrintPdfClick);
    connect(ui->sbEdTiket, &QPushButton::clicked, this, &PrintTab::sbEdTiketClick);
    connect(ui->sbEANParam, &QPushButton::clicked, this, &PrintTab::sbEANParamClick);
    connect(&m_state.participant, &Participant::changed, this, &PrintTab::participantChanged);
    connect(ui->edEan13, &QLineEdit::textChanged, this, [this] { showValid(ui->edEan13, true); });

    ui->edEan13->hide();
    ui->sbEANParam->hide();
    restoreSettings();
    connectRange();
    cbRazmChange();
    cbNomClick();
    cbViewClick();
}

PrintTab::~PrintTab() = default;

void PrintTab::restoreSettings()
{
    const Settings &settings = m_state.settings;
    const auto read = [&](const QString &key, const QString &missing = {}) {
        return settings.ReadString("Sticker", key, missing);
    };
    const auto readNumber = [&](const QString &key) {
        const QString number = read(key);
        return number.isEmpty() ? QString("1") : number;
    };
    // Older versions looked for these two in a section of the product group.
    const QString groupSection = "Sticker" + m_state.group.GruppKod();
    const auto readOlder = [&](const QString &key, const QString &missing) {
        return read(key, settings.ReadString(groupSection, key, missing));
    };

    ui->edN->setText(readNumber("PrintStart"));
    ui->edK->setText(readNumber("PrintStop"));
    ui->cbCZ->setChecked(readOlder("PrintCZ", "1") != "0");
    ui->cbOstat->setChecked(readOlder("PrintOstat", "0") != "0");
    ui->cbNom->setChecked(read("PrintNom", "1") != "0");
    ui->cbView->setChecked(read("Preview", "1") != "0");
    ui->cbProduction->setEditText(read("Manufacture"));
    ui->cbGender->setEditText(read("Purpose"));
    const int layout = toInteger(read("TipLabel")).value_or(0);
    if (layout >= 0 && layout < m_layouts.names().size())
        ui->cbRazm->setCurrentIndex(layout);

    participantChanged();
}

/// Each participant has a series of barcode numbers of his own.
void PrintTab::participantChanged()
{
    const QString &inn = m_state.participant.inn();
    if (m_eanSection == labelEanSection(inn))
        return;
    m_eanSection = labelEanSection(inn);
    m_ean = readLabelEan(m_state.settings, inn);
    ui->edEan13->setText(m_ean.number);
}

/// Another copy of the program may have printed the number that was shown. What was typed stays.
void PrintTab::offerEan()
{
    if (ui->edEan13->text() != m_ean.number)
        return;
    m_ean.number = readLabelEan(m_state.settings, m_state.participant.inn()).number;
    ui->edEan13->setText(m_ean.number);
}

void PrintTab::SavePrintSettings()
{
    const auto write = [this](const QString &key, const QString &value) {
        m_state.settings.WriteString("Sticker", key, value);
    };
    const auto writeBox = [&](const QString &key, const QCheckBox *box) {
        write(key, box->isChecked() ? "1" : "0");
    };
    write("Printer", ui->cbPrint->currentText());
    if (const auto layout = m_layouts.builtIn(ui->cbRazm->currentIndex()))
        write("TipLabel", QString::number(*layout));
    write("Purpose", ui->cbGender->currentText());
    write("Manufacture", ui->cbProduction->currentText());
    write("PrintStart", ui->edN->text());
    write("PrintStop", ui->edK->text());
    writeBox("PrintCZ", ui->cbCZ);
    writeBox("PrintOstat", ui->cbOstat);
    writeBox("PrintNom", ui->cbNom);
    writeBox("Preview", ui->cbView);
}

void PrintTab::showAvailability(const Availability &available)
{
    for (QWidget *needsCodes : QWidgetList{ui->sbPrintCsv, ui->sbPrintPdf, ui->cbView})
        needsCodes->setEnabled(available.hasCodes);
}

void PrintTab::activated()
{
    listPrinters();
    listTemplates();
    offerEan();
}

void PrintTab::listPrinters()
{
    const QString chosen = ui->cbPrint->count() > 0
                               ? ui->cbPrint->currentText()
                               : m_state.settings.ReadString("Sticker", "Printer");
    ui->cbPrint->clear();
    ui->cbPrint->addItems(QPrinterInfo::availablePrinterNames());
    selectText(ui->cbPrint, {chosen, QPrinterInfo::defaultPrinterName()});
}

void PrintTab::listTemplates(QString key)
{
    const QString before = m_layouts.key(ui->cbRazm->currentIndex());
    const QStringList unreadable = m_layouts.refresh();
    if (key.isEmpty())
        key = m_isStarting && m_layouts.hasTemplates()
                  ? m_state.settings.ReadString("Sticker", "Path")
                  : before;
    m_isStarting = false;
    {
        const QSignalBlocker whileRefilled(ui->cbRazm);
        ui->cbRazm->clear();
        ui->cbRazm->addItems(m_layouts.names());
        ui->cbRazm->setCurrentIndex(qMax(0, m_layouts.find(key)));
    }
    if (m_layouts.key(ui->cbRazm->currentIndex()) != before)
        cbRazmChange();
    if (unreadable.isEmpty())
        return;
    // The window may just be opening a file.
    Activity::instance().whenIdle(this, [this, unreadable] {
        showWarning(this,
                    "Не удалось загрузить шаблон этикетки или он имеет не правильный формат\r\n" +
                        unreadable.join("\r\n"));
    });
}

/// Any template may have a barcode; of the built-in layouts one does.
bool PrintTab::hasEanSettings() const
{
    const std::optional<int> layout = m_layouts.builtIn(ui->cbRazm->currentIndex());
    return !layout || *layout >= LabelLayouts::WithEan13;
}

void PrintTab::cbRazmChange()
{
    ui->pEAN13->setVisible(hasEanSettings());
    if (hasEanSettings())
        ui->cbEAN13->setChecked(true);
}

void PrintTab::cbNomClick()
{
    const bool numbered = ui->cbNom->isChecked();
    ui->cbNom->setText(numbered ? QString("Нумеровать этикетки начиная с №")
                                : "Печатать номер этикетки");
    ui->edFirstNMB->setVisible(numbered);
}

void PrintTab::cbViewClick()
{
    const bool atOnce = !ui->cbView->isChecked();
    ui->Panel24->setVisible(atOnce);
    ui->sbPrintPdf->setVisible(atOnce);
}
