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
    explicit Participant(Settings &settings, QObject *parent = nullptr);

    /// As typed, blanks at the ends left out. May be incomplete or wrong; see isValid().
    const QString &inn() const { return m_inn; }
    const QString &userName() const { return m_userName; }
    bool isValid() const;

    void setInn(const QString &inn);
    void setUserName(const QString &name);

    /// Keeps both for the next start.
    void store();

    /// Who signs for the company: surname, name and patronymic, as the settings hold them.
    QString person() const;
    void setPerson(const QString &name);

    /// A document can't go without the right INN: the window that has the field shows it.
    void askForInn() { emit innWanted(); }

signals:
    void changed();
    void innWanted();

private:
    Settings &m_settings;
    QString m_inn;
    QString m_userName;
};
