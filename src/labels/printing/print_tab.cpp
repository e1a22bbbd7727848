#include "print_tab.h"
#include "ui_print_tab.h"

#include "busy.h"
#include "code_checks.h"
#include "dialogs.h"
#include "ean_dialog.h"
#include "fast_pdf.h"
#include "fields.h"
#include "print_journal.h"
#include "program_state.h"
#include "report_output.h"
#include "text.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QPrinterInfo>
#include <QUrl>

namespace
{
const QString labelTitle = "Этикетки из Gondavel";

/// "Шины 58x40" of "C:\Gondavel\Шаблоны\Шины 58x40.fr3"
QString templateName(QString path)
{
    return QFileInfo(path.replace(u'\\', u'/')).completeBaseName();
}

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

PrintTab::PrintTab(ProgramState &state, QWidget *parent)
    : DocumentTab(state, parent)
    , ui(std::make_unique<Ui::PrintTab>())
    , m_layouts(state.settings)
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
    connect(&state.participant, &Participant::changed, this, &PrintTab::participantChanged);
    connect(&state.codeTable, &CodeTable::sourceChanged, this, &PrintTab::tableLoaded);
    connect(&state.codeTable, &CodeTable::contentChanged, this, [this] {
        if (m_codeCount != m_state.codeTable.codeCount())
            showRange();
    });

