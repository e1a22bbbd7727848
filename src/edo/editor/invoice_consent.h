#pragma once

#include "invoice_number.h"
#include "outgoing_upd.h"

class InvoiceHeader;
class OperatorExchange;
class QWidget;
struct CodeFitness;
struct ProgramState;
struct SignQuestion;

/// What the user has to agree to before an invoice is signed or saved: what looks wrong in it, its
/// number, codes that have gone before, and who signs.
class InvoiceConsent
{
public:
    struct Given {
        UpdSigner signer = {};
        bool sendsAtOnce = false; ///< else it is only stored
    };

    InvoiceConsent(QWidget &window, OperatorExchange &exchange, InvoiceHeader &header,
                   OutgoingUpd::Source source);

    /// Nothing when he has thought better of it.
    std::optional<Given> ask(const UpdDocument &document, const SignQuestion &question);

    /// The user wants this number, though an invoice has had it.
    void allowNumber(const QString &number) { m_agreedNumber = number; }
    /// The invoice exists, so that the number is its own.
    void keepNumber() { m_number.keep(); }
    /// Another invoice can have it, unless it is kept.
    void releaseNumber() { m_number.release(); }

private:
    CodeFitness fitness() const;
    bool hasNoDoubts(const UpdDocument &document);
    /// Another copy of the program may have used the number while this invoice was edited.
    bool claimNumber(const QString &number);
    std::optional<Given> askSigner(const UpdDocument &document, SignQuestion question);

    QWidget *m_window;
    OperatorExchange &m_exchange;
    ProgramState &m_state;
    InvoiceHeader &m_header;
    const OutgoingUpd::Source m_source;
    ClaimedInvoiceNumber m_number;
    QString m_agreedNumber;
};
