#pragma once

#include "invoice_number.h"
#include "outgoing_upd.h"
#include "upd_line_model.h"

#include <QDialog>

#include <functional>
#include <memory>

class OperatorExchange;
class PartyFields;
struct CodeFitness;
struct ProgramState;
struct SignQuestion;
struct UpdFault;
struct UpdSending;

namespace Ui
{
class TEDO_OutForm;
}

/// "УПД на отгрузку по ЭДО": an outgoing invoice, from its codes to the buyer. Made anew for each
/// document: TEDO_OutForm(parts, document, parent).exec().
class TEDO_OutForm : public QDialog
{
    Q_OBJECT

public:
    struct Parts {
        OperatorExchange &exchange;
        /// Lets the user edit the card of goods; returns once he is done.
        std::function<void(QWidget *asking, const QString &gtin)> editCard;
    };

    TEDO_OutForm(const Parts &parts, const OutgoingUpd &opened, QWidget *parent);
    ~TEDO_OutForm() override;

    void reject() override;
    void done(int result) override;

signals:
    /// The invoice has this number for good; the shipment tab goes on with the next one. Empty when
    /// somebody else has numbered it.
    void numberUsed(const QString &number);
    /// The document's codes stand in the code table, where the user wants to see them.
    void codesMoved();
    /// The shipment tab shall show whom this document goes to.
    void shipmentWanted(const InvoiceShipment &shipment);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    using Source = OutgoingUpd::Source;

    void connectFields();
    void connectLines();

    // What the window shows.
    void load();
    void loadNew();
    void showDocument(const UpdDocument &document);
    void completeParties();
    void presetForBuyer();
    void presetForMarketplace();
    void showAccess();
    void showTotals();
    void fitColumns();
    void fillRoom();

    void cbFormatSFChange();
    void cbVidDocChange();
    void cbReasonVibSelect();
    void rgWClick();
    void ask(const std::function<QString()> &question);
    void sortLines(int column);
    void sbPriceClick();
    void N1Click() { editProductCard(); }
    void editProductCard();
    void sbSkanEDOClick();

    // Where the document goes.
    bool isSupplied() const { return m_source == Source::Wildberries || m_source == Source::Ozon; }
    bool isStored() const { return !m_id.isEmpty(); }
    bool CheckUPD();
    void showFault(const UpdFault &fault);
    /// Asks about what looks wrong, before anything is signed.
    bool hasNoDoubts();
    CodeFitness fitness() const;
    bool hasAddress(PartyFields &party, const QString &question);
    enum class Checked { GoesOn, Ends };
    Checked offerOzonCheck();
    Checked checkOzonCodes();
    UpdDocument document() const;
    /// Whether the invoice can have its number: another copy of the program may have used it while
    /// this one was edited.
    bool claimNumber();
    /// Asks when its codes have gone with an invoice already.
    bool mayRepeat(const UpdDocument &document);
    std::optional<UpdFile> makeFile(const UpdSigner &signer);
    /// Nothing when the user has thought better of it; else whether he wants to send at once.
    std::optional<bool> askSigner(UpdSigner &signer, SignQuestion question);
    void sbSignOUTClick();
    void signStored();
    void showSent(const UpdSending &sending, const UpdDocument &sent);
    void sbSaveDocClick();
    void keepKinds();
    QByteArray content() const;

    std::unique_ptr<Ui::TEDO_OutForm> ui;
    const Parts m_parts;
    ProgramState &m_state;
    const Source m_source;
    const OutgoingUpd m_opened;
    UpdLineModel m_lines;
    PartyFields *m_seller;
    PartyFields *m_buyer;
    ClaimedInvoiceNumber m_number;
    QString m_agreedNumber; ///< that the user wants, though an invoice has had it
    QByteArray m_file;      ///< that the marketplace supplied
    UpdDocument m_document; ///< as it was read; the fields hold what may have changed
    UpdDocument m_held;     ///< what EDO Lite should hold
    QString m_id;           ///< in EDO Lite; empty as long as it isn't there
    QString m_status;
    QByteArray m_unchanged; ///< content() as it was loaded, stored or saved
    Qt::SortOrder m_order = Qt::DescendingOrder;
    bool m_isSorted = false;
};
