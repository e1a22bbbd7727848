#pragma once

#include "document_tab.h"

#include <memory>

class NameByInn;
struct Withdrawal;
struct WithdrawalReason;

namespace Ui
{
class WithdrawalTab;
}

/// "Вывод из оборота": withdraws goods from circulation. With a marketplace's sales report in the
/// code table it shows one sale at a time, which nobody may change.
class WithdrawalTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit WithdrawalTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~WithdrawalTab() override;

    /// Without it the buyer's name is only typed.
    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;

    /// Shows the sale in this row, if the code table holds a sales report.
    void rowChosen(int row) override;

    /// Takes back the withdrawal by GTIN with this number.
    void LK_GTIN_RECEIPT_CANCEL(const QString &documentId);

    // The steps of a marketplace's sales report, which others take: what the tab shows of them.
    void showSheets(const QStringList &names, int taken);
    void showSalesSteps(bool check, bool withdrawal);
    void showSalesProtocol(const QString &protocol);

signals:
    void sheetChosen(int sheet);
    void salesCheckWanted();
    void salesWithdrawalWanted();

private:
    void sbVivodClick();
    void sbVivodXmlClick();
    enum class WithPrices { No, Yes };
    bool CheckReceipt(WithPrices prices);
    bool agreesToPrice(bool isSent);
    bool checkImporter();
    bool checkBuyer(const WithdrawalReason &reason);
    bool checkExplanation(const WithdrawalReason &reason);
    bool checkPriceColumn();
    bool checkPrice();
    Withdrawal withdrawal() const;

    void listFields();
    void cbPrichinaChange();
    void showFields();
    void cbOKSMChange();
    void edPriceWBExit();
    void edPokINNChange();
    void showPriceColumns();
    void showValidity();

    std::unique_ptr<Ui::WithdrawalTab> ui;
    NameByInn *m_buyerName;
    QStringList m_reasons;
    QStringList m_priceColumns;
    bool m_salesReport = false;
};
