#pragma once

#include "code_layout.h"
#include "outgoing_upd.h"
#include "xlsx.h"

#include <QObject>

class QWidget;
struct MarketplaceSheet;
struct ProgramState;

/// Opens what Wildberries and Ozon give to a seller. Reports of sales come into the code table,
/// everything else is handed on.
class MarketplaceFiles : public QObject
{
    Q_OBJECT

public:
    MarketplaceFiles(QWidget *window, ProgramState &state);

    void openWildberries(); ///< "Работа с документами от Wildberries"
    void openOzon();        ///< "Работа с документами от OZON"

    /// Takes another sheet of the workbook that was opened last.
    void takeSheet(int sheet);

signals:
    /// A report of sales names the marketplace's company, which its goods are shipped to.
    void buyerFound(const QString &inn, const QString &name);
    /// A workbook is open, and this sheet of it taken.
    void sheetsOpened(const QStringList &names, int taken);
    /// The code table holds a report of sales.
    void salesLoaded();
    /// The code table holds accepted goods, which go to the marketplace by an invoice.
    void actLoaded(const InvoiceShipment &shipment);
    /// The marketplace's own invoice, or one for goods that it has bought out.
    void invoiceOpened(const OutgoingUpd &invoice);

private:
    void open(TableSource marketplace);
    void openInvoice(TableSource marketplace, const QString &fileName);
    void take(int sheet);
    void takeSales(int sheet, const QString &buyerInn);
    /// Without its date nothing becomes of a document: an invoice is based on it.
    bool hasDate(const QDate &date, const QString &document, const QString &place);
    void takeNotice(const MarketplaceSheet &notice, const QList<QStringList> &rows);
    void takeAct(const MarketplaceSheet &act, const QList<QStringList> &rows);

    QWidget *m_window;
    ProgramState &m_state;
    TableSource m_marketplace = TableSource::WB;
    QString m_fileName;
    QList<Xlsx::Sheet> m_sheets;
    int m_taken = 0;
};
