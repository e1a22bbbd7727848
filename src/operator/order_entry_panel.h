#pragma once

#include "operator_panel.h"

#include <QElapsedTimer>

#include <memory>

namespace Ui
{
class OrderEntryPanel;
}

struct OrderGroup;
struct OrderTerms;
struct SentOrders;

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
    std::unique_ptr<Ui::OrderEntryPanel> ui;
};
