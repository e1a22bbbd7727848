#pragma once

#include "outgoing_upd.h"

#include <QObject>

#include <functional>

class FirstClick;
class OperatorExchange;
class PartyFields;
class QWidget;
struct MarketplaceBuyer;
struct ProgramState;

namespace Ui
{
class TEDO_OutForm;
}

/// What stands above the lines of an invoice: its number, what kind of document it is, who sells
/// and who buys.
class InvoiceHeader : public QObject
{
    Q_OBJECT

public:
    InvoiceHeader(Ui::TEDO_OutForm &fields, OperatorExchange &exchange, const OutgoingUpd &opened,
                  QWidget &window);

    void showShipment();
    void show(const UpdDocument &document);
    /// What the settings don't know of the parties, the services do. The user types on meanwhile.
    void completeParties(const std::function<void(const std::function<void()> &change)> &unasked);
    /// Asks, waiting, for what a document can't go without; from now on nothing comes up by itself.
    void awaitParties();
    void presetForBuyer();
    void presetForMarketplace();

    /// Completes what a document needs to know of both parties, and keeps it for the next one.
    /// False when the user wants to see to an address first.
    bool settleParties();

    void fill(UpdDocument &document) const;
    /// The next invoice begins with what the user has chosen here.
    void keepChoices() const;

    /// What can be changed depends on where the document comes from and where it is by now.
    void showAccess(bool isDraft, bool isStored);

    PartyFields &seller() const { return *m_seller; }
    PartyFields &buyer() const { return *m_buyer; }

    /// Comes to the number; what the user types takes its place.
    void editNumber();

    /// Asks a service, and tells the user why it doesn't know.
    void ask(const std::function<QString()> &question);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    UpdFormat format() const;
    const MarketplaceBuyer *marketplace() const;
    void showAccess();
    bool hasAddress(PartyFields &party, const QString &question);
    void cbFormatSFChange();
    void cbVidDocChange();
    void forgetFaults();
    void cbReasonVibSelect();
    void rgWClick();

    Ui::TEDO_OutForm *ui;
    ProgramState &m_state;
    const OutgoingUpd &m_opened;
    QWidget *m_window;
    PartyFields *m_seller;
    PartyFields *m_buyer;
    FirstClick *m_numberClick;
    bool m_isDraft = true;
    bool m_isStored = false;
};
