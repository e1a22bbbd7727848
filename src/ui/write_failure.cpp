#include "write_failure.h"

#include "dialogs.h"
#include "tray.h"

#include <QDeadlineTimer>
#include <QFileInfo>
#include <QHash>
#include <QStorageInfo>

namespace
{
QString adviceFor(const QString &folder)
{
    const QFileInfo info(folder);
    if (!info.isDir())
        return "Такой папки нет, и создать её не удалось. Проверьте, подключён ли диск, или "
               "создайте папку сами";
    if (!info.isWritable())
        return "Нет прав на запись в эту папку. Разрешите запись в неё или перенесите папку туда, "
               "где у вас есть права: на рабочий стол или в документы";
    constexpr qint64 little = 1 << 20;
    if (QStorageInfo(folder).bytesAvailable() < little)
        return "На диске нет места. Удалите лишние файлы";
    return "Проверьте, не занят ли файл другой программой и разрешена ли запись в него";
}
} // namespace

void tellWriteFailure(QWidget *asking, const QString &fileName)
{
    constexpr int noticeSeconds = 10;
    static QHash<QString, QDeadlineTimer> quietUntil; // by folder
    const QString failure = "Не удалось записать файл " + fileName;
    const QString folder = QFileInfo(fileName).absolutePath();
    const auto known = quietUntil.constFind(folder);
    const bool isNew = known == quietUntil.constEnd();
    if (!isNew && !known->hasExpired())
        return; // one command often writes several times
    quietUntil.insert(folder, QDeadlineTimer(QDeadlineTimer::Forever));
    if (isNew) {
        showError(asking, failure + "\r\n\r\n" + adviceFor(folder) +
                              ".\r\n\r\nПока это не исправлено, данные в этой папке не "
                              "сохраняются");
    } else {
        Tray::instance().notice(Tray::Kind::Warning, failure, noticeSeconds);
    }
    quietUntil.insert(folder, QDeadlineTimer(noticeSeconds * 1000));
}
