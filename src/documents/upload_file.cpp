/*
 * Writes a finished document to a file that the user picks, proposing the given name with .xml
 * added. Cancelling the dialog ends in silence, a failed write in an error message, and both
 * return false.
 */
#include "upload_file.h"

#include "dialogs.h"
#include "file_name.h"
#include "whole_file.h"

bool saveUploadFile(QWidget *asking, const UploadFile &file, const QByteArray &document)
{
    const QString proposed = checkedFileName(file.fileName.trimmed() + ".xml");
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        asking,
        {.title = file.title, .fileName = proposed, .filters = {file.filter}, .suffix = "xml"});
    if (chosen.names.isEmpty())
        return false;
    if (!writeWholeFile(chosen.names.first(), document)) {
        showError(asking, "Ошибка создания файла");
        return false;
    }
    showMessage(asking, file.success + chosen.names.first());
    return true;
}
