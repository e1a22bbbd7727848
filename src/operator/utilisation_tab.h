#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class UtilisationTab;
}

/// "Нанесение": reports that codes have been put on goods, or that they are spoilt.
class UtilisationTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit UtilisationTab(ProgramState &state, QWidget *parent = nullptr);
    ~UtilisationTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;
    void activated() override;

    void LoadUtSettings();
    void SaveUtSettings();

private:
    void disableUnfinished();
    void showFields();
    void cbVidSrokSelect();
    void showExpiry();

    std::unique_ptr<Ui::UtilisationTab> ui;
    // What the product group asks for.
    bool m_expiry = false;
    bool m_fias = false;
    bool m_numbers = false;
};
