#pragma once

#include <QWidget>

#include <memory>

class StringGrid;

namespace Ui
{
class TableSearch;
}

/// Finds rows of the code table by a part of their text, one after the other.
class TableSearch : public QWidget
{
    Q_OBJECT

public:
    explicit TableSearch(StringGrid &sgKod, QWidget *parent = nullptr);
    ~TableSearch() override;

    /// The next search begins at the first row.
    void startAnew() { m_position = 0; }

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    void found(int row);

private:
    void sbSearchClick();

    std::unique_ptr<Ui::TableSearch> ui;
    StringGrid &m_sgKod;
    int m_position = 0;
};
