#pragma once

#include "code_table.h"
#include "document_tab.h"

#include <QTabWidget>

#include <functional>

class AggregationTab;
class CompanyChange;
class IntroductionTab;
class PrintTab;
class SetsTab;
class ShipmentTab;
class WithdrawalTab;

/// The tabs below the code table, with what one of them asks of another. What they need of the rest
/// of the program is connected by the main window.
class DocumentTabs : public QTabWidget
{
    Q_OBJECT

public:
    /// The function says whether the labels of the table may go to the printer.
    DocumentTabs(const DocumentParts &parts, std::function<bool(CodeTable::RowRange)> mayPrint,
                 QWidget *parent = nullptr);

    // Each of them can be brought to the front with setCurrentWidget().
    PrintTab *printing() const { return m_printing; }
    ShipmentTab *shipment() const { return m_shipment; }
    WithdrawalTab *withdrawal() const { return m_withdrawal; }
    SetsTab *sets() const { return m_sets; }

    // What happens in the main window is told to all tabs.
    void showAvailability(const Availability &available);
    void showGroup(const ProductGroup &group);
    void activated();
    void rowChosen(int row);
    /// A search has brought the user to this row. The tabs show what is known of it, but it isn't
    /// chosen for a document: a package that is to be broken up stays.
    void rowFound(int row);
    /// For the tab that has asked for it.
    void takeCustomsCode(const CustomsCode &code);

    /// What has been typed for a document is the company's for which that was done.
    void follow(CompanyChange &companies);

    /// Asks about what was sent and isn't accepted yet, and about sets that weren't sent. False
    /// when the user wants to stay.
    bool mayClose();

signals:
    void customsCodeWanted();

private:
    /// Names as the pages have always had, which users' support notes go by.
    template <typename Tab>
    Tab *add(const QString &name, const QString &title, Tab *tab);
    void connectSets();
    void connectPackages();

    QList<DocumentTab *> m_tabs;
    PrintTab *m_printing;
    DocumentTab *m_utilisation;
    IntroductionTab *m_introduction;
    ShipmentTab *m_shipment;
    WithdrawalTab *m_withdrawal;
    SetsTab *m_sets;
    AggregationTab *m_packages;
    DocumentTab *m_return;
    DocumentTab *m_remark;
    DocumentTab *m_correction;
};
