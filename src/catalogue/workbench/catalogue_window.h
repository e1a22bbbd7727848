#pragma once

#include "card_table.h"
#include "sent_cards.h"
#include "support_services.h"
#include "workbench_settings.h"

#include <QDialog>

#include <memory>

class CardEditor;
class CardRequests;
class CardSending;
class CardTablePane;
class CompanyCards;
class RowEditing;
class SettingsPage;
struct ProgramState;

namespace Ui
{
class CatalogueWindow;
}

/// "Национальный каталог": the participant's product cards, from the first field to publication.
/// One window for every product group, each with its own description.
class CatalogueWindow : public QDialog
{
    Q_OBJECT

public:
    CatalogueWindow(ProgramState &state, OperatorExchange &exchange, const WorkbenchGroup &group,
                    QWidget *parent = nullptr);
    ~CatalogueWindow() override;

    CatalogueClient &client() { return m_client; }

    /// Prepares a technical card with what another producer says of his goods. False when the
    /// catalogue doesn't tell; the user knows why.
    bool NewTechKart(const QString &gtin);

    /// Whether the program may close: composed cards that stand nowhere else can be saved first.
    bool mayLoseCards();
    /// Whether there are composed cards in the table, or any in the fields. What the catalogue
    /// lists can be asked for again.
    bool isFilled() const;
    /// Empties both, as for a company whose cards they aren't.
    void startAnew();

signals:
    /// Of the goods in the fields; the address is the catalogue's.
    void pictureWanted(const QString &name, const QString &address);
    /// Support staff have the user type his INN for the API key: it lets him close all his orders.
    void closingAllOrdersAllowed();
    /// Cards were opened, typed or sent.
    void edited();

protected:
    void showEvent(QShowEvent *event) override;

private:
    void placeParts();
    void connectButtons();
    void connectEditor();
    void connectTable();

    void shown();
    void followCompany();
    void tellOfCards();

    void sendOneCard(bool moderation);
    void chooseCustomsCode();
    void showTable();
    void showWhetherEdited();
    void showRow();
    void sbSignAllClick();

    void loadSettings();
    void sbSettingsGSClick();
    void sbSaveGSClick();

    std::unique_ptr<Ui::CatalogueWindow> ui;
    ProgramState &m_state;
    const WorkbenchGroup &m_group;
    CatalogueClient m_client;
    SentCards m_sentCards;
    CardEditor *m_editor;
    CardTablePane *m_pane;
    CardTable &m_table; ///< of the pane
    WorkbenchSettings m_settings;
    SupportServices m_support;
    SettingsPage *m_settingsPage;
    int m_settingsTab;
    CardSending *m_sending;
    CardRequests *m_requests;
    RowEditing *m_rows;
    std::unique_ptr<CompanyCards> m_companyCards;
    QString m_workedFor; ///< INN of the company for which the cards were opened, typed or sent last
    std::optional<QDate> m_listedUntil; ///< when not today; for as long as the program runs
};
