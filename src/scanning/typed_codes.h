#pragma once

#include <QObject>
#include <QPointer>
#include <QStringList>
#include <QTimer>

class QKeyEvent;
class QLineEdit;
class QWidget;

/// Takes the codes of scanners that type, while their entry field can be seen.
///
/// A code is typed into the field and closed with Enter. Codes that come while the program is busy
/// or shows a message are taken all the same: they neither get lost nor press the message's button.
class TypedCodes : public QObject
{
    Q_OBJECT

public:
    explicit TypedCodes(QLineEdit *field);

    /// Tells of the codes that are complete but not told yet.
    void finish();

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    void scanned(const QString &text);

private:
    bool typedWithAlt(QWidget *watched, const QKeyEvent &key);
    bool typedIntoField(const QKeyEvent &key);
    bool typedElsewhere(const QKeyEvent &key);
    void take(const QString &text);
    void typingStopped();

    QPointer<QLineEdit> m_field;
    QString m_altDigits; ///< of a character that is typed as its number
    QString m_elsewhere; ///< of a code that is being typed where it doesn't belong
    QStringList m_typed; ///< complete codes
    QTimer m_betweenCodes;
    QTimer m_withoutEnter;
};

/// The text as it would be, had the keyboard not been set to Russian.
QString typedInEnglish(QString text);
