#pragma once

#include "operator_panel.h"
#include "order_refresh.h"

#include <memory>
#include <vector>

class Busy;
class QAction;
class OrderClosing;
class OrderDownloads;

namespace Ui
{
class OrderJournalPanel;
}

/// "Работа с заказами": the journal's code orders, their status, their codes and their closing.
class OrderJournalPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit OrderJournalPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~OrderJournalPanel() override;

    void shown() override;

    /// "Получить статус заказов": reads the station's orders into the journal.
    void btnStatusClick() { askForOrders(); }
    void askForOrders();
    /// The dialog "Расширенные настройки работы с заказами".
    void sbOptionSuzClick();
    /// Whether "Закрыть все заказы" is offered. Options and catalogue settings switch it on.
    void allowClosingAll(bool allowed);

signals:
    /// Codes have been taken, so the account's balance may be another one.
    void codesTaken();
    /// The order options have been stored: whoever goes by them reads them anew.
    void optionsStored();
    /// Codes of sets have been saved to these files, for the tab "Наборы". Comes before
    /// codesWanted(), which brings those of their contents.
    void setCodesWanted(const QStringList &codeFiles);

private:
    void btnAccessClick();
    void cbStatusZakazSelect();
    void DelStringClick();
    void getCodes();
    void copyCell();
    void btnGetKodeClick();
    void btnGetKodeTwiseClick();
    void pmCloseZClick();
    void nSignZakazClick();
    void sbClozeAllZakazClick();

    QAction *menuAction(const QString &name, const QString &text, void (OrderJournalPanel::*run)());
    void showOrders();
    void showRow(int listRow);
    void showConnection();
    void FillStatusFilter();
    void nameGoods(Busy &busy);

    bool isConnected();
    std::vector<int> rowsToDownload();

    std::unique_ptr<Ui::OrderJournalPanel> ui;
    OrderDownloads *m_downloads;
    OrderClosing *m_closing;
    QAction *m_getCodes;      ///< `N1`
    QAction *m_copy;          ///< `N2`
    QAction *m_closeSubOrder; ///< `pmCloseZ`
    QAction *m_deleteRow;     ///< `DelString`
    QAction *m_cancelOrder;   ///< `nSignZakaz`
    bool m_closingAll = false;
    OrderedGoods m_goods;
};
