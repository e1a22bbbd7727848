/*
 * Asks for a label template file and loads one, telling the user when loading fails; the caller
 * still has to check for an empty result.
 */
#include "template_dialogs.h"

#include "dialogs.h"

#include <QDir>

std::optional<ReportTemplate> loadLabelTemplate(QWidget *asking, const QString &fileName)
{
    std::optional<ReportTemplate> layout = loadTemplate(fileName);
    if (!layout)
        showError(asking, "Не удалось загрузить шаблон этикетки или он имеет не правильный формат"
                          "\r\n" +
                              QDir::toNativeSeparators(fileName));
    return layout;
}

QString askForLabelTemplate(QWidget *asking, const QString &folder)
{
    // value(0) gives an empty string when the dialog returns no names.
    return Dialogs::instance()
        .openFile(
            asking,
            {.title = "Выбор файла макета этикетки", .folder = folder, .filters = {templateFilter}})
        .names.value(0);
}
