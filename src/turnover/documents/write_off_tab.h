#pragma once

#include "document_tab.h"

#include <memory>

struct WriteOff;

namespace Ui
{
class WriteOffTab;
}

/// "Списание": writes codes off.
class WriteOffTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit WriteOffTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~WriteOffTab() override;

    void showAvailability(const Availability &available) override;

private:
    void sbKillClick();
    bool CheckKill();
    bool offerStatusCheck();
    WriteOff writeOff() const;

    void cbRanoClick();
    void cbVidAktSelect();

    std::unique_ptr<Ui::WriteOffTab> ui;
};
