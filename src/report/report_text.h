#pragma once

#include <QList>
#include <QStringList>

#include <functional>

/// A piece of a text with variables in square brackets.
struct TextPiece {
    enum class Kind {
        Plain,
        Variable, ///< its name
        Date,     ///< of the print
        Time,
        PageNumber,
        PageCount,
        Unanswered, ///< an expression that only a script could answer, with its brackets
    };
    Kind kind = Kind::Plain;
    QString text;
};

/// Also takes apart what only joins variables and texts: [<GTIN> + ' ' + <KM>].
QList<TextPiece> piecesOfText(const QString &text);

/// The parts of a text that nothing answers, with their brackets: names not known to the function,
/// and expressions that only a script could answer.
QStringList unansweredParts(const QString &text,
                            const std::function<bool(const QString &name)> &isKnown);
