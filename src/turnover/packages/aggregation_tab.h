#pragma once

#include "document_tab.h"

#include <functional>
#include <memory>

class MassPackagesPanel;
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
    /// `prepareLabels` turns the table of packages into one of labels to print, and is false when
    /// the user cancelled.
    AggregationTab(const DocumentParts &parts, std::function<bool()> prepareLabels,
                   QWidget *parent = nullptr);
    ~AggregationTab() override;

    void showAvailability(const Availability &available) override;

    /// The user came to a row of the code table: its package becomes the one to work with.
    void rowChosen(int row) override;

signals:
    void ssccLabelWanted(const QString &sscc);
    void ssccLabelsWanted(const QStringList &codes);

private:
    void cbAgregatChange();
    void cbTypeUpakChange();
    void cbClearSSCCClick();
    void btnSSCCRndClick();
    void sbPrintSSCCClick();
    void sbParamKIGUClick();
    void ClearKituGrid();
    void sbStartPrintClick();

    /// The code table holds packages with their contents.
    bool hasPackageTable() const;
    void packagesFormed();
    void proposeOneDocument();
    void showFields();
    void disableUnbuilt();

    std::unique_ptr<Ui::AggregationTab> ui;
    SsccPanel *m_sscc;
    MassPackagesPanel *m_mass;
    Availability m_available;
    std::function<bool()> m_prepareLabels;
};
