#pragma once

#include "operator_panel.h"

#include <memory>

class TOptionSUZform;
struct DownloadReport;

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
    void btnStatusClick();
    /// The dialog "Расширенные настройки работы с заказами".
    void sbOptionSuzClick();
    /// Whether "Закрыть все заказы" is offered. Options and catalogue settings switch it on.
    void allowClosingAll(bool allowed);

signals:
    /// Codes have been taken, so the account's balance may be another one.
    void codesTaken();
    /// The order options have been stored: the entry reads its own anew.
    void optionsStored();
    /// Codes of sets have been saved to these files, for the tab "Наборы". Comes after
    /// codesWanted() with those of their contents.
    void setCodesWanted(const QStringList &codeFiles);

private:
    void btnAccessClick();
    void cbStatusZakazSelect();
    void DelStringClick();
    void N1Click();
    void N2Click();
    void btnGetKodeClick();
    void btnGetKodeTwiseClick();
    void pmCloseZClick();
    void nSignZakazClick();
    void sbClozeAllZakazClick();

    void makeMenu();
    bool isConnected();
    QString KodeFolderSUZ(QString &fileName);
    std::vector<int> rowsToDownload() const;
    void tellOutcome(const DownloadReport &report);
    void tellRestoredCodes();
    void closeAllOrders();
    void FillStatusFilter();
    void showRow(int listRow);

    std::unique_ptr<Ui::OrderJournalPanel> ui;
    std::unique_ptr<TOptionSUZform> m_options;
    QAction *m_getCodes = nullptr;      ///< `N1`
    QAction *m_copy = nullptr;          ///< `N2`
    QAction *m_closeSubOrder = nullptr; ///< `pmCloseZ`
    QAction *m_deleteRow = nullptr;     ///< `DelString`
    QAction *m_cancelOrder = nullptr;   ///< `nSignZakaz`
    bool m_closingAll = false;
    bool m_stopClosing = false;
};
