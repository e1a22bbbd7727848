#include "catalogue_windows.h"

#include "catalogue_window.h"
#include "company_change.h"
#include "dialogs.h"
#include "product_window.h"
#include "program_state.h"

#include <algorithm>

CatalogueWindows::CatalogueWindows(ProgramState &state, OperatorExchange &exchange,
                                   CompanyChange &companies, QWidget *mainWindow)
    : QObject(mainWindow)
    , m_state(state)
    , m_exchange(exchange)
    , m_companies(companies)
    , m_mainWindow(mainWindow)
{
}

bool CatalogueWindows::isOffered() const
{
    return workbenchOf(m_state.group.group().key);
}

void CatalogueWindows::show()
{
    if (CatalogueWindow *shown = window())
        shown->exec();
}

void CatalogueWindows::showCopy(const QString &ean)
{
    if (ean.isEmpty()) {
        showMessage(m_mainWindow, "В ГС1 РУС отсутствует информация об SSCC-упаковках\r\nСоздать "
                                  "копию карточки товара не получится.");
        return;
    }
    CatalogueWindow *shown = window();
    if (shown && shown->NewTechKart(ean))
        shown->exec();
}

bool CatalogueWindows::mayLoseCards() const
{
    return std::all_of(m_windows.begin(), m_windows.end(),
                       [](CatalogueWindow *window) { return window->mayLoseCards(); });
}

CatalogueWindow *CatalogueWindows::window()
{
    const WorkbenchGroup *group = workbenchOf(m_state.group.group().key);
    if (!group)
        return nullptr;
    CatalogueWindow *&window = m_windows[group->key];
    if (!window) {
        window = new CatalogueWindow(m_state, m_exchange, *group, m_mainWindow);
        connect(window, &CatalogueWindow::edited, &m_companies,
                m_companies.add({.isFilled = [window] { return window->isFilled(); },
                                 .empty = [window] { window->startAnew(); },
                                 .mayBeEmptied = [window] { return window->mayLoseCards(); }}));
        connect(window, &CatalogueWindow::pictureWanted, this,
                [this, window](const QString &name, const QString &address) {
                    showProductPicture(window, m_exchange, name, address);
                });
        connect(window, &CatalogueWindow::closingAllOrdersAllowed, this,
                &CatalogueWindows::closingAllOrdersAllowed);
    }
    return window;
}
