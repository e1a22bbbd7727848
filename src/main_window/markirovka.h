#pragma once

#include "code_files.h"
#include "machine_settings.h"

#include <QMainWindow>

#include <memory>

class CodeFileCommands;
class CompanyLookup;
class DocumentTab;
class HttpClient;
class QLabel;
class TNewVers;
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

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void addTabs();
    void connectTable();
    void connectParticipant();
    void connectActions();
    /// What later versions bring is visible, but can't be pressed.
    void disableUnbuilt();

    /// The user came to the window, from outside or from one of its dialogs.
    void FormActivate();
    /// Which actions are offered follows from the code table and the session, here alone.
    void EnableButton();
    void showGroup();
    void showSource();

    void sgKodClick(int row);
    void showSymbol();
    void cbTailClick();
    void btnClearClick();
    void showEmptyColumns();
    void sbDelClick();
    void sbDelAllClick();
    void N11Click();
    void N12Click();
    void sbSearchClick();
    void nDubleClickClick();
    void nRusEngClick();
    void SpeedButton5Click();

    void INN_CZChange();
    QString companyName(const QString &inn);
    void BitBtn6Click();

    std::unique_ptr<Ui::TMarkirovka> ui;
    ProgramState &m_state;
    std::unique_ptr<HttpClient> m_http;
    std::unique_ptr<CompanyLookup> m_companies;
    CodeFileCommands *m_files;
    TokenKeeper *m_token;
    TNewVers *m_newVersion = nullptr;
    MachineSettings m_machine;
    QList<DocumentTab *> m_tabs;
    QLabel *m_loaded;   // status bar: what was loaded
    QLabel *m_fileName; // status bar: the loaded file
    int m_searchPosition = 0;
};
