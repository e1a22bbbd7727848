#pragma once

#include "document_tab.h"

#include <QGroupBox>

#include <memory>

namespace Ui
{
class MassPackagesPanel;
}

/// Puts the codes of the table into many packages whose codes come from files.
class MassPackagesPanel : public QGroupBox
{
    Q_OBJECT

public:
    explicit MassPackagesPanel(ProgramState &state, QWidget *parent = nullptr);
    ~MassPackagesPanel() override;

    void showAvailability(const Availability &available);

    /// Forgets the package codes and hides.
    void ClearKituGrid();

signals:
    void loaded();  ///< codes of packages that are still empty
    void divided(); ///< the code table holds packages with their contents now
    void saved();   ///< and they lie in a workbook

private:
    void sbOpenUpakClick();
    void bDivKituClick();
    void sbSaveKiguXlsClick();

    void showPackages(std::vector<QStringList> rows);
    bool saveLeftOver(int firstPackage, int firstContent);

    std::unique_ptr<Ui::MassPackagesPanel> ui;
    ProgramState &m_state;
};
