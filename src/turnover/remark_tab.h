#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class RemarkTab;
}

/// "Перемаркировка": gives goods a new code for a lost or spoilt one.
class RemarkTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit RemarkTab(ProgramState &state, QWidget *parent = nullptr);
    ~RemarkTab() override;

private:
    std::unique_ptr<Ui::RemarkTab> ui;
};
