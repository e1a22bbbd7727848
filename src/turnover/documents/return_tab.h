#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class ReturnTab;
}

/// "Возврат в оборот": returns goods into circulation.
class ReturnTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit ReturnTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~ReturnTab() override;

    void showAvailability(const Availability &available) override;

private:
    void cbTipDokReturnChange();
    void showFields();
    void disableUnbuilt();

    std::unique_ptr<Ui::ReturnTab> ui;
};
