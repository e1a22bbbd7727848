#include "support_services.h"

#include "busy.h"
#include "card_table_pane.h"
#include "card_workbooks.h"
#include "dialogs.h"
#include "order_check.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"
#include "workbench_settings.h"

#include <QDir>

using namespace CardFields;

SupportServices::SupportServices(QWidget &window, ProgramState &state, const WorkbenchGroup &group,
                                 CardTablePane &pane, const WorkbenchSettings &settings)
    : m_window(window)
    , m_state(state)
    , m_group(group)
    , m_pane(pane)
    , m_settings(settings)
{
}

void SupportServices::sbCheckClick()
{
    CardTable &table = m_pane.table();
    QVector<CatalogueCard> cards = table.cards();
    if (cards.isEmpty())
        return;
    OrderCheck check;
    {
        const Busy busy(&m_window);
        check = checkOrder(cards, m_group, productGroupOf(m_group), m_settings.naming);
        table.showComposed(cards);
        table.setUnsaved(true);
    }
    m_pane.refresh();
    for (const OrderCheck::Finding &finding : check.findings) {
        const QString fileName = m_state.folder.file(finding.fileName);
        const bool isListed =
            finding.fileName.isEmpty() ||
            writeWholeFile(fileName, toWindows1251(finding.values.join("\r\n") + "\r\n"));
        showMessage(&m_window,
                    finding.message +
                        (isListed ? QString() : "\r\nНе удалось записать файл " + fileName));
    }
    if (check.isReady)
        showMessage(&m_window, "Сохраните таблицу для последующей работы");
}

void SupportServices::sbXlsClick()
{
    const QString folder = m_state.folder.path();
    const QVector<CatalogueCard> &cards = m_pane.table().cards();
    for (const QString &heading : m_group.uploadHeadings) {
        const bool occurs = std::any_of(cards.begin(), cards.end(), [&](const CatalogueCard &card) {
            return card[Heading] == heading;
        });
        if (!occurs)
            continue;
        const QString fileName = QDir(folder).filePath(uploadFileName(heading));
        if (!writeUploadWorkbook(folder, heading, cards, m_group)) {
            showError(&m_window, "Не удалось сохранить файл " + fileName);
            return;
        }
        showMessage(&m_window, "Шаблон успешно сохранен в файл " + fileName);
    }
}
