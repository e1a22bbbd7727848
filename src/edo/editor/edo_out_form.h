#pragma once

#include "invoice_number.h"
#include "outgoing_upd.h"
#include "upd_line_model.h"

#include <QDialog>

#include <functional>
#include <memory>

class OperatorExchange;
class InvoiceHeader;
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
    void showAccess();
    void showTotals();
    void fitColumns();
    void sbPriceClick();
    void N1Click() { editProductCard(); }
    void editProductCard();
    void sbSkanEDOClick();

    // Where the document goes.
    bool isStored() const { return !m_id.isEmpty(); }
    bool CheckUPD();
    void showFault(const UpdFault &fault);
    /// Asks about what looks wrong, before anything is signed.
    bool hasNoDoubts();
    CodeFitness fitness() const;
    /// False when nothing is to be sent after it.
    bool passesOzonCheck();
    void tellShipment();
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
    QByteArray content() const;

    std::unique_ptr<Ui::TEDO_OutForm> ui;
    const Parts m_parts;
    ProgramState &m_state;
    const Source m_source;
    const OutgoingUpd m_opened;
    UpdLineModel m_lines;
    std::unique_ptr<InvoiceHeader> m_header;
    ClaimedInvoiceNumber m_number;
    QString m_agreedNumber; ///< that the user wants, though an invoice has had it
    QByteArray m_file;      ///< that the marketplace supplied
    UpdDocument m_document; ///< as it was read; the fields hold what may have changed
    UpdDocument m_held;     ///< what EDO Lite should hold
    QString m_id;           ///< in EDO Lite; empty as long as it isn't there
    QString m_status;
    QByteArray m_unchanged; ///< content() as it was loaded, stored or saved
    /// What was uploaded: a document that is read back has neither GTINs nor prices with VAT.
    QVector<UpdLine> m_sentLines;
};
