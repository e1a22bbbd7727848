#pragma once

#include <QBitArray>
#include <QRectF>
#include <QString>

class QPainter;

/// A square Data Matrix symbol, module by module.
struct DataMatrix {
    int size = 0; ///< modules on each side; 0 when there is no symbol
    QBitArray modules;

    bool isEmpty() const { return size == 0; }
    bool isDark(int x, int y) const { return modules.testBit(y * size + x); }
};

/// The symbol of a text. One that begins with the FNC1 marker and is a marking code or an SSCC
/// becomes a GS1 symbol, anything else a plain one. There is none for an empty text, for one that
/// is too long, and for a marking code that holds a character which GS1 does not allow: such a
/// label could never be scanned.
DataMatrix encodeDataMatrix(const QString &text);

/// Draws the symbol as large as fits, with its own white background. Scanners need one module of
/// white around it; leave that to the paper, or ask for it here.
void drawDataMatrix(QPainter &painter, const QRectF &area, const DataMatrix &symbol,
                    int quietModules = 0);
