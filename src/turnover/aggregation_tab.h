#pragma once

#include "document_tab.h"

#include <functional>
#include <memory>

class SsccPanel;

namespace Ui
{
class AggregationTab;
}

/// "Формирование упаковки": packs goods into packages with codes of their own.
class AggregationTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit AggregationTab(ProgramState &state, QWidget *parent = nullptr);
    ~AggregationTab() override;

    void showAvailability(const Availability &available) override;

    /// The user came to a row of the code table: its package becomes the one to work with.
    void rowChosen(int row) override;

    /// Turns the table of packages into one of labels to print; false when the user cancelled.
    void setLabelTask(std::function<bool()> prepare) { m_prepareLabels = std::move(prepare); }

private:
    void cbAgregatChange();
    void cbTypeUpakChange();
    void cbClearSSCCClick();
    void btnSSCCRndClick();
    void sbParamKIGUClick();
    void ClearKituGrid();
    void sbStartPrintClick();

    /// The code table holds packages with their contents.
    bool hasPackageTable() const;
    void showFields();
    void disableUnbuilt();

    std::unique_ptr<Ui::AggregationTab> ui;
    SsccPanel *m_sscc;
    Availability m_available;
    std::function<bool()> m_prepareLabels;
};
