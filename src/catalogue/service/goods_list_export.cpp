/*
 * Merges catalogue cards into the goods list file: rows with a known GTIN are replaced, others are
 * appended, and the whole list is written back under fresh titles. The lock lives until the
 * function returns, so reading and writing form one step for other copies of the program. An empty
 * result means success.
 */
#include "goods_list_export.h"

#include "goods_line.h"
#include "goods_list.h"
#include "gtin_list.h"
#include "locked_folder.h"
#include "program_state.h"

#include <QFileInfo>
#include <QHash>

using namespace CardFields;

QString exportToGoodsList(ProgramState &state, const QVector<CatalogueCard> &cards,
                          const WorkbenchGroup &group)
{
    const QString inn = state.participant.inn();
    const QString fileName = gtinListFile(state);
    const LockedFolder lock(fileName); // another copy may add its cards just now
    std::vector<GridModel::Row> rows = readGtinList(fileName);
    // An unreadable list must not be replaced by these few cards.
    if (rows.empty() && QFileInfo(fileName).size() > 0)
        return "Не удалось прочитать список товаров " + fileName + ". Карточки в него не добавлены";
    if (!rows.empty())
        rows.erase(rows.begin()); // the titles

    // Row numbers by GTIN, which stands in column 1 behind the leading "0".
    QHash<QString, std::size_t> places;
    for (std::size_t i = 0; i < rows.size(); ++i)
        places.insert(rows[i].value(1), i);
    for (const CatalogueCard &card : cards) {
        if (card.unread || card[Gtin].trimmed().isEmpty())
            continue;
        const GridModel::Row row = QStringList{"0"} + goodsLine(group, card, inn);
        const QString gtin = row.at(1);
        const auto known = places.constFind(gtin);
        if (known != places.constEnd()) {
            rows[*known] = row;
            continue;
        }
        // Noted before push_back, while size() is still the new row's index. A later card with the
        // same GTIN then replaces this row.
        places.insert(gtin, rows.size());
        rows.push_back(row);
    }
    if (!writeGtinList(fileName, goodsTitles(productGroupOf(group)), rows))
        return "Не удалось сохранить список товаров " + fileName;
    return {};
}
