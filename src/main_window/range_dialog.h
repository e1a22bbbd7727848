#pragma once

#include <QDialog>

#include <memory>

namespace Ui
{
class TDiapazon_frm;
}

/// Asks from which row to which rows are to be deleted.
class TDiapazon_frm : public QDialog
{
    Q_OBJECT

public:
    /// The range that is offered; its end is the last row there is.
    TDiapazon_frm(int first, int last, QWidget *parent);
    ~TDiapazon_frm() override;

    // The range chosen, once the dialog has been accepted. Rows count from 1.
    int RangeFirst() const { return m_first; }
    int RangeLast() const { return m_last; }

private:
    void BitBtn2Click();

    std::unique_ptr<Ui::TDiapazon_frm> ui;
    int m_first;
    int m_last;
};
