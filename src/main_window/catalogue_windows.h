#pragma once

#include <QHash>
#include <QObject>

class CatalogueWindow;
class CompanyChange;
class OperatorExchange;
class QWidget;
struct ProgramState;

/// The workbenches of the national catalogue, one a product group, each made when first shown.
class CatalogueWindows : public QObject
{
    Q_OBJECT

public:
    CatalogueWindows(ProgramState &state, OperatorExchange &exchange, CompanyChange &companies,
                     QWidget *mainWindow);

    /// Whether cards of the present product group can be made here.
    bool isOffered() const;
    void show();
    /// Begins a card like the one of these goods, whoever makes them.
    void showCopy(const QString &ean);

    /// Whether the program may close: cards that stand nowhere else can be saved first.
    bool mayLoseCards() const;

signals:
    void closingAllOrdersAllowed();

private:
    CatalogueWindow *window();

    ProgramState &m_state;
    OperatorExchange &m_exchange;
    CompanyChange &m_companies;
    QWidget *m_mainWindow;
    QHash<QString, CatalogueWindow *> m_windows; ///< by the group's key
};
