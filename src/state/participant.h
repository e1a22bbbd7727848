#pragma once

#include <QObject>
#include <QString>

class Settings;

/// The company that the program works for: the fields "ИНН участника" and the name beside it.
///
/// What belongs to a company stands in the settings under its INN. Whoever shows or holds such a
/// value follows anotherCompany().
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
    /// The last complete INN; "" before the first one.
    const QString &company() const { return m_company; }

    /// A complete INN takes over at once, with all that is kept for it.
    void setInn(const QString &inn);
    /// The same for the INN of a sign-in, which counts whatever its digits are.
    void workFor(const QString &inn);
    void setUserName(const QString &name);
    /// What questions call the company with this INN: «ООО "Шина"», or by its INN.
    QString nameOf(const QString &inn) const;
    /// For whom something is about to be signed: "за ООО "Шина", ИНН 7700000016". Nobody needs to
    /// be told, and it is "", while a single company works here.
    QString signedFor() const;

    /// Keeps the name for the next start.
    void store();

    /// Who signs for the company: surname, name and patronymic, as the settings hold them.
    QString person() const;
    void setPerson(const QString &name);

    /// A document can't go without the right INN: the window that has the field shows it.
    void askForInn() { emit innWanted(); }

signals:
    void changed();
    /// Another company works now, and the session and the station are its own. "" before the first
    /// one.
    void anotherCompany(const QString &before);
    void innWanted();

private:
    Settings &m_settings;
    QString m_inn;
    QString m_company;
    QString m_userName;
};
