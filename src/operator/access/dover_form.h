#pragma once

#include "exchange_setup.h"

#include <QDialog>

#include <memory>

namespace Ui
{
class TDoverForm;
}

/// Asks for which organisation the user wants to work: one of those offered, or, when there are
/// none, one whose INN he types.
class TDoverForm : public QDialog
{
    Q_OBJECT

public:
    /// Chosen at first is the organisation with this INN, else the first one.
    TDoverForm(const QList<GrantingOrganisation> &offered, const QString &inn,
               QWidget *parent = nullptr);
    ~TDoverForm() override;

    /// Of the organisation, once the dialog has been accepted.
    const QString &inn() const { return m_inn; }

private:
    void Button1Click() { takeCompany(); }
    void takeCompany();

    std::unique_ptr<Ui::TDoverForm> ui;
    QList<GrantingOrganisation> m_offered;
    QString m_inn;
};
