/*
 * Takes cards through a whole publication in a simulated workbench and compares what the table
 * holds at the end with what went in. The cards are written to a workbook, opened and sent for
 * moderation; one is refused, corrected in the editor and sent again; then the cards are fetched,
 * signed and read from the table. Scripted dialogs answer the program's questions on the way. The
 * result describes the first difference, so that a test which compares it with "" shows the cause
 * when it fails.
 */
#pragma once

#include "card_workbooks.h"
#include "workbench_world.h"

#include <QComboBox>
#include <QPlainTextEdit>
#include <QTemporaryDir>

/// What the catalogue makes of the cards of a workbook on the way to publication, where one of them
/// has to be corrected: "" when all of it is as it was.
inline QString changedByPublication(QVector<CatalogueCard> cards, const WorkbenchGroup &group)
{
    using namespace CardFields;
    constexpr auto yes = QMessageBox::Ok;
    // An index into the cards, so callers have to pass at least eight of them.
    constexpr int refused = 7;
    const QString count = "Карточек: " + QString::number(cards.size());
    const QTemporaryDir folder;
    const QString file = folder.filePath("cards.xlsx");
    for (int i = 0; i < cards.size(); ++i) {
        cards[i].set(Name, "Товар " + QString::number(i));
        // Without GTINs the program offers to generate them, which the second scripted dialog
        // accepts.
        cards[i].set(Gtin, {});
    }
    cards[refused].set(Name, "Плохой");
    if (!writeCardWorkbook(file, cards, group))
        return "no workbook";
    WorkbenchWorld world(group);
    world.stand.cards.refuseNames("Плохой", "Уточните название");
    {
        const ScriptedDialogs dialogs({{"Файл", QStringList(file)},
                                       {"Сгенерировать новые для отсутствующих", yes},
                                       {count, yes},
                                       {"успешно отправлены на модерацию", yes},
                                       {"Уточните название", yes}});
        world.click("sbOpenXLSX");
        world.click("sbAllModeration");
    }
    world.choose(refused);
    // The expectation is changed together with the editor's text: the comparison at the end then
    // looks for the corrected name.
    cards[refused].set(Name, "Хороший");
    world.part<QPlainTextEdit>("mmNK")->setPlainText("Хороший");
    {
        const ScriptedDialogs dialogs(
            {{"Плохой", QMessageBox::Yes}, {"успешно", yes}, {"Статус", yes}});
        world.click("sbModerationOne");
    }
    {
        const ScriptedDialogs dialogs({{"запросить карточки из НК?", yes},
                                       {"несохранённые карточки", QMessageBox::No},
                                       {"Статус", yes},
                                       {count, yes},
                                       {"успешно подписаны", yes}});
        world.part<QComboBox>("cbStatusNK")->setCurrentIndex(0);
        world.click("sbGetAll");
        world.click("sbSignAll");
    }
    if (!group.readsSignedCards)
        world.click("sbRek");
    const QVector<CatalogueCard> back = world.pane().table().cards();
    // Checked first because the loop below pairs the cards by position; that also means their
    // order has to survive.
    if (back.size() != cards.size())
        return QString("%1 cards").arg(back.size());
    for (int i = 0; i < cards.size(); ++i) {
        if (back.at(i)[Status] != "Опубликована")
            return "not published: " + cards.at(i)[Name];
        for (const TableColumn &column : group.columns(cards.at(i))) {
            const CardField field = column.field;
            // These three come about on the way: the GTIN was emptied above, and id and status are
            // the catalogue's.
            if (QList<CardField>{Gtin, GoodId, Status}.contains(field))
                continue;
            if (back.at(i)[field] != cards.at(i)[field])
                return field + ": " + cards.at(i)[field] + " -> " + back.at(i)[field];
        }
    }
    return {};
}
