#pragma once

#include <QObject>

class CompanyLookup;
class DocumentTabs;
class OperatorExchange;
class QWidget;
class TSUZ_Form;
struct OutgoingUpd;
struct ProgramState;

/// The editor of outgoing invoices, wherever one begins: in the shipment tab, in a marketplace's
/// file, or with a document of EDO.
class InvoiceWindows : public QObject
{
    Q_OBJECT

public:
    InvoiceWindows(ProgramState &state, OperatorExchange &exchange, DocumentTabs &tabs,
                   CompanyLookup &companies, QWidget *mainWindow);

    /// Returns once the editor is closed.
    void open(OutgoingUpd document);
    /// The form lists documents of EDO; what is done with one of them happens here.
    void serve(TSUZ_Form *form);

signals:
    /// The codes of an invoice stand in the table now.
    void codesMoved();

private:
    ProgramState &m_state;
    OperatorExchange &m_exchange;
    DocumentTabs &m_tabs;
    CompanyLookup &m_companies;
    QWidget *m_mainWindow;
};
