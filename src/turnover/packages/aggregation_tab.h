#pragma once

#include "document_tab.h"
#include "package_documents.h"

#include <functional>
#include <memory>

class MassPackagesPanel;
class PackageSending;
class ShownContents;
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

    /// The user came to a row of the code table: its package becomes the one to be formed or
    /// broken up.
    void rowChosen(int row) override;
    /// The package in which the row's code lies, whose label can be printed.
    void showPackageOf(int row);

    /// Tells of packages that were sent and aren't accepted; false when the user wants to stay.
    bool mayClose();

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
    void btnAgregatClick();
    void cbtnAgregatXMLClick();
    void btnSSCCGetClick();
    void cbATKChange();
    void sbManyAgrClick();
    void sbTsdAgrClick();

    /// Whether the fields and the table are right for the document.
    bool CheckAgregat();
    bool checkPackage(const PackageRule &rule);
    bool checkPackageTable(const PackageRule &rule);
    void sendAggregation();
    void afterSending() override;
    Aggregation aggregation() const;
    Reaggregation reaggregation() const;
    Disaggregation disaggregation() const;
    void packagesLoaded();

    /// The code table holds packages with their contents.
    bool hasPackageTable() const;
    void packagesFormed();
    void proposeOneDocument();
    void showFields();

    std::unique_ptr<Ui::AggregationTab> ui;
    SsccPanel *m_sscc;
    MassPackagesPanel *m_mass;
    PackageSending *m_sending;
    ShownContents *m_contents;
    Availability m_available;
    std::function<bool()> m_prepareLabels;
};
