#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class CorrectionTab;
}

/// "Корректировка": corrects what the operator knows about codes.
class CorrectionTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit CorrectionTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~CorrectionTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;

private:
    void disableUnbuilt();
    void restorePermit();
    void SaveSertKorr(const QString &number);
    void sbAddSertClick();
    void sbDelSgrClick();

    std::unique_ptr<Ui::CorrectionTab> ui;
    const ProductGroup *m_group = nullptr; ///< whose lists are shown
};
