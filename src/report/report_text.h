#pragma once

#include <QList>
#include <QString>

/// A piece of a text with variables in square brackets.
struct TextPiece {
    enum class Kind {
        Plain,
        Variable,   ///< its name
        Unanswered, ///< an expression that only a script could answer, with its brackets
    };
    Kind kind = Kind::Plain;
    QString text;
};

/// Also takes apart what only joins variables and texts: [<GTIN> + ' ' + <KM>].
QList<TextPiece> piecesOfText(const QString &text);
