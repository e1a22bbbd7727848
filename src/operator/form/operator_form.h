#pragma once

#include "edo_list.h"
#include "journal.h"
#include "operator_panel.h"
#include "order_table.h"

#include <functional>
#include <memory>

class AccessPanel;
class CardQueryPanel;
class CodeSearchPanel;
class EdoJournalPanel;
class EdoIdPanel;
class OrderEntryPanel;
class OrderJournalPanel;
class StationPanel;

namespace Ui
{
class TSUZ_Form;
}

/// The window of the operator's services: what signs and connects, code orders, and the queries,
/// each a panel of its own, above the journal that they share.
class TSUZ_Form : public QWidget
{
    Q_OBJECT

public:
    /// Each showing gives it the place of the parent's window.
    TSUZ_Form(ProgramState &state, OperatorExchange &exchange, QWidget *parent = nullptr);
    ~TSUZ_Form() override;

    Journal &journal() { return m_journal; }

    /// Whether "Закрыть все заказы" is offered.
    void allowClosingAll(bool allowed);

    /// Offers "Информация по CIS". The function tells about the code that is chosen in the main
    /// window's table.
    void offerCodeInformation(const std::function<void()> &show);

    /// Electronic documents have changed: their list is asked for again.
    void refreshEdoDocuments();

signals:
    /// Codes have been saved to these files, and the user wants them in the main window's table.
    void codesWanted(const QStringList &codeFiles);
    /// Codes of sets, for the tab "Наборы". Comes before codesWanted() with their contents.
    void setCodesWanted(const QStringList &codeFiles);
    /// The goods of this withdrawal by GTIN are to return into circulation.
    void gtinReturnWanted(const QString &documentId);

    // Electronic documents have windows of their own, which the main window opens.
    void edoCommandWanted(EdoCommand command, const ListedEdoDocument &document);
    void edoFileWanted();
    void invoiceWanted(const QString &xml);

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum Tab { GisMt, Suz, Edo };

    template <typename Panel>
    Panel *add(Panel *panel, Tab tab, QLayout *place);
    void FormShow();
    void showParticipant();
    void showPlace(Tab tab);
    void PageControl1Change();
    void askServices();
    void showChangedOrders();
    void showEdoTab();
    void showOrderTable();
    void fitTab();
    void showError(const QString &text);

    std::unique_ptr<Ui::TSUZ_Form> ui;
    ProgramState &m_state;
    OrderTable m_orders;
    Journal &m_journal;
    QList<OperatorPanel *> m_panels;
    AccessPanel *m_access;
    CodeSearchPanel *m_codes;
    CardQueryPanel *m_cards;
    StationPanel *m_station;
    OrderEntryPanel *m_orderEntry;
    OrderJournalPanel *m_orderJournal;
    EdoIdPanel *m_edoId;
    EdoJournalPanel *m_edoJournal;
    QString m_shownFor; ///< group and participant of the lists
    QString m_error;
    QString m_logFailure;
    bool m_ordersChanged = false;
    bool m_heightChosen = false; ///< by the user, who has moved the splitter
};
