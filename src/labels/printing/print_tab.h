#pragma once

#include "document_tab.h"
#include "label_ean.h"

#include <memory>

namespace Ui
{
class PrintTab;
}

/// "Печать кодов": labels for the codes of the table.
class PrintTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit PrintTab(ProgramState &state, QWidget *parent = nullptr);
    ~PrintTab() override;

    void showAvailability(const Availability &available) override;
    void activated() override;

    void SavePrintSettings();

private:
    void restoreSettings();
    void disableUnfinished();
    void listPrinters();
    void listTemplates();
    void cbRazmChange();
    void cbNomClick();
    void cbViewClick();
    void edFirstNMBExit();
    void tableLoaded();
    void showRange();

    std::unique_ptr<Ui::PrintTab> ui;
    LabelEan m_ean;
    QStringList m_templates; // in the list of layouts; none while it offers the built-in ones
    int m_codeCount = 0;     // that the range of pages goes by
};
