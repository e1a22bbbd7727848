#pragma once

#include "outgoing_upd.h"
#include "stored_invoice.h"
#include "upd_line_model.h"

#include <QDialog>

#include <functional>
#include <memory>

class InvoiceConsent;
class InvoiceHeader;
class OperatorExchange;
struct ProgramState;
struct UpdFault;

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
    /// The invoice has this number for good; the shipment tab goes on with the next one.
    void numberUsed(const QString &number);
    /// An invoice of the table's codes was to go, or to be saved for another operator. It exists,
    /// or may exist, when `isGone`.
    void codesTried(bool isGone);
    /// The document's codes stand in the code table, where the user wants to see them.
    void codesMoved();
    /// The shipment tab shall show whom this document goes to.
    void shipmentWanted(const InvoiceShipment &shipment);

private:
    using Source = OutgoingUpd::Source;

    void connectButtons();

    // What the window shows.
    void load();
    void loadNew();
    void showDocument(const UpdDocument &document);
    void changeUnasked(const std::function<void()> &change);
    void showAccess();
    void showTotals();
    void fitColumns();
    void sbPriceClick();
    void N1Click() { editProductCard(); }
    void editProductCard();
    void sbSkanEDOClick();

    // Where the document goes.
    bool CheckUPD();
    void showFault(const UpdFault &fault);
    /// False when nothing is to be sent after it.
    bool passesOzonCheck();
    void tellShipment();
    UpdDocument document() const;
    std::optional<UpdFile> makeFile(const UpdSigner &signer);
    void sbSignOUTClick();
    void sbSaveDocClick();
    QByteArray content() const;

    std::unique_ptr<Ui::TEDO_OutForm> ui;
    const Parts m_parts;
    ProgramState &m_state;
    const Source m_source;
    const OutgoingUpd m_opened;
    UpdLineModel m_lines;
    std::unique_ptr<InvoiceHeader> m_header;
    std::unique_ptr<InvoiceConsent> m_consent;
    StoredInvoice m_stored;
    QByteArray m_file;      ///< that the marketplace supplied
    UpdDocument m_document; ///< as it was read; the fields hold what may have changed
    QByteArray m_unchanged; ///< content() as it was loaded, stored or saved
};
