#include "scan_splitter.h"

#include "marking_code.h"

#include <QRegularExpression>

namespace
{
constexpr std::chrono::milliseconds pauseAfterCode{50};
constexpr qsizetype longestText = 4096; // no symbol holds more; the rest is noise
} // namespace

ScanSplitter::ScanSplitter(QObject *parent)
    : QObject(parent)
{
    m_pause.setSingleShot(true);
    m_pause.setTimerType(Qt::PreciseTimer);
    m_pause.setInterval(pauseAfterCode);
    connect(&m_pause, &QTimer::timeout, this, &ScanSplitter::pauseOver);
}

void ScanSplitter::add(QByteArrayView bytes)
{
    for (const char byte : bytes) {
        if (byte == '\r' || byte == '\n')
            end(true);
        else if (m_text.size() <= longestText)
            m_text.append(byte);
    }
    // Phones may end their codes, but not what they say of their task.
    if (m_text.isEmpty() || (m_sendsLineEnds && !m_text.startsWith(taskPrefix)))
        return;
    m_lastByte.start();
    m_pause.start();
}

void ScanSplitter::discard()
{
    m_pause.stop();
    m_text.clear();
    m_sendsLineEnds = false; // the next one may be another scanner
}

void ScanSplitter::pauseOver()
{
    // Late means that the program was held up: the rest of the code may wait to be read.
    if (m_lastByte.elapsed() > pauseAfterCode.count() * 3 / 2) {
        m_lastByte.start();
        m_pause.start();
        return;
    }
    end(false);
}

void ScanSplitter::end(bool lineEnd)
{
    m_pause.stop();
    m_sendsLineEnds = m_sendsLineEnds || lineEnd;
    const QByteArray text = std::exchange(m_text, {});
    if (text.isEmpty() || text.size() > longestText)
        return;
    for (const QByteArray &code : gluedCodes(text))
        emit scanned(code, lineEnd);
}

QList<QByteArray> gluedCodes(const QByteArray &text)
{
    // GTIN and the sign of the serial number; or a message about the phone's task.
    static const QRegularExpression start("\\xE8?\\x1D?01\\d{14}21|TASK_KM_");
    const QString characters = QString::fromLatin1(text);
    QList<QByteArray> codes;
    qsizetype from = 0;
    for (auto found = start.globalMatch(characters); found.hasNext();) {
        const qsizetype next = found.next().capturedStart();
        const bool endsHere = text.sliced(from).startsWith(taskPrefix)
                                  ? next > from
                                  : next - from >= IdentifierLength;
        if (!endsHere)
            continue;
        codes << text.sliced(from, next - from);
        from = next;
    }
    codes << text.sliced(from);
    return codes;
}
