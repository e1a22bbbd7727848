#pragma once

#include "caps_lock.h"

#include <QPointer>
#include <QStringList>
#include <QTimer>

#include <functional>

class QKeyEvent;
class QLineEdit;
class QWidget;

/// Takes the codes of scanners that type, while their entry field can be seen.
///
/// A code is typed into the field and closed with Enter or Tab, or many by one Enter. Codes that
/// come while the program is busy or shows a message are taken all the same: they neither get lost
/// nor press the message's button.
class TypedCodes : public QObject
{
    Q_OBJECT

public:
    /// `arePacked` tells whether the codes of a list go into the packages of their rows.
    TypedCodes(QLineEdit *field, std::function<bool()> arePacked);

    /// Tells of the codes that are complete but not told yet.
    void finish();

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    void scanned(const QString &text);
    /// Of what was typed, nobody knows which codes it is.
    void refused(const QString &reason);

private:
    bool typedWithAlt(QWidget *watched, const QKeyEvent &key);
    bool typedIntoField(const QKeyEvent &key);
    bool typedElsewhere(const QKeyEvent &key);
    bool closesAgain(const QKeyEvent &key) const;
    void take(const QString &text);
    void typingStopped();

    const CapsLockOff m_capsLock;
    bool m_isTurnedRound = false;
    QPointer<QLineEdit> m_field;
    std::function<bool()> m_arePacked;
    QString m_altDigits; ///< of a character that is typed as its number
    QString m_elsewhere; ///< of a code that is being typed where it doesn't belong
    QStringList m_typed; ///< complete codes
    QTimer m_betweenCodes;
    QTimer m_withoutEnter;
    bool m_isLastLook = false;
};

/// The text as it would be, had the keyboard not been set to Russian.
QString typedInEnglish(QString text);

/// What a scanner may have meant by the text that it has typed: as it would be in English, and the
/// same without Caps Lock.
QStringList possibleCodes(const QString &typed);
