#pragma once

#include "code_table.h"
#include "string_grid.h"

#include <QElapsedTimer>

/// Shows the code table. Its columns fit themselves to what the table holds, and those without a
/// text are hidden; a width that the user has given stays until the columns change.
class CodeGrid : public StringGrid
{
    Q_OBJECT

public:
    explicit CodeGrid(QWidget *parent = nullptr);

    void setTable(CodeTable &table);

    /// Whether check parts are to be seen where the table has them.
    void showCheckParts(bool shown);

protected:
    void changeEvent(QEvent *event) override;

private:
    void columnsChanged();
    void fitLater();
    void fit();
    void fitCells(int row, int firstColumn, int lastColumn);
    bool isWanted(int column) const;

    CodeTable *m_table = nullptr;
    QList<int> m_fitted; ///< the widths given here, by which those of the user are told apart
    bool m_showsCheckParts = true;
    bool m_hasNewColumns = true;
    bool m_isFitAwaited = false;
    QElapsedTimer m_sinceFit;
    qint64 m_pause = 0; ///< milliseconds until the next fit
};
