#include "package_files.h"

#include "busy.h"
#include "dates.h"
#include "dialogs.h"
#include "file_name.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"
#include "xlsx.h"

#include <QFileInfo>

QString newCodeFile(QWidget *asking, const ProgramFolder &programFolder, const QString &beginning,
                    qsizetype count)
{
    const QString folder = programFolder.subfolder("SSCC");
    if (!QFileInfo(folder).isDir()) {
        showMessage(asking, "У Вас не достаточно прав для сохранения кодов в папке с программой\r\n"
                            "Сохраните их самостоятельно в другом месте");
        return {};
    }
    return folder + "/" + beginning + "_" + QString::number(count) + "шт_" + timestampName(now()) +
           ".txt";
}

bool writeCodes(const QString &fileName, const QStringList &codes)
{
    return writeWholeFile(fileName, toWindows1251(codes.join("\r\n") + "\r\n"));
}

static bool writePackages(const CodeTable &table, const QString &fileName)
{
    const CodeLayout layout = table.layout();
    Xlsx::Sheet sheet;
    sheet.name = "Описания упаковок";
    sheet.rows.reserve(table.rows());
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts facts = factsOf(layout, table.row(row));
        sheet.rows << QStringList{facts.identifier, facts.package, facts.checkPart};
    }
    return Xlsx::write(fileName, {sheet});
}

bool savePackages(QWidget *asking, ProgramState &state)
{
    QString folder = state.settings.ReadString("Application", "PathSSCC");
    if (folder.isEmpty())
        folder = state.folder.subfolder("SSCC");
    const QString fileName =
        Dialogs::instance()
            .saveFile(asking, {.folder = folder,
                               .fileName = checkedFileName("Таблица для агрегации Gondavel ИНН " +
                                                           state.participant.inn()),
                               .filters = {"Таблица в формате Excel (*.xlsx)"},
                               .suffix = "xlsx"})
            .names.value(0);
    if (fileName.isEmpty())
        return false;
    state.settings.WriteString("Application", "PathSSCC", QFileInfo(fileName).absolutePath());

    const bool written = [&] {
        const Busy busy(asking);
        return writePackages(state.codeTable, fileName);
    }();
    if (written)
        state.codeTable.codesSaved();
    MessageDlgPosition(written ? "Таблица сохранена в файл  " + fileName
                               : "Не удалось сохранить таблицу в файл " + fileName,
                       written ? QMessageBox::Information : QMessageBox::Critical, QMessageBox::Ok,
                       asking);
    return written;
}
