#include "report_text.h"

#include <QHash>

#include <algorithm>

namespace
{
using PieceKind = TextPiece::Kind;

bool isName(QStringView text)
{
    return !text.isEmpty() && !text.front().isDigit() &&
           std::all_of(text.begin(), text.end(), [](QChar character) {
               return character.isLetterOrNumber() || character == u'_';
           });
}

/// Some names every report answers itself. Older templates write them without "#".
PieceKind kindOf(const QString &name)
{
    static const QHash<QString, PieceKind> own = {
        {"date", PieceKind::Date},
        {"time", PieceKind::Time},
        {"page", PieceKind::PageNumber},
        {"page#", PieceKind::PageNumber},
        {"totalpages", PieceKind::PageCount},
        {"totalpages#", PieceKind::PageCount},
    };
    return own.value(name.toLower(), PieceKind::Variable);
}

/// Where the text in quotes or the bracket that opens at `from` ends, after its last character; −1
/// when it never does.
qsizetype endOfGroup(const QString &text, qsizetype from)
{
    int depth = 0;
    bool isQuoted = false;
    for (qsizetype i = from; i < text.size(); ++i) {
        const QChar character = text.at(i);
        if (character == u'\'')
            isQuoted = !isQuoted;
        else if (!isQuoted && character == u'[')
            ++depth;
        else if (!isQuoted && character == u']' && --depth == 0)
            return i + 1;
    }
    return -1;
}

/// The operands of a sum of variables and texts in quotes; none when it is anything else.
QList<TextPiece> operands(QStringView expression)
{
    QList<TextPiece> pieces;
    qsizetype from = 0;
    while (from <= expression.size()) {
        bool isQuoted = false;
        qsizetype end = from;
        while (end < expression.size() && (isQuoted || expression.at(end) != u'+')) {
            if (expression.at(end) == u'\'')
                isQuoted = !isQuoted;
            ++end;
        }
        QStringView operand = expression.sliced(from, end - from).trimmed();
        if (operand.size() >= 2 && operand.startsWith(u'\'') && operand.endsWith(u'\'')) {
            QString plain = operand.sliced(1).chopped(1).toString();
            plain.replace("''", "\n"); // a doubled quote is one; no text in quotes has line ends
            if (plain.contains(u'\''))
                return {};
            pieces << TextPiece{PieceKind::Plain, plain.replace(u'\n', u'\'')};
        } else {
            if (operand.startsWith(u'<') && operand.endsWith(u'>'))
                operand = operand.sliced(1).chopped(1).trimmed();
            const PieceKind kind = kindOf(operand.toString());
            if (kind == PieceKind::Variable && !isName(operand))
                return {};
            pieces << TextPiece{kind, operand.toString()};
        }
        from = end + 1;
    }
    return pieces;
}
} // namespace

QList<TextPiece> piecesOfText(const QString &text)
{
    QList<TextPiece> pieces;
    qsizetype from = 0;
    while (from < text.size()) {
        const qsizetype open = text.indexOf(u'[', from);
        // An apostrophe in a bracket may be one of a name, with no other to close it.
        qsizetype end = open < 0 ? -1 : endOfGroup(text, open);
        if (open >= 0 && end < 0)
            end = text.indexOf(u']', open) + 1;
        if (open < 0 || end <= 0) {
            pieces << TextPiece{PieceKind::Plain, text.sliced(from)};
            break;
        }
        if (open > from)
            pieces << TextPiece{PieceKind::Plain, text.sliced(from, open - from)};
        const QString group = text.sliced(open, end - open);
        const QList<TextPiece> answered = operands(QStringView(group).sliced(1).chopped(1));
        if (answered.isEmpty())
            pieces << TextPiece{PieceKind::Unanswered, group};
        else
            pieces << answered;
        from = end;
    }
    return pieces;
}

QStringList unansweredParts(const QString &text,
                            const std::function<bool(const QString &name)> &isKnown)
{
    QStringList parts;
    for (const TextPiece &piece : piecesOfText(text)) {
        if (piece.kind == PieceKind::Unanswered)
            parts << piece.text;
        else if (piece.kind == PieceKind::Variable && !isKnown(piece.text))
            parts << "[" + piece.text + "]";
    }
    return parts;
}
