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
    explicit RemarkTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~RemarkTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;

private:
    void disableUnbuilt();
    void cbReasonRemarkChange();
    void cbTnTabClick();
    void cbSertDocClick();

    void preparePreviousCodes();
    void sbOpenRemClick();
    void sbAddRemClick();
    void sbDelRemClick();
    void sbClearRemClick();
    void toNextPreviousCode();

    std::unique_ptr<Ui::RemarkTab> ui;
};
