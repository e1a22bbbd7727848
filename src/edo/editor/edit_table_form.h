#pragma once

#include <QDialog>

#include <memory>

class UpdLineModel;
struct ProgramState;

namespace Ui
{
class TditTableEDOfrm;
}

/// "Редактирование данных табличной части УПД": changes prices and rates of all lines at once.
class TditTableEDOfrm : public QDialog
{
    Q_OBJECT

public:
    /// The prices of a buyout always include VAT.
    TditTableEDOfrm(ProgramState &state, UpdLineModel &lines, bool isBuyout, QWidget *parent);
    ~TditTableEDOfrm() override;

private:
    void showChoices();
    void SpeedButton1Click() { applyChanges(); }
    void applyChanges();
    void sbXlsxClick();
    void sbOpenXlsClick();

    std::unique_ptr<Ui::TditTableEDOfrm> ui;
    ProgramState &m_state;
    UpdLineModel &m_lines;
    const bool m_isBuyout;
};
