/*
 * Carries out the print commands of the tab. The controls are gathered into label options, these
 * and the rows make a label source, and prepare() turns the source into a report or stops with a
 * message. The report then goes to the preview, the printer or a PDF file. The EAN number that
 * follows the last one used is kept only through callbacks, once labels have been printed or
 * saved, so an abandoned report uses up no numbers. Package labels take a shorter path with a
 * layout of their own.
 */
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
#include "short_list.h"
#include "sscc_layout.h"
#include "text.h"

#include <QFileInfo>

// What the buttons of the label tab do.

namespace
{
const QString labelTitle = "Этикетки из Gondavel";
}

// Reads the controls as they are at the moment of the call, so whatever changes the EAN field has
// to run earlier. The EAN part is left at its defaults when the chosen layout has no EAN settings
// and no template is meant.
LabelOptions PrintTab::options(bool isTemplate) const
{
    LabelOptions options;
    options.kind = ui->cbGender->currentText();
    options.origin = ui->cbProduction->currentText();
    options.inn = m_state.participant.inn();
    options.userName = m_state.participant.userName();
    options.isNumbered = ui->cbNom->isChecked();
    options.hasLogo = ui->cbCZ->isChecked();
    options.isRemainder = ui->cbOstat->isChecked();
    if (isTemplate || hasEanSettings()) {
        options.ean = m_ean;
        // The field wins over the stored number, because the user may have typed another one since
        // m_ean was set.
        options.ean.number = ui->edEan13->text();
        // Without EAN settings this point is reached only for a template, and then the barcode is
        // on whatever the box says.
        options.hasBarcode = ui->cbEAN13->isChecked() || !hasEanSettings();
    }
    return options;
}

// Makes the report, or returns nothing after a message or a refusal by the user. Callers read
// nextEan() from the same source afterwards, which is why it comes in by reference.
std::optional<PreparedReport> PrintTab::prepare(LabelSource &source)
{
    if (const QStringList wrong = source.unprintable(); !wrong.isEmpty()) {
        QString list = wrong.join(", ");
        // Cuts the joined text, not the list of codes, so the last code shown may be incomplete.
        // The total counts all the wrong codes, including those already named.
        if (list.size() > 50)
            list = list.first(50) + " ... и других (всего " + QString::number(wrong.size()) + ")";
        showError(this, "ПЕЧАТЬ НЕ ВОЗМОЖНА!\r\n\r\nВ кодах  " + list +
                            " есть символы, недопустимые в GS1 Data Matrix");
        return std::nullopt;
    }
    const int chosen = ui->cbRazm->currentIndex();
    const std::optional<ReportTemplate> layout = m_layouts.load(this, chosen);
    // Done before the check for a missing layout, so that the box shows the current name in either
    // case.
    ui->cbRazm->setItemText(chosen, m_layouts.names().value(chosen)); // with the file asked for
    if (!layout)
        return std::nullopt;
    // The lambda ends the life of the busy state before any of the message boxes below can open.
    const auto [report, cut] = [&] {
        const Busy busy(this);
        PreparedReport prepared(*layout, source);
        return std::pair(prepared, prepared.cutTexts());
    }();
    if (const QString fault = source.eanFault(); !fault.isEmpty()) {
        showError(this, fault);
        return std::nullopt;
    }
    // Three cases are told apart here: no value means there is no number to carry on and passes,
    // an empty string means that numbering can't start, and any other text is the next number.
    if (source.nextEan() == QString()) {
        showValid(ui->edEan13, false);
        ui->edEan13->setFocus();
        showError(this, "Новые штрих-коды начинаются с номера EAN-13 из 13 цифр");
        return std::nullopt;
    }
    if (!cut.isEmpty() &&
        !confirmed(this, "На этикетке не хватает места, конец текста не будет виден:\r\n\r\n" +
                             shortList(cut, "\r\n\r\n") +
                             "\r\n\r\nСократите текст или выберите другой макет. Всё равно "
                             "продолжить?"))
        return std::nullopt;
    return report;
}

// Builds what is run after printing. The next EAN is taken now and copied, as are origin and done,
// since the source belongs to the caller and may be gone when the preview reports a print.
std::function<void(const PrintedReport &)> PrintTab::listener(const LabelSource &source,
                                                              const PrintOrigin &origin,
                                                              const std::function<void()> &done)
{
    return [this, origin, done, nextEan = source.nextEan()](const PrintedReport &printed) {
        writePrintJournal(this, m_parts.machine, printed, origin);
        keepEan(nextEan);
        ui->cbPrint->setCurrentText(printed.printer); // the next labels go there too
        if (done)
            done();
    };
}

// Keeps the field, m_ean and the stored settings at the same number. No value leaves all three as
// they were.
void PrintTab::keepEan(const std::optional<QString> &next)
{
    if (!next)
        return;
    m_ean.number = *next;
    ui->edEan13->setText(*next);
    storeEanNumber(m_state.settings, m_eanSection, *next);
}

