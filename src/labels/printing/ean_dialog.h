#pragma once

#include "label_ean.h"

#include <QDialog>

#include <memory>

struct ProgramState;

namespace Ui
{
class TEANForm;
}

/// Where the barcodes of the labels come from.
class TEANForm : public QDialog
{
    Q_OBJECT

public:
    TEANForm(ProgramState &state, const LabelEan &ean, QWidget *parent);
    ~TEANForm() override;

    /// What was saved, or what there was before.
    const LabelEan &ean() const { return m_saved; }

private:
    void sourceChosen();
    void compose();
    void edEANChange();
    void cbEanColChange();
    void SpeedButton1Click() { storeChoice(); }
    void storeChoice();
    LabelEan::Source chosenSource() const;

    std::unique_ptr<Ui::TEANForm> ui;
    ProgramState &m_state;
    LabelEan m_saved;
    const QString m_offered; ///< the next number, as it was stored then
};
