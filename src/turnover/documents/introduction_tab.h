#pragma once

#include "document_tab.h"

#include <memory>

struct IntroductionKind;

namespace Ui
{
class IntroductionTab;
}

/// "Ввод в оборот": introduces goods into circulation.
class IntroductionTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit IntroductionTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~IntroductionTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;

    void SaveVvodSettings();

private:
    void restoreSettings();
    const IntroductionKind &kind() const;
    void cbVvodVidChange();
    void showFields();
    void showButtons();
    void edHuChange();

    std::unique_ptr<Ui::IntroductionTab> ui;
    const ProductGroup *m_group = nullptr;
    Availability m_available;
};
