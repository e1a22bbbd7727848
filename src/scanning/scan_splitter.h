#pragma once

#include <QByteArray>
#include <QElapsedTimer>
#include <QObject>
#include <QTimer>

/// What a phone says of its task begins so.
inline constexpr QByteArrayView taskPrefix = "TASK_KM_";

/// Makes whole codes of the bytes that a scanner sends, which come in pieces or several codes at
/// once. A code ends at CR or LF. Scanners that send no line end pause instead; after the first
/// line end a pause means nothing any more.
class ScanSplitter : public QObject
{
    Q_OBJECT

public:
    explicit ScanSplitter(QObject *parent = nullptr);

    void add(QByteArrayView bytes);
    /// Nothing more will come.
    void finish() { end(false); }
    /// What has come of a code is not all of it.
    void discard();

signals:
    /// Never an empty text.
    void scanned(const QByteArray &text, bool lineEnd);

private:
    void end(bool lineEnd);
    void pauseOver();

    QByteArray m_text;
    bool m_sendsLineEnds = false;
    QTimer m_pause;
    QElapsedTimer m_lastByte;
};

/// The codes of a text in which a scanner without line ends has sent several at once. Anything else
/// comes back whole.
QList<QByteArray> gluedCodes(const QByteArray &text);
