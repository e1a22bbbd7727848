#pragma once

#include <QMainWindow>

#include <memory>

class DocumentTab;
class QLabel;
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
    void openCodeFiles(const QStringList &fileNames, int filter);

private:
    void OpenFileExecute();
    void sbDelClick();
    void sbSearchClick();
    void sgKodClick(int row);
    void INN_CZChange();

    void addTabs();
    void connectActions();
    /// Which actions are offered follows from the code table and the session, here alone.
    void updateActions();
    void showTable();

    std::unique_ptr<Ui::TMarkirovka> ui;
    ProgramState &m_state;
    QList<DocumentTab *> m_tabs;
    QLabel *m_loaded;   // status bar: what was loaded
    QLabel *m_fileName; // status bar: the loaded file
    int m_searchPosition = 0;
};
