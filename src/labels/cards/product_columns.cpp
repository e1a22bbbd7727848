#include "product_columns.h"

#include "busy.h"
#include "code_lines.h"
#include "code_questions.h"
#include "dialogs.h"
#include "gtin_cards.h"
#include "gtin_list.h"
#include "program_state.h"
#include "string_grid.h"
#include "text.h"
#include "whole_file.h"

#include <QFile>
#include <QHash>

namespace
{
// A label's variable has the number of its column less two.
const QStringList cardTitles = {"Наименование для печати (29)",
                                "Брэнд для печати (30)",
                                "Страна (31)",
                                "Производитель (32)",
                                "ИНН (33)",
                                "Адрес (34)",
                                "Телефон (35)",
                                "E-Mail (36)",
                                "Сайт (37)",
                                "EAN-13 (38)",
                                "Цена (39)",
                                "Ставка НДС (40)",
                                "OZON артикул",
                                "ID OZON (42)",
                                "Кол-во (43)",
                                "ДР1_Н (44)",
                                "ДР1_З (45)",
                                "ДР2_Н (46)",
                                "ДР2_З (47)",
                                "ДР3_Н (48)",
                                "ДР3_З (49)",
                                "ДР4_Н (50)",
                                "ДР4_З (51)",
                                "ДР5_Н (52)",
                                "ДР5_З (53)",
                                "Описание (54)",
                                "Рисунок (55)"};

constexpr int firstOfList = 2; // fields of the list: number and GTIN go before

/// A GTIN as it is listed: of a marking code, or typed into the table by itself.
QString gtinOf(const QString &identifier)
{
    const QString code = trimmedText(identifier);
    if (code.size() == 13 || code.size() == 14)
        return code.rightJustified(14, '0');
    return code.startsWith("01") ? code.mid(2, 14) : QString();
}

QStringList titlesFor(const GridModel::Row &listTitles)
{
    QStringList titles = {"№",      "КИ (код идентификации)", "Ключ и код проверки",
                          "Статус", "Расширинный статус",     "Наименование (Pr3)"};
    for (qsizetype field = firstOfList + 1; field < listTitles.size(); ++field) {
        const QString &title = listTitles.at(field);
        titles << (title.isEmpty() ? QString() : title + " (" + QString::number(field + 1) + ")");
    }
    titles.resize(GtinColumn::FirstOfCard);
    return titles + cardTitles;
}

QStringList fieldsOf(const QString &line)
{
    QStringList fields = {QString()};
    bool isQuoted = false;
    for (qsizetype i = 0; i < line.size(); ++i) {
        const QChar character = line.at(i);
        const bool isDoubled = isQuoted && line.mid(i, 2) == "\"\"";
        if (character == '"' && !isDoubled && (isQuoted || fields.last().isEmpty())) {
            isQuoted = !isQuoted;
            continue;
        }
        if (character == ';' && !isQuoted) {
            fields << QString();
            continue;
        }
        fields.last() += character;
        i += isDoubled;
    }
    return fields;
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

    // Thousands of codes share a few GTINs.
    QHash<QString, GridModel::Row> known;
    const auto detailsOf = [&](const QString &gtin) {
        GridModel::Row row;
        if (gtin.isEmpty())
            return row;
        row.resize(CodeTable::FirstProductColumn);
        if (const GridModel::Row *goods = listed.value(gtin))
            row += goods->sliced(qMin<qsizetype>(firstOfList, goods->size()));
        row.resize(GtinColumn::FirstOfCard);
        cards.read(gtin, row);
        while (!row.isEmpty() && row.last().isEmpty())
            row.removeLast();
        return row.sliced(qMin<qsizetype>(CodeTable::FirstProductColumn, row.size()));
    };

    const GridModel::OneChange change(table);
    table.setColumns(CodeTable::FirstProductColumn);
    table.setColumns(GtinColumn::Count);
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (GridModel::Row &row : rows) {
            const QString gtin = gtinOf(row.value(CodeTable::Identifier));
            auto details = known.constFind(gtin);
            if (details == known.constEnd())
                details = known.insert(gtin, detailsOf(gtin));
            row.resize(CodeTable::FirstProductColumn);
            row += *details;
        }
    });
    table.setTitles(titlesFor(list.empty() ? GridModel::Row() : list.front()));
}

void btnFillGTINClick(QWidget *asking, ProgramState &state, StringGrid &sgKod,
                      const std::function<void()> &requestList)
{
    if (!canTakeProducts(asking, state.codeTable))
        return;
    const QString fileName = gtinListFile(state.group.group(), state.participant.inn());
    const GtinCards cards(state.group.group(), state.participant.inn());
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
    sgKod.CorrektColumn();
}

void addLabelFields(CodeTable &table, const QString &text)
{
    QStringList lines = text.split('\n');
    for (QString &line : lines) {
        if (line.endsWith('\r'))
            line.chop(1);
    }
    const QStringList titles = fieldsOf(lines.takeFirst());

    const GridModel::OneChange change(table);
    const int first = table.columns();
    table.setColumns(first + int(titles.size()));
    for (int i = 0; i < titles.size(); ++i)
        table.setTitle(first + i, titles.at(i));
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (size_t i = 0; i < rows.size() && i < size_t(lines.size()); ++i) {
            rows[i].resize(first);
            rows[i] += fieldsOf(lines.at(qsizetype(i))).mid(0, titles.size());
        }
    });
}

void nDopRekClick(QWidget *asking, ProgramState &state, StringGrid &sgKod)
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
    const Busy busy(asking);
    addLabelFields(state.codeTable, decodeCodeText(*bytes));
    sgKod.CorrektColumn();
    if (state.codeTable.columns() > CodeTable::Status)
        sgKod.setColumnWidth(CodeTable::CheckPart, -1);
}
