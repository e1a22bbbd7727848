#pragma once

#include "document_tab.h"

#include <memory>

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
    ~AtkTab() override;

    void showAvailability(const Availability &available) override;

private:
    void cBoxATKChange();
    void disableUnbuilt();

    std::unique_ptr<Ui::AtkTab> ui;
};
