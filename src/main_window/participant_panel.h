#pragma once

#include <QWidget>

#include <memory>

class CompanyLookup;
class NameByInn;
struct ProgramState;

namespace Ui
{
class ParticipantPanel;
}

/// The company that the program works for, above the code table: product group, INN and name.
///
/// An INN that is being typed takes over when the user leaves the field or gives a command, so that
/// no company comes in between and none changes while something is done for it.
class ParticipantPanel : public QWidget
{
    Q_OBJECT

public:
    ParticipantPanel(ProgramState &state, CompanyLookup &companies, QWidget *parent = nullptr);
    ~ParticipantPanel() override;

    void focusInn();
    /// For the next start.
    void store();

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void INN_CZChange();
    void BitBtn6Click() { lookUpName(); }
    void lookUpName();
    void INN_CZExit();
    void endTyping();
    void showParticipant();
    void showSignIn();

    std::unique_ptr<Ui::ParticipantPanel> ui;
    ProgramState &m_state;
    CompanyLookup &m_companies;
    NameByInn *m_name;
    bool m_isTyping = false;
};
