#pragma once

#include <QObject>
#include <QString>

class Settings;

/// The company that the program works for: the fields "ИНН участника" and the name beside it.
class Participant : public QObject
{
    Q_OBJECT

public:
    /// Starts with what the settings hold.
    explicit Participant(const Settings &settings, QObject *parent = nullptr);

    /// As typed, blanks at the ends left out. May be incomplete or wrong; see isValid().
    const QString &inn() const { return m_inn; }
    const QString &userName() const { return m_userName; }
    bool isValid() const;

    void setInn(const QString &inn);
    void setUserName(const QString &name);

    /// A document can't go without the right INN: the window that has the field shows it.
    void askForInn() { emit innWanted(); }

signals:
    void changed();
    void innWanted();

private:
    QString m_inn;
    QString m_userName;
};
