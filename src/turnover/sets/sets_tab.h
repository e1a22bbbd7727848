#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class SetsTab;
}

/// "Наборы": puts goods together into sets.
class SetsTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit SetsTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~SetsTab() override;

private:
    void N18Click();
    void showMenu();
    void showCurrentRow();
    void disableUnbuilt();

    std::unique_ptr<Ui::SetsTab> ui;
};
