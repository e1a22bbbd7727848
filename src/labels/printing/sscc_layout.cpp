/*
 * Finds and loads the layout for package labels from the program folder. When the file is missing,
 * the user may have the built-in copy written there first, and loading then goes on with it.
 */
#include "sscc_layout.h"

#include "dialogs.h"
#include "program_folder.h"
#include "whole_file.h"

#include <QFile>

/// False when the user does not want the file, or it can't be written.
static bool CheckSSCC(QWidget *asking, const QString &fileName)
{
    const auto answer = Dialogs::instance().message(
        asking, {.icon = QMessageBox::Critical,
                 .title = "Предупреждение об отсутствии макета",
                 .text = "ОШИБКА!!!  Невозможно распечатать sscc-этикетку\r\n"
                         "         так как не найден файл макета sscc.fr3\r\n\r\n"
                         "                   Хотите скачать его сейчас?",
                 .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel});
    // No, Cancel and closing the box all count as a refusal.
    if (answer != QMessageBox::Yes)
        return false;

    // Registers the compiled-in resources explicitly, which Qt needs when they are linked from a
    // static library; otherwise the ":/labels" path may not be found.
    Q_INIT_RESOURCE(layouts);
    const std::optional<QByteArray> layout = readWholeFile(":/labels/SSCC.fr3");
    if (!layout || !writeWholeFile(fileName, *layout)) {
        showError(asking, "Не удалось сохранить файл " + fileName);
        return false;
    }
    showMessage(asking, "Файл sscc.fr3 успешно сохранен в папке с программой\r\n"
                        "Попробуйте распечатать заново");
    return true;
}

std::optional<ReportTemplate> ssccLayout(QWidget *asking, const ProgramFolder &folder)
{
    const QString fileName = folder.file("SSCC.fr3");
    // The question is asked only when the file is absent, so a layout changed by the user is not
    // overwritten.
    if (!QFile::exists(fileName) && !CheckSSCC(asking, fileName))
        return std::nullopt;
    // A file that exists but can't be loaded stays in place, and the caller gets nothing after the
    // message.
    std::optional<ReportTemplate> layout = loadTemplate(fileName);
    if (!layout)
        showMessage(asking,
                    "Не удалось открыть макет SSCC-этикетки. Попробуйте его отредактировать");
    return layout;
}
