#include "product_columns.h"

#include "busy.h"
#include "code_lines.h"
#include "code_questions.h"
#include "dialogs.h"
#include "gtin_cards.h"
#include "gtin_list.h"
#include "marking_code.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"

#include <QFile>
#include <QHash>

#include <algorithm>

namespace
{
constexpr int firstOfList = 2; // fields of the list: number and GTIN go before

/// The list's first line has its titles.
CodeLayout layoutFor(const GridModel::Row &listTitles)
{
    CodeLayout layout = codeLayout(TableContent::Goods);
    const int name = columnOf(layout, &CodeFacts::productName);
    const int card = columnOf(layout, &CodeFacts::printedName);
    for (int i = 1; firstOfList + i < listTitles.size() && name + i < card; ++i)
        layout[name + i].title = titleWithVariable(listTitles.at(firstOfList + i), name + i);
    return layout;
}

/// The titles and a line for each code. Excel leaves lines of mere semicolons at the end.
QStringList linesOfFields(const QString &text)
{
    QStringList lines = text.split('\n');
    const auto isEmpty = [](const QString &line) {
        return std::all_of(line.begin(), line.end(),
                           [](QChar c) { return c == u';' || c.isSpace(); });
    };
    while (lines.size() > 1 && isEmpty(lines.last()))
        lines.removeLast();
    for (QString &line : lines) {
        if (line.endsWith('\r'))
            line.chop(1);
    }
    return lines;
}
} // namespace

void fillFromCards(CodeTable &table, const std::vector<GridModel::Row> &list,
                   const GtinCards &cards)
{
    QHash<QString, const GridModel::Row *> listed;
    for (size_t i = 1; i < list.size(); ++i) {
        if (const QString gtin = list[i].value(GtinColumn::Gtin); !listed.contains(gtin))
            listed.insert(gtin, &list[i]);
    }

    const CodeLayout layout = layoutFor(list.empty() ? GridModel::Row() : list.front());
    const int first = columnOf(layout, &CodeFacts::productName);
    const int firstOfCard = columnOf(layout, &CodeFacts::printedName);

    // Thousands of codes share a few GTINs.
    QHash<QString, GridModel::Row> known;
    const auto detailsOf = [&](const QString &gtin) {
        GridModel::Row details;
        if (gtin.isEmpty())
            return details;
        if (const GridModel::Row *goods = listed.value(gtin))
            details = goods->sliced(qMin<qsizetype>(firstOfList, goods->size()));
        details.resize(firstOfCard - first);
        GridModel::Row card;
        cards.read(gtin, card);
        details += card.sliced(GtinColumn::FirstOfCard);
        while (!details.isEmpty() && details.last().isEmpty())
            details.removeLast();
        return details;
    };

    const GridModel::OneChange change(table);
    // The columns of the file stay before those of the goods.
    const int shift = table.setDetails(layout) - int(codeLayout(TableContent::Codes).size());
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows) {
            const QString gtin = gtinOf(row.value(CodeTable::Identifier));
            auto details = known.constFind(gtin);
            if (details == known.constEnd())
                details = known.insert(gtin, detailsOf(gtin));
            for (int column = first; column < layout.size(); ++column)
                GridModel::put(row, shift + column, details->value(column - first));
        }
    });
}

void fillFromSavedGoods(QWidget *asking, ProgramState &state,
                        const std::function<void()> &requestList)
{
    if (!canTakeProducts(asking, state.codeTable))
        return;
    const QString fileName = gtinListFile(state);
    const GtinCards cards(state);
    if (!QFile::exists(fileName) && requestList) {
        if (!confirmed(asking, "Для Вашего ИНН нет сохраненных GTIN. Хотите запросить их сейчас?"))
            return;
        requestList();
        if (!QFile::exists(fileName))
            return;
    } else if (!QFile::exists(fileName) && cards.gtins().isEmpty()) {
        showWarning(asking, "Для Вашего ИНН нет сохраненных GTIN.");
        return;
    }
    const Busy busy(asking);
    fillFromCards(state.codeTable, readGtinList(fileName), cards);
}

void addLabelFields(CodeTable &table, const QString &text)
{
    QStringList lines = linesOfFields(text);
    const QStringList titles = separatedFields(lines.takeFirst());
    const GridModel::OneChange change(table);
    // A file that was put right and opened again replaces what it gave before.
    const CodeLayout present = table.layout();
    QList<int> places; // of each field
    CodeLayout added;
    for (const QString &title : titles) {
        int place = -1;
        for (int column = 0; column < present.size() && place < 0 && !title.isEmpty(); ++column) {
            if (!present.at(column).fact && present.at(column).title == title &&
                !places.contains(column))
                place = column;
        }
        places << place;
        if (place < 0)
            added << CodeColumn{nullptr, title};
    }
    int next = added.isEmpty() ? 0 : table.addColumns(added);
    for (int &place : places) {
        if (place < 0)
            place = next++;
    }
    table.setColumnHidden(table.column(&CodeFacts::checkPart), true);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (size_t i = 0; i < rows.size(); ++i) {
            const QStringList fields = separatedFields(lines.value(qsizetype(i)));
            for (qsizetype field = 0; field < places.size(); ++field)
                GridModel::put(rows[i], places.at(field), fields.value(field));
        }
    });
}

void openLabelFields(QWidget *asking, ProgramState &state)
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().openFile(
        asking, {.title = "Файл с дополнительными параметрами этикетки",
                 .filters = {"Файлы формата Exel (*.csv)"}});
    if (chosen.names.isEmpty())
        return;
    const std::optional<QByteArray> bytes = readWholeFile(chosen.names.first());
    if (!bytes) {
        showError(asking, "Ошибка доступа к файлу");
        return;
    }
    CodeTable &table = state.codeTable;
    const QString text = decodeCodeText(*bytes);
    if (const qsizetype lines = linesOfFields(text).size() - 1;
        lines != table.rows() &&
        !confirmed(asking, QString("В файле строк с реквизитами: %1, а кодов в таблице: %2. Первая "
                                   "строка относится к первому коду, вторая ко второму и так "
                                   "далее.\r\n\r\nВсё равно добавить их?")
                               .arg(lines)
                               .arg(table.rows())))
        return;
    const Busy busy(asking);
    addLabelFields(table, text);
}
