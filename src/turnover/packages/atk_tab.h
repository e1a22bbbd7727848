/*
 * Declares the tab for work with ATKs, whose handlers read the form anew at each action and share
 * one set of checks.
 */
#pragma once

#include "document_tab.h"

#include <memory>

struct AtkChange;
class ShownContents;

namespace Ui
{
class AtkTab;
}

/// "АТК": aggregated customs codes.
class AtkTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit AtkTab(const DocumentParts &parts, QWidget *parent = nullptr);
    // Defined in the .cpp, where Ui::AtkTab is complete, as unique_ptr needs to delete it.
    ~AtkTab() override;

    void showAvailability(const Availability &available) override;

private:
    void btnATKClick();
    void sbATK_XMLClick();
    void sbAtkGetClick();
    void cBoxATKChange();
    void cbATK_AChange();

    bool CheckAtkInput();
    bool hasCodes();
    AtkChange change() const;

    std::unique_ptr<Ui::AtkTab> ui;
    ShownContents *m_contents;
};
