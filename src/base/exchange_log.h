#pragma once

#include <QObject>
#include <QString>

/// The log "GridLog.txt" of what the program and the services said to each other.
///
/// It never stops an exchange: when it cannot be written it says so once and switches itself off.
class ExchangeLog : public QObject
{
    Q_OBJECT

public:
    /// On from the start when the file exists.
    explicit ExchangeLog(QString fileName, QObject *parent = nullptr);

    /// "Сохранять протокол обмена"
    bool isEnabled() const { return m_enabled; }
    void setEnabled(bool enabled) { m_enabled = enabled && !m_broken; }

    bool fileExists() const;

    /// Appends an entry: date, arrow, text, a rule and an empty line.
    void printlog(const QString &text, bool isRequest);

signals:
    /// The log could not be written; the text is for the user. An exchange may be under way, so it
    /// is shown where nobody has to answer.
    void failed(const QString &text);

private:
    QString m_fileName;
    bool m_enabled = false;
    bool m_broken = false;
};
