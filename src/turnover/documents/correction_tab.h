#pragma once

#include "document_tab.h"

#include <memory>

namespace Ui
{
class CorrectionTab;
}
struct Correction;

/// "Корректировка": corrects what the operator knows about codes.
class CorrectionTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit CorrectionTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~CorrectionTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;
    void takeCustomsCode(const CustomsCode &code) override;

private:
    void sbAddSertClick();
    int permitRow(const QString &number) const; ///< -1 when it isn't in the table
    void addPermit(const QString &number, const QString &date);
    bool checkDates();
    void AddSertKorr();
    void sbDelSgrClick();

    Correction correction() const;
    bool CheckKorrekt();
    void cbCisChangeClick();

    std::unique_ptr<Ui::CorrectionTab> ui;
    const ProductGroup *m_group = nullptr; ///< whose lists are shown
};
