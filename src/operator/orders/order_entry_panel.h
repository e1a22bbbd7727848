#pragma once

#include "operator_panel.h"
#include "order_cards.h"

#include <memory>

namespace Ui
{
class OrderEntryPanel;
}

class OrderCreation;
struct OrderFault;
struct OrderGroup;
struct OrderLine;

/// "Данные для заказа": composes the order table, by hand or from a file, and turns it into orders
/// at the code-order station.
class OrderEntryPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit OrderEntryPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~OrderEntryPanel() override;

    void shown() override;

    /// The order table with its buttons, visible while it has lines. It stands below the entry
    /// fields unless the form gives it another place.
    QWidget *pSgNew() const;

signals:
    /// The journal of orders is to be read anew: orders have been created, or codes are ready.
    void ordersChanged();

private:
    void connectEntry();
    void connectTable();

    // What the group, the release method and the code type offer
    const OrderGroup &group();
    void SetZakazLists();
    void startAnew();
    void showPayment();
    void cbMetodChange();
    void cbTipKMSelect();
    void edQuantityExit();
    void sbSearchGtinClick();

    // The order table
    void actionAddGtinZakazExecute();
    void addContents(const OrderLine &set);
    void sbOpenXlsClick();
    void loadOrder(QList<OrderLine> lines);
    void showOrder();
    void takeCards();
    void showFault(const OrderFault &fault);

    void btnZakasCreateClick();

    std::unique_ptr<Ui::OrderEntryPanel> ui;
    OrderCreation *m_creation;
    OrderCards m_cards;
};
