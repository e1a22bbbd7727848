#include "package_files.h"

#include "dates.h"
#include "dialogs.h"
#include "program_folder.h"
#include "text.h"
#include "whole_file.h"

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
