#pragma once

#include "document_tab.h"
#include "utilisation_reports.h"

#include <memory>

class SentReportsPanel;

namespace Ui
{
class UtilisationTab;
}

/// "Нанесение": reports that codes have been put on goods, or that they are spoilt.
class UtilisationTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit UtilisationTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~UtilisationTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;
    void activated() override;

    void SaveUtSettings() { m_fields.store(); }

signals:
    /// The codes have been reported; what comes next is their introduction into circulation.
    void introductionWanted();

private:
    void showSending();
    ReportKind kind() const;
    void showFields();
    void cbVidSrokSelect();
    void showExpiry();

    void bbGetFiasClick();
    void sbOtchetClick();
    bool checkVetisGuid();
    QByteArray confirmedReport(ReportKind kind);

    std::unique_ptr<Ui::UtilisationTab> ui;
    SentReportsPanel *m_sentReports;
    bool m_canSend = false;
};
