#pragma once

#include "code_files.h"
#include "code_table.h"
#include "machine_settings.h"

#include <QMainWindow>

#include <memory>

class CatalogueWindows;
class CodeFileCommands;
class CodeTableCommands;
class CompanyChange;
class CompanyLookup;
class DocumentTabs;
class InvoiceWindows;
class OperatorExchange;
class ParticipantPanel;
class QLabel;
class SymbolPanel;
class TNewVers;
class TableSearch;
class Scanners;
class TSUZ_Form;
class TokenKeeper;
struct ProgramState;

namespace Ui
{
class TMarkirovka;
}

/// The main window: the code table, the participant above it, the document tabs below it.
class TMarkirovka : public QMainWindow
{
    Q_OBJECT

public:
    explicit TMarkirovka(ProgramState &state, QWidget *parent = nullptr);
    ~TMarkirovka() override;

    /// Loads code files into the table; a message tells when they can't be.
    void openCodeFiles(const QStringList &fileNames, CodeFileKind kind);

    /// Whether the labels of the table may go to the printer; the user knows why when not.
    bool CheckKodsForPrint(CodeTable::RowRange rows);

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void addPanels();
    void addTabs();
    /// Those of the subsystems that are made when first shown.
    void addWindows();
    void connectTable();
    /// Companies that take turns don't get what was done for the other unasked.
    void connectCompanies();
    void connectActions();
    /// Product cards, and what they and other files add to the rows of the table.
    void connectGoods();
    /// What the marketplaces give to a seller, and his report of sales on the tab.
    void connectMarketplaces();

    /// The user came to the window, from outside or from one of its dialogs.
    void FormActivate();
    /// Which actions are offered follows from the code table and the session, here alone.
    void EnableButton();
    void showGroup();
    void showSource();

    void sgKodClick(int row);
    /// The customs codes of the present group; the chosen one goes to the tab that asked.
    void btnTNVEDClick();
    void showOperatorForm();
    void btnCheckClick();
    /// What the operator knows of the chosen code.
    void showInformation(QWidget *asking);
    void N11Click() { splitCodeFile(); }
    void splitCodeFile();
    void N12Click() { checkForUpdate(); }
    void checkForUpdate();

    std::unique_ptr<Ui::TMarkirovka> ui;
    ProgramState &m_state;
    std::unique_ptr<OperatorExchange> m_exchange;
    std::unique_ptr<CompanyLookup> m_companies;
    CodeFileCommands *m_files;
    CodeTableCommands *m_codes;
    ParticipantPanel *m_participant;
    TableSearch *m_search;
    SymbolPanel *m_symbol;
    Scanners *m_scanners;
    TokenKeeper *m_token;
    CompanyChange *m_companyChange = nullptr;
    CatalogueWindows *m_catalogues = nullptr;
    InvoiceWindows *m_invoices = nullptr;
    TSUZ_Form *m_operatorForm = nullptr; ///< made when first shown
    bool m_mayCloseAllOrders = false;
    TNewVers *m_newVersion = nullptr;
    MachineSettings m_machine;
    DocumentTabs *m_tabs;
    QLabel *m_loaded;   // status bar: what was loaded
    QLabel *m_fileName; // status bar: the loaded file
    QLabel *m_faults;   // status bar: wrong and repeated codes
};
