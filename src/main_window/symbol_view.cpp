#include "symbol_view.h"

#include <QPainter>

void SymbolView::ShowDataMatrix(const QString &text)
{
    m_symbol = encodeDataMatrix(text);
    update();
}

void SymbolView::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    if (!m_symbol.isEmpty())
        drawDataMatrix(painter, rect(), m_symbol, 1);
}
