/*
 * Declares a tab that holds its form by pointer, so that users needn't include the form.
 */
#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class WriteOffTab;
}

/// "Списание": writes codes off.
class WriteOffTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit WriteOffTab(ProgramState &state, QWidget *parent = nullptr);
    ~WriteOffTab() override;

private:
    std::unique_ptr<Ui::WriteOffTab> ui;
};
