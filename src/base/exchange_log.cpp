/*
 * Appends exchange entries to a file in Windows-1251 and opens it anew for each one, until the
 * first failed write silences the object for good.
 */
#include "exchange_log.h"

#include "dates.h"
#include "text.h"

#include <QFile>

ExchangeLog::ExchangeLog(QString fileName, QObject *parent)
    : QObject(parent)
    , m_fileName(std::move(fileName))
    , m_enabled(fileExists())
{
}

bool ExchangeLog::fileExists() const
{
    return QFile::exists(m_fileName);
}

void ExchangeLog::printlog(const QString &text, bool isRequest)
{
    // Nothing resets m_broken, so failed() is emitted at most once.
    if (m_broken)
        return;

    const QString entry = now().toString("dd.MM.yyyy  hh:mm:ss") + (isRequest ? " --> " : " <-- ") +
                          text + "\r\n" + QString(33, isRequest ? u'=' : u'-') + "\r\n\r\n";
    const QByteArray bytes = toWindows1251(entry);

    // Closed after every entry, so that other programs can read it at any time.
    QFile file(m_fileName);
    // flush() counts too, since write() may only fill the buffer and a full disk shows up here.
    if (file.open(QIODevice::WriteOnly | QIODevice::Append) && file.write(bytes) == bytes.size() &&
        file.flush())
        return;

    m_broken = true;
    m_enabled = false;
    emit failed("Протокол обмена не записан и отключён до перезапуска программы: " +
                file.errorString());
}