    ui->edEan13->hide();
    ui->sbEANParam->hide();
    restoreSettings();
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

void PrintTab::SavePrintSettings()
{
    const auto write = [this](const QString &key, const QString &value) {
        m_state.settings.WriteString("Sticker", key, value);
    };
    const auto writeBox = [&](const QString &key, const QCheckBox *box) {
        write(key, box->isChecked() ? "1" : "0");
    };
    write("Printer", ui->cbPrint->currentText());
    write("TipLabel", QString::number(ui->cbRazm->currentIndex()));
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

void PrintTab::listTemplates()
{
    const bool hadTemplates = m_layouts.areTemplates();
    const QStringList before = m_layouts.names();
    const QStringList unreadable = m_layouts.refresh();
    if (m_layouts.names() != before) {
        const QString chosen = hadTemplates
                                   ? ui->cbRazm->currentText()
                                   : templateName(m_state.settings.ReadString("Sticker", "Path"));
        {
            const QSignalBlocker whileRefilled(ui->cbRazm);
            ui->cbRazm->clear();
            ui->cbRazm->addItems(m_layouts.names());
            selectText(ui->cbRazm, {chosen});
        }
        cbRazmChange();
    }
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
    return m_layouts.areTemplates() || ui->cbRazm->currentIndex() >= LabelLayouts::WithEan13;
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

void PrintTab::edFirstNMBExit()
{
    if (ui->edFirstNMB->text().isEmpty())
        ui->edFirstNMB->setText("1");
    const int first = toInteger(ui->edFirstNMB->text()).value_or(1);
    CodeTable &table = m_state.codeTable;
    if (table.hasCodes() && table.cell(CodeTable::Number, 0) != QString::number(first))
        table.numberFrom(first);
}

void PrintTab::tableLoaded()
{
    ui->edFirstNMB->setText("1");
    showRange();
}

/// Offers all codes of the table for printing.
void PrintTab::showRange()
{
    m_codeCount = m_state.codeTable.codeCount();
    if (m_codeCount == 0)
        return;
    ui->edK->setText(QString::number(m_codeCount));
    if (toInteger(ui->edN->text()).value_or(0) > m_codeCount)
        ui->edN->setText("1");
}

LabelOptions PrintTab::options(bool isTemplate) const
{
    const int layout = ui->cbRazm->currentIndex();
    LabelOptions options;
    options.kind = ui->cbGender->currentText();
    options.origin = ui->cbProduction->currentText();
    options.inn = m_state.participant.inn();
    options.userName = m_state.participant.userName();
    options.isNumbered = ui->cbNom->isChecked();
    options.hasLogo = ui->cbCZ->isChecked();
    options.isRemainder = ui->cbOstat->isChecked();
    options.nameTakesPlace =
        !isTemplate && (layout == LabelLayouts::Label58x40 || layout == LabelLayouts::Label58x30 ||
                        layout == LabelLayouts::Sheet36);
    if (isTemplate || layout >= LabelLayouts::WithEan13) {
        options.ean = m_ean;
        options.ean.number = ui->edEan13->text();
        options.hasBarcode = ui->cbEAN13->isChecked() || !hasEanSettings();
    }
    return options;
}

LabelSource PrintTab::tableLabels() const
{
    return {m_state.codeTable, options(m_layouts.areTemplates())};
}

std::optional<PreparedReport> PrintTab::prepare(LabelSource &source)
{
    if (const QStringList wrong = source.unprintable(); !wrong.isEmpty()) {
        QString list = wrong.join(", ");
        if (list.size() > 50)
            list = list.first(50) + " ... и других (всего " + QString::number(wrong.size()) + ")";
        showError(this, "ПЕЧАТЬ НЕ ВОЗМОЖНА!\r\n\r\nВ кодах  " + list +
                            " есть символы, недопустимые в GS1 Data Matrix");
        return std::nullopt;
    }
    const std::optional<ReportTemplate> layout = m_layouts.load(this, ui->cbRazm->currentIndex());
    if (!layout)
        return std::nullopt;
    const Busy busy(this);
    PreparedReport report(*layout, source);
    if (source.nextEan() == QString()) {
        showValid(ui->edEan13, false);
        ui->edEan13->setFocus();
        showError(this, "Новые штрих-коды начинаются с номера EAN-13 из 13 цифр");
        return std::nullopt;
    }
    return report;
}

/// The pages that the fields name; an empty one stands for the first or last.
QString PrintTab::pageRange(int pageCount) const
{
    const int first = toInteger(ui->edN->text()).value_or(1);
    const int last = toInteger(ui->edK->text()).value_or(pageCount);
    return QString::number(first) + "-" + QString::number(qMin(last, pageCount));
}

std::function<void(const PrintedReport &)> PrintTab::listener(const LabelSource &source,
                                                              const QString &layout)
{
    const PrintOrigin origin{m_state.codeTable.fileName(), layout};
    return [this, origin, nextEan = source.nextEan()](const PrintedReport &printed) {
        if (m_journal)
            writePrintJournal(this, *m_journal, printed, origin);
        keepEan(nextEan);
    };
}

void PrintTab::keepEan(const std::optional<QString> &next)
{
    if (!next)
        return;
    ui->edEan13->setText(*next);
    m_state.settings.WriteString(m_eanSection, "EAN13", *next);
}

void PrintTab::print(LabelSource source, const QString &pages)
{
    const std::optional<PreparedReport> report = prepare(source);
    if (!report)
        return;
    const auto printed = listener(source, ui->cbRazm->currentText());
    if (ui->cbView->isChecked()) {
        showReportPreview(this, *report, {.title = labelTitle, .pageRange = {}}, printed);
    } else {
        const Busy busy(this);
        printReport(this, *report, ui->cbPrint->currentText(),
                    pages.isEmpty() ? pageRange(report->pageCount()) : pages, 1, printed);
    }
    SavePrintSettings();
}

void PrintTab::sbPrintCsvClick()
{
    if (!m_mayPrint())
        return;
    edFirstNMBExit();
    print(tableLabels(), {});
}

void PrintTab::N2Click(int row)
{
    const CodeTable &table = m_state.codeTable;
    if (!isWholeCheckPart(table.cell(CodeTable::CheckPart, row))) {
        showError(this, "  ОШИБКА !  ПЕЧАТЬ  ЭТИКЕТКИ  НЕ  ВОЗМОЖНА !\r\n\r\n"
                        "Длина кода не соответствует стандартам GS1 Data Matrix\r\n"
                        "Попробуйте  распечатать  другую  этикетку  из таблицы\r\n");
        return;
    }
    print({{table.row(row)}, table.columns(), options(m_layouts.areTemplates())}, "1");
}

void PrintTab::sbPrintPdfClick()
{
    if (!m_mayPrint())
        return;
    edFirstNMBExit();
    if (!m_layouts.isThere(ui->cbRazm->currentIndex())) {
        showError(this, "Не найден макет для печати этикетки");
        return;
    }
    LabelSource source = tableLabels();
    const std::optional<PreparedReport> report = prepare(source);
    if (!report)
        return;

    const QFileInfo codeFile(m_state.codeTable.fileName());
    const QString fileName =
        Dialogs::instance()
            .saveFile(this, {.title = "Сохранить этикетки в PDF",
                             .folder = codeFile.filePath().isEmpty() ? QString() : codeFile.path(),
                             .fileName = codeFile.completeBaseName(),
                             .filters = {"Файлы PDF (*.pdf)"},
                             .suffix = "pdf"})
            .names.value(0);
    if (fileName.isEmpty())
        return;
    QString fault;
    {
        Busy busy(this);
        busy.allowStop("ПРЕРВАТЬ");
        const QString pages = pageRange(report->pageCount());
        fault = saveReportPdf(*report, fileName, {labelTitle, pages}, [&](int page) {
            busy.progress("Сохранение этикеток в PDF", page, report->pageCount());
            return !busy.stopRequested();
        });
    }
    if (!fault.isEmpty()) {
        showError(this, fault);
        return;
    }
    keepEan(source.nextEan());
    QDesktopServices::openUrl(QUrl::fromLocalFile(fileName));
}

void PrintTab::sbEdTiketClick()
{
    LabelSource sample = m_state.codeTable.hasCodes()
                             ? tableLabels()
                             : LabelSource({}, 0, options(m_layouts.areTemplates()));
    const QString fileName = m_layouts.design(this, ui->cbRazm->currentIndex(), sample);
    listTemplates();
    if (m_layouts.areTemplates() && !fileName.isEmpty())
        ui->cbRazm->setCurrentText(templateName(fileName));
}

void PrintTab::sbEANParamClick()
{
    LabelEan present = m_ean;
    present.number = ui->edEan13->text();
    TEANForm form(m_state, present, this);
    form.exec();
    m_ean = form.ean();
    ui->edEan13->setText(m_ean.number);
}

void PrintTab::pdf2Click()
{
    TFastPdfForm(
        m_state, options(true), [this](const QString &next) { keepEan(next); }, this)
        .exec();
}

void PrintTab::showSsccLabels(const ReportTemplate &layout, const QString &layoutName,
                              const QStringList &codes, SsccSymbol symbol)
{
    LabelOptions packages = options(true);
    packages.ean.source = LabelEan::Sscc;
    packages.hasBarcode = true;
    packages.hasPlainSymbols = symbol == SsccSymbol::Plain;
    std::vector<GridModel::Row> rows;
    for (const QString &code : codes)
        rows.push_back({QString::number(rows.size() + 1), code, {}});
    LabelSource source(std::move(rows), 3, packages);
    showReportPreview(this, PreparedReport(layout, source), {.title = labelTitle, .pageRange = {}},
                      listener(source, layoutName));
}
