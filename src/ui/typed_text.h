#pragma once

#include <QValidator>

class QLineEdit;

/// Puts right what somebody types or pastes into a line, before anybody hears of it. What the
/// program shows there stays as it is.
class TypedText : public QValidator
{
    Q_OBJECT

public:
    explicit TypedText(QLineEdit *field);

    State validate(QString &text, int &cursor) const override;

protected:
    /// What of the text stays.
    virtual QString taken(const QString &typed) const = 0;

    QLineEdit *m_field;
};

/// Without line ends, tabs and what can't be seen: pages, letters and workbooks copy them along,
/// and they would go into documents. The GS of marking codes stays.
QString typedLine(const QString &typed);

/// Any line of text comes into the field, as typedLine(), where it had another way of typing
/// before.
void keepLine(QLineEdit *field);

/// The same for a field that takes columns of codes: their lines and cells stay apart.
void keepLines(QLineEdit *field);

/// Gives keepLine() to all fields that have no other way of typing. app/ installs one
/// for the whole run.
class LineTyping : public QObject
{
public:
    explicit LineTyping(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;
};