// Shared by the table and the single row. The source is a copy of its own, because prepare() needs
// one it may change.
void PrintTab::print(LabelSource source, const QString &numbers, const std::function<void()> &done)
{
    const std::optional<PreparedReport> report = prepare(source);
    if (!report)
        return;
    // With the preview, the journal origin gets no numbers; they are passed on only when printing
    // at once.
    const bool isShownFirst = ui->cbView->isChecked();
    const auto printed = listener(source,
                                  {.codeFile = m_state.codeTable.fileName(),
                                   .layout = ui->cbRazm->currentText(),
                                   .numbers = isShownFirst ? QString() : numbers},
                                  done);
    if (isShownFirst) {
        // Saving from the preview uses up EAN numbers just as printing does, but it writes no
        // journal entry and leaves the chosen printer alone.
        const auto saved = [this, done, next = source.nextEan()] {
            keepEan(next);
            if (done)
                done();
        };
        showReportPreview(
            this, *report,
            {.title = labelTitle, .saved = saved, .printer = ui->cbPrint->currentText()}, printed);
    } else {
        printReport(this, *report, ui->cbPrint->currentText(), {}, 1, printed);
    }
    SavePrintSettings();
}

void PrintTab::sbPrintCsvClick()
{
    // The first number must be settled before the range is read, since the typed ends are
    // converted to rows by counting from it.
    edFirstNMBExit();
    const std::optional<CodeTable::RowRange> rows = chosenRows();
    if (!rows || !m_mayPrint(*rows))
        return;
    // Has to come before options(), which reads the EAN field.
    offerEan();
    print({m_state.codeTable, *rows, options()}, numbersOf(*rows), [this] { rowsPrinted(); });
}

void PrintTab::printRow(int row)
{
    const CodeTable &table = m_state.codeTable;
    if (!isWholeCheckPart(factsOf(table, row).checkPart)) {
        showError(this, "  ОШИБКА !  ПЕЧАТЬ  ЭТИКЕТКИ  НЕ  ВОЗМОЖНА !\r\n\r\n"
                        "Длина кода не соответствует стандартам GS1 Data Matrix\r\n"
                        "Попробуйте  распечатать  другую  этикетку  из таблицы\r\n");
        return;
    }
    // The row counts from 0 and the number from the table's first one: row 4 of a table starting
    // at 101 is printed as 105. The empty callback means that rowsPrinted() is not run for a
    // single label.
    print({table, {row, row}, options()}, QString::number(table.firstNumber() + row), {});
}

void PrintTab::sbPrintPdfClick()
{
    edFirstNMBExit();
    const std::optional<CodeTable::RowRange> rows = chosenRows();
    if (!rows || !m_mayPrint(*rows))
        return;
    offerEan();
    if (!m_layouts.isThere(ui->cbRazm->currentIndex())) {
        showError(this, "Не найден макет для печати этикетки");
        return;
    }
    LabelSource source(m_state.codeTable, *rows, options());
    const std::optional<PreparedReport> report = prepare(source);
    if (!report)
        return;

    const QFileInfo codeFile(m_state.codeTable.fileName());
    // The number is taken after prepare() and copied, so that the callback does not depend on the
    // local source.
    const auto saved = [this, next = source.nextEan()] {
        keepEan(next);
        rowsPrinted();
    };
    // The suggested name loses only its last suffix: "codes.part1.csv" gives "codes.part1".
    // Without a code file the folder is left empty.
    saveReportPdfAs(this, *report,
                    {.title = "Сохранить этикетки в PDF",
                     .folder = codeFile.filePath().isEmpty() ? QString() : codeFile.path(),
                     .fileName = codeFile.completeBaseName()},
                    {.title = labelTitle, .saved = saved});
    SavePrintSettings();
}

void PrintTab::sbEdTiketClick()
{
    // The designer needs a sample even when no table is loaded; then it gets a source without
    // rows. The key that comes back selects the layout once the list has been renewed.
    LabelSource sample = m_state.codeTable.isEmpty()
                             ? LabelSource(std::vector<GridModel::Row>(), {}, options())
                             : LabelSource(m_state.codeTable, options());
    listTemplates(m_layouts.design(this, ui->cbRazm->currentIndex(), sample));
}

void PrintTab::sbEANParamClick()
{
    // The dialog works on a copy with the number now in the field, so cancelling leaves m_ean
    // untouched.
    LabelEan present = m_ean;
    present.number = ui->edEan13->text();
    TEANForm form(m_state, present, this);
    if (form.exec() != QDialog::Accepted)
        return;
    m_ean = form.ean();
    ui->edEan13->setText(m_ean.number);
}

void PrintTab::printPdfFiles()
{
    // The form is a temporary that lives until exec() returns, and each number it hands back goes
    // through keepEan() into the field and the settings.
    TFastPdfForm(
        m_state, options(true), [this](const QString &next) { keepEan(next); }, this)
        .exec();
}

void PrintTab::showSsccLabels(const QStringList &codes, SsccSymbol symbol)
{
    // ssccLayout() has already talked to the user when it returns nothing, so no message is added
    // here.
    const std::optional<ReportTemplate> layout = ssccLayout(this, m_state.folder);
    if (!layout)
        return;
    // Starts from the tab's own options, then overrides those that decide how an SSCC is drawn, so
    // the EAN boxes have no say in package labels.
    LabelOptions packages = options(true);
    packages.ean.source = LabelEan::Sscc;
    packages.hasBarcode = true;
    packages.hasPlainSymbols = symbol == SsccSymbol::Plain;
    std::vector<GridModel::Row> rows;
    for (const QString &code : codes)
        rows.push_back({QString::number(rows.size() + 1), code, {}});
    LabelSource source(std::move(rows), codeLayout(TableContent::Codes), packages);
    const PreparedReport report = [&] {
        const Busy busy(this);
        return PreparedReport(*layout, source);
    }();
    showReportPreview(
        this, report, {.title = labelTitle, .printer = ui->cbPrint->currentText()},
        listener(source, {.codeFile = m_state.codeTable.fileName(), .layout = "SSCC"}, {}));
}
