#include "code_file_commands.h"

#include "busy.h"
#include "code_export.h"
#include "convert_form.h"
#include "dialogs.h"
#include "eps_conversion.h"
#include "file_name.h"
#include "group_description.h"
#include "mixed_files.h"
#include "pdf_import.h"
#include "program_state.h"
#include "string_grid.h"
#include "unsaved_codes.h"

#include <QFileInfo>

namespace
{
void showOutcome(QWidget *window, const ExportOutcome &outcome)
{
    MessageDlgPosition(outcome.message,
                       outcome.ok ? QMessageBox::Information : QMessageBox::Critical,
                       QMessageBox::Ok, window);
}
} // namespace

CodeFileCommands::CodeFileCommands(ProgramState &state, StringGrid &grid)
    : QObject(&grid)
    , m_state(state)
    , m_grid(grid)
{
}

QWidget *CodeFileCommands::window() const
{
    return m_grid.window();
}

void CodeFileCommands::openFiles()
{
    Dialogs::FileQuestion question;
    question.title = "Файл с кодами маркировки";
    for (const CodeFileFilter &filter : codeFileFilters())
        question.filters << filter.nameFilter();
    const Dialogs::ChosenFiles chosen =
        askForFiles(window(), m_state.settings, "PathCIS", question);
    if (!chosen.names.isEmpty())
        open(chosen.names, codeFileFilters().at(chosen.filter).kind);
}

void CodeFileCommands::open(const QStringList &fileNames, CodeFileKind kind)
{
    if (fileNames.size() == 1 && QFileInfo(fileNames.first()).suffix().toLower() == "xlsx") {
        openWorkbook(fileNames.first());
        return;
    }
    load([&](const CodeProgress &progress) {
        return readMixedFiles(fileNames, kind, descriptionOf(m_state.group.group()).codeForms,
                              progress);
    });
}

void CodeFileCommands::importTable()
{
    const Dialogs::ChosenFiles chosen =
        askForFile(window(), m_state.settings, "PathReadXls",
                   {.title = "Выбор файла для печати этикеток",
                    .filters = {"Файлы для печати этикеток из Excel (*.xlsx)"}});
    if (!chosen.names.isEmpty())
        openWorkbook(chosen.names.first());
}

void CodeFileCommands::openWorkbook(const QString &fileName)
{
    load([&](const CodeProgress &) { return readCodeWorkbook(fileName); });
}

void CodeFileCommands::openTerminalFile()
{
    const Dialogs::ChosenFiles chosen =
        askForFile(window(), m_state.settings, "PathTSD",
                   {.title = "Файл выгрузки из ТСД", .filters = {"Файлы выгрузки из ТСД (*)"}});
    if (!chosen.names.isEmpty())
        load([&](const CodeProgress &) { return readTerminalFile(chosen.names.first()); });
}

void CodeFileCommands::importPdf(bool withoutCheckParts)
{
    constexpr qint64 kTakesTime = 5000000; // bytes
    constexpr qint64 kBytesPerSecond = 100000;
    const Dialogs::ChosenFiles chosen =
        askForFile(window(), m_state.settings, "PathPDF",
                   {.title = "Импорт кодов из pdf", .filters = {"PDF файлы (*.pdf)"}});
    if (chosen.names.isEmpty())
        return;
    if (const qint64 size = QFileInfo(chosen.names.first()).size(); size > kTakesTime) {
        showMessage(window(), "Наберитесь терпения. Обработка pdf файла займет приблизительно " +
                                  QString::number(size / kBytesPerSecond) + " секунд");
    }
    const PdfImportOptions options = {.examine = true, .csvWithoutCheckParts = withoutCheckParts};
    load([&](const CodeProgress &progress) {
        return importPdfFiles(chosen.names, options, progress);
    });
}

void CodeFileCommands::importManyPdf()
{
    const Dialogs::ChosenFiles chosen =
        askForFiles(window(), m_state.settings, "PathPDF",
                    {.title = "Импорт кодов из pdf", .filters = {"PDF файлы (*.pdf)"}});
    if (chosen.names.isEmpty())
        return;
    load([&](const CodeProgress &progress) { return importPdfFiles(chosen.names, {}, progress); });
}

void CodeFileCommands::convertEps()
{
    const Dialogs::ChosenFiles chosen =
        askForFiles(window(), m_state.settings, "PathEPS",
                    {.title = "Выбор файл с кодами маркировки eps",
                     .filters = {"Файлы полученные из кабинета ЧЗ (*.eps)"}});
    if (chosen.names.isEmpty())
        return;
    const QString ghostscript = findGhostscript();
    if (ghostscript.isEmpty()) {
        Dialogs::instance().message(
            window(),
            {.icon = QMessageBox::Critical,
             .title = "Предупреждение об отсутствии GhostScript",
             .text = "ОШИБКА!!!  Невозможно распознать eps!\r\n"
                     "На вашем компьютере отсутствует программа GhostScript\r\n\r\n"
                     "Установите пакет ghostscript и попробуйте преобразовать eps заново."});
        return;
    }
    CodeImport import = TConvertForm(window()).convert(chosen.names, ghostscript);
    if (import.ok())
        load([&](const CodeProgress &) { return std::move(import); });
}

void CodeFileCommands::load(const std::function<CodeImport(const CodeProgress &progress)> &read)
{
    if (!mayLoseCodes(window(), m_state))
        return;
    CodeImport import;
    {
        Busy busy(window());
        busy.allowStop("ПРЕРВАТЬ");
        const CodeProgress progress = [&busy](int done, int total) {
            busy.progress("Загрузка кодов маркировки", done, total);
            return !busy.stopRequested();
        };
        import = read(progress);
        if (import.ok()) {
            std::move(import).loadInto(m_state.codeTable);
            emit loaded();
        }
    }
    if (!import.error.isEmpty())
        showError(window(), import.error);
    else if (!import.warning.isEmpty())
        showWarning(window(), import.warning);
}

void CodeFileCommands::saveCodesAlone(bool withoutCheckParts)
{
    saveCodes(window(), m_state, withoutCheckParts);
}

void CodeFileCommands::saveTable()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        window(),
        {.title = "Сохранить таблицу в Excel",
         .fileName = checkedFileName("Описание кодов Gondavel ИНН " + m_state.participant.inn()),
         .filters = {"Таблица в формате Excel (*.xlsx)"},
         .suffix = "xlsx"});
    if (chosen.names.isEmpty())
        return;

    ExportOutcome outcome;
    {
        const Busy busy(window());
        QList<int> widths;
        for (int column = 0; column < m_state.codeTable.columns(); ++column)
            widths << m_grid.columnWidth(column);
        outcome = exportTable(m_state.codeTable, chosen.names.first(), widths);
    }
    if (outcome.ok)
        m_state.codeTable.tableSaved();
    showOutcome(window(), outcome);
}
