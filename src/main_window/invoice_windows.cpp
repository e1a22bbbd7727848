#include "invoice_windows.h"

#include "document_tabs.h"
#include "edo_documents.h"
#include "edo_out_form.h"
#include "gtin_form.h"
#include "operator_exchange.h"
#include "operator_form.h"
#include "shipment_tab.h"

#include <QApplication>

InvoiceWindows::InvoiceWindows(ProgramState &state, OperatorExchange &exchange, DocumentTabs &tabs,
                               CompanyLookup &companies, QWidget *mainWindow)
    : QObject(mainWindow)
    , m_state(state)
    , m_exchange(exchange)
    , m_tabs(tabs)
    , m_companies(companies)
    , m_mainWindow(mainWindow)
{
}

void InvoiceWindows::open(OutgoingUpd document)
{
    ShipmentTab *tab = m_tabs.shipment();
    if (document.shipment.number.isEmpty()) // it doesn't begin in the shipment tab
        document.shipment.number = tab->number();
    const auto editCard = [this](QWidget *asking, const QString &gtin) {
        TGtin_Frm(m_state, m_companies, asking, gtin).exec();
    };
    QWidget *asking = QApplication::activeWindow() ? QApplication::activeWindow() : m_mainWindow;
    TEDO_OutForm editor({m_exchange, editCard}, document, asking);
    connect(&editor, &TEDO_OutForm::numberUsed, tab, &ShipmentTab::numberUsed);
    connect(&editor, &TEDO_OutForm::codesTried, tab, &ShipmentTab::invoiceTried);
    connect(&editor, &TEDO_OutForm::shipmentWanted, tab,
            [this, tab](const InvoiceShipment &shipment) {
                tab->showShipment(shipment);
                m_tabs.setCurrentWidget(tab);
            });
    connect(&editor, &TEDO_OutForm::codesMoved, this, &InvoiceWindows::codesMoved);
    editor.exec();
}

void InvoiceWindows::serve(TSUZ_Form *form)
{
    auto *documents = new EdoDocuments(m_exchange, this);
    connect(form, &TSUZ_Form::edoCommandWanted, documents,
            [=](EdoCommand command, const ListedEdoDocument &document) {
                documents->run(form, command, document);
            });
    connect(form, &TSUZ_Form::edoFileWanted, documents, [=] { documents->openFile(form); });
    connect(form, &TSUZ_Form::invoiceWanted, documents,
            [=](const QString &xml) { documents->view(form, xml); });
    connect(documents, &EdoDocuments::documentChanged, form, &TSUZ_Form::refreshEdoDocuments);
    connect(documents, &EdoDocuments::editorWanted, this, &InvoiceWindows::open);
    connect(documents, &EdoDocuments::codesMoved, this, &InvoiceWindows::codesMoved);
}
