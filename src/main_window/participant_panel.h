#pragma once

#include <QWidget>

#include <memory>

class CompanyLookup;
struct ProgramState;

namespace Ui
{
class ParticipantPanel;
}

/// The company that the program works for, above the code table: product group, INN and name.
class ParticipantPanel : public QWidget
{
    Q_OBJECT

public:
    ParticipantPanel(ProgramState &state, CompanyLookup &companies, QWidget *parent = nullptr);
    ~ParticipantPanel() override;

    void focusInn();
    /// The company's name, or nothing.
    QString companyName(const QString &inn);
    /// For the next start.
    void store();

private:
    void INN_CZChange();
    void BitBtn6Click() { lookUpName(); }
    void lookUpName();
    void INN_CZExit();
    void showParticipant();

    std::unique_ptr<Ui::ParticipantPanel> ui;
    ProgramState &m_state;
    CompanyLookup &m_companies;
};
