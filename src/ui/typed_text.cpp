#include "typed_text.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QEvent>
#include <QLineEdit>
#include <QRegularExpression>

TypedText::TypedText(QLineEdit *field)
    : QValidator(field)
    , m_field(field)
{
    field->setValidator(this);
    // Qt takes a text that was put right for one of the program's own.
    connect(field, &QLineEdit::textEdited, this, [field] { field->setModified(true); });
}

QValidator::State TypedText::validate(QString &text, int &cursor) const
{
    if (!m_field->isUndoAvailable()) // it is the program's
        return Acceptable;
    if (const QString right = taken(text); right != text) {
        cursor = int(qMin(taken(text.left(cursor)).size(), right.size()));
        text = right;
    }
    return Acceptable;
}

QString typedLine(const QString &typed)
{
    static const QRegularExpression unseen(
        R"([\x{AD}\x{200B}-\x{200F}\x{202A}-\x{202E}\x{2060}\x{FEFF}])");
    static const QRegularExpression blanks(
        R"([\t-\r\x{85}\x{A0}\x{2007}\x{2009}\x{2028}\x{2029}\x{202F}]+)");
    QString line = typed;
    line.remove(unseen);
    // A blank that is typed at the end is followed by a word.
    return line.contains(blanks) ? line.replace(blanks, " ").trimmed() : line;
}

namespace
{
class TypedLine : public TypedText
{
public:
    using TypedText::TypedText;

private:
    QString taken(const QString &typed) const override { return typedLine(typed); }
};

class TypedColumn : public TypedText
{
public:
    using TypedText::TypedText;

private:
    QString taken(const QString &typed) const override
    {
        static const QRegularExpression lineEnd(R"(\r\n|[\n\r\x{2028}\x{2029}])");
        QStringList lines;
        for (const QString &line : typed.split(lineEnd)) {
            QStringList cells = line.split('\t');
            for (QString &cell : cells)
                cell = typedLine(cell);
            lines << cells.join('\t');
        }
        return lines.join('\n');
    }
};
} // namespace

void keepLine(QLineEdit *field)
{
    const QValidator *before = field->validator();
    new TypedLine(field);
    delete before;
}

void keepLines(QLineEdit *field)
{
    new TypedColumn(field);
}

LineTyping::LineTyping(QObject *parent)
    : QObject(parent)
{
    qApp->installEventFilter(this);
}

bool LineTyping::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::Polish)
        return false;
    auto *field = qobject_cast<QLineEdit *>(watched);
    if (field && !field->validator() && !qobject_cast<QAbstractSpinBox *>(field->parentWidget()))
        keepLine(field);
    return false;
}
