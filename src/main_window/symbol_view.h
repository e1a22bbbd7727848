#pragma once

#include "data_matrix.h"

#include <QWidget>

/// Shows a text as a DataMatrix symbol, as large as fits.
class SymbolView : public QWidget
{
    Q_OBJECT

public:
    using QWidget::QWidget;

    void ShowDataMatrix(const QString &text);
    QSize sizeHint() const override { return {150, 150}; }
    const DataMatrix &symbol() const { return m_symbol; }

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    DataMatrix m_symbol;
};
