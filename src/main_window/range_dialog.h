#pragma once

#include <QDialog>

#include <memory>

namespace Ui
{
class TDiapazon_frm;
}

/// Asks from which number to which one codes are to be deleted.
class TDiapazon_frm : public QDialog
{
    Q_OBJECT

public:
    /// Offers the numbers from the first to the last. The lowest and the last are those there are.
    TDiapazon_frm(int lowest, int first, int last, QWidget *parent);
    ~TDiapazon_frm() override;

    // The range chosen, once the dialog has been accepted.
    int RangeFirst() const { return m_first; }
    int RangeLast() const { return m_last; }

private:
    void BitBtn2Click() { takeRange(); }
    void takeRange();

    std::unique_ptr<Ui::TDiapazon_frm> ui;
    int m_lowest;
    int m_first;
    int m_last;
};
