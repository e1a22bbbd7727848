#pragma once

#include "document_tab.h"

#include <memory>

struct GoodsReturn;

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
    void sbReturnClick();
    void sbReturnXMLClick();
    void sbSaleClick();
    bool CheckReturn();
    GoodsReturn goodsReturn() const;

    void cbTipDokReturnChange();
    void showFields();

    std::unique_ptr<Ui::ReturnTab> ui;
};
