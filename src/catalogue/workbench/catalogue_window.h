#pragma once

#include "card_table.h"
#include "sent_cards.h"
#include "workbench_settings.h"

#include <QDialog>

#include <memory>

class CardEditor;
class CardSending;
class CardTablePane;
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
    const GridModel &cards() const { return m_table; }
    /// Whether there are cards in the table, or any in the fields.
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
    void shown();
    void followCompany(const QString &before);
    void loadSettings();

    // The editor
    void sbSaveGtinClick();
    void sbCorrectClick();
    void updateRow(int row, CatalogueCard card);
    void sendOneCard(bool moderation);
    void oneCardSent(const CatalogueCard &card);
    /// For a new card, or for the one in the fields.
    enum class GtinFor { Another, This };
    void sbGenerateGTINClick(GtinFor card);
    void sbMyGtinClick();
    /// What is typed and stands nowhere yet goes only when the user agrees.
    bool mayLeaveCard();
    void chooseCustomsCode();
    void fillCountry(const QString &country);
    /// Tells the user why it doesn't come.
    std::optional<CatalogueCard> readAnybodysCard(const QString &gtin);
    /// The place in the table of the card that the fields are; -1 for none.
    int editedRow() const;
    int rowWithGtin(const CatalogueCard &card) const; ///< the same for the GTIN of the card
    void followRow();

    // The table
    void showTable();
    void showWhetherEdited();
    void showGivenGtin();
    void rowChosen();
    void showRow();
    void addToSet();

    // Services that support staff ask for; their buttons are hidden.
    void sbCheckClick();
    void sbPereborClick();
    void sbXlsClick();

    // The catalogue
    CardListing readListing();
    void sbGetAllClick();
    void readAttributes(const QVector<ListedCard> &listed);
    void sbSignAllClick();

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
    SettingsPage *m_settingsPage;
    CardSending *m_sending;
    int m_settingsTab;
    WorkbenchSettings m_settings;
    QHash<QString, QStringList> m_waitingGtins; ///< that were offered to other companies, by INN
    std::optional<QDate> m_listedUntil;         ///< when not today; for as long as the program runs
};
