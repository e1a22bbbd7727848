#include "card_workbooks.h"

#include "card_rows.h"
#include "dates.h"
#include "xlsx.h"

#include <QDir>
#include <QRegularExpression>

#include <algorithm>

using namespace CardFields;

namespace
{
const Xlsx::Origin Origin{.company = "Gondavel", .application = "Quenderol"};
const QStringList OrderTitles{"Количество", "Вид изделия", "Целевой пол"};
const QString UploadIds = "Tnved";
const QString UploadTypes = "value";

bool isBlank(const QStringList &row)
{
    return std::all_of(row.begin(), row.begin() + std::min<qsizetype>(3, row.size()),
                       [](const QString &cell) { return cell.trimmed().isEmpty(); });
}

/// Dates come from workbooks as "yyyy-mm-dd hh:nn:ss".
QString dateCell(const QString &cell)
{
    static const QRegularExpression written("^\\d{4}-\\d\\d-\\d\\d(?: \\d\\d:\\d\\d:\\d\\d)?$");
    const QString text = cell.trimmed();
    const QDate date = QDate::fromString(text.left(10), Qt::ISODate);
    return written.match(text).hasMatch() && date.isValid() ? dateText(date) : cell;
}

/// The same word for a title however it is written.
QString titleKey(const QString &title)
{
    static const QHash<QString, QString> others = {
        {"кодтнвэд", "гртнвэд"},
        {"артикултип", "арттип"},
        {"размертип", "типразмера"},
        {"кодтнвэд10", "тнвэд10"},
        {"gtin", "гтин"},
        {"полноенаименованиетовара", "наименованиетовара"},
        {"idвкаталоге", "idтовара"},
        {"признаккарточки", "признак"},
        {"свидетельствоогосрегистрации", "свидетельствоогр"}};
    QString key;
    for (const QChar character : title.toLower()) {
        if (character.isLetterOrNumber() || character == u'%')
            key += character;
    }
    return others.value(key, key);
}

/// What the catalogue takes in each column, a value a row.
Xlsx::Sheet referenceSheet(const CatalogueCard &sample, const QVector<UploadColumn> &columns,
                           const WorkbenchGroup &group)
{
    Xlsx::Sheet sheet{.name = "Справочники", .rows = {}};
    const QStringList heading = group.headings.filter(QRegularExpression('^' + sample[Heading]));
    sheet.rows << QStringList{heading.value(0).remove(u':')} << QStringList()
               << QStringList{"Наименование атрибута", "Значение атрибута"};
    sheet.merged << "A1:B1";
    for (const UploadColumn &column : columns) {
        const auto field = std::find_if(
            group.fields.begin(), group.fields.end(), [&](const EditorField &candidate) {
                return candidate.field == column.field && candidate.list &&
                       candidate.field != TariffCode && candidate.field != Heading &&
                       (!candidate.when || candidate.when(sample));
            });
        if (field == group.fields.end())
            continue;
        sheet.rows << QStringList() << QStringList();
        for (const QString &value : field->list(sample))
            sheet.rows << QStringList{column.title, value};
    }
    return sheet;
}

/// Where the headings stand. They are needed before all else: other columns depend on them.
qsizetype headingColumnOf(const QStringList &titles, const WorkbenchGroup &group)
{
    const QVector<TableColumn> columns = group.columns({});
    const QString wanted = titleKey(columns.value(columnOf(Heading, columns)).title);
    const auto found = std::find_if(titles.begin(), titles.end(), [&](const QString &title) {
        return titleKey(title) == wanted;
    });
    return found == titles.end() ? -1 : found - titles.begin();
}

/// Which of the known columns each column of the workbook is; -1 for one that is left out.
QList<qsizetype> columnsOf(const QStringList &titles, const QVector<TableColumn> &known)
{
    QList<qsizetype> columns;
    for (qsizetype i = 0; i < std::max(titles.size(), known.size()); ++i) {
        // The status in our own workbooks has no title.
        const QString title = titles.value(i);
        const auto found =
            title.isEmpty() && known.value(i).title.isEmpty()
                ? known.begin() + std::min(i, known.size())
                : std::find_if(known.begin(), known.end(), [&](const TableColumn &column) {
                      return !column.title.isEmpty() && titleKey(column.title) == titleKey(title);
                  });
        columns << (found == known.end() ? -1 : found - known.begin());
    }
    return columns;
}

CardWorkbook readOrder(const QList<QStringList> &rows, const WorkbenchGroup &group)
{
    QVector<TableColumn> columns;
    for (const CardField field : group.orderColumns)
        columns << TableColumn{field};
    CardWorkbook workbook;
    for (const QStringList &row : rows.sliced(1)) {
        CatalogueCard card = cardOfRow(row, columns);
        card.set(Heading, card[TariffCode].left(4));
        workbook.cards << card;
    }
    return workbook;
}

/// Titles don't tell the template's columns apart: an attribute and its type have the same.
QList<qsizetype> columnsOfTemplate(const QVector<UploadColumn> &columns,
                                   const QVector<TableColumn> &known)
{
    QList<qsizetype> places;
    for (const UploadColumn &column : columns)
        places << (column.field.isEmpty() ? -1 : columnOf(column.field, known));
    return places;
}
} // namespace

CardWorkbook readCardWorkbook(const QString &fileName, const WorkbenchGroup &group)
{
    const std::optional<QList<Xlsx::Sheet>> sheets = Xlsx::read(fileName);
    if (!sheets)
        return {.failure = "Не удалось прочитать xlsx-файл"};
    QList<QStringList> rows = sheets->isEmpty() ? QList<QStringList>() : sheets->first().rows;
    rows.removeIf(isBlank);
    if (rows.isEmpty())
        return {.failure = "В файле нет карточек товаров"};

    if (rows.first().first(std::min<qsizetype>(3, rows.first().size())) == OrderTitles) {
        if (!group.orderColumns.isEmpty())
            return readOrder(rows, group);
        return {.failure = PaidOrderRefusal};
    }
    const bool isTemplate =
        rows.value(1).value(0) == UploadIds && rows.value(2).value(0) == UploadTypes;
    const QStringList titles = rows.first();
    rows.remove(0, isTemplate ? std::min<qsizetype>(4, rows.size()) : 1);

    // The first card tells which columns the table has.
    CatalogueCard first;
    const qsizetype headingColumn = isTemplate ? 0 : headingColumnOf(titles, group);
    first.set(Heading, rows.value(0).value(headingColumn).trimmed().left(4));
    TableLayout layout(group, first, titles.contains(OrderTitles.first()));
    const QVector<TableColumn> &known = layout.columns();
    const QList<qsizetype> order = isTemplate && group.uploadColumns
                                       ? columnsOfTemplate(group.uploadColumns(first), known)
                                       : columnsOf(titles, known);
    if (!order.contains(columnOf(Name, known)))
        return {.failure = "В файле нет колонки \"Наименование товара\""};

    CardWorkbook workbook{.cards = {}, .isUploadTemplate = isTemplate};
    for (QStringList &row : rows) {
        const QVector<TableColumn> &own =
            layout.columnsFor(row.value(headingColumn).trimmed().left(4));
        QVector<TableColumn> columns;
        for (const qsizetype column : order)
            columns << own.value(column);
        for (qsizetype i = 0; i < std::min(row.size(), columns.size()); ++i) {
            if (columns.at(i).isDate)
                row[i] = dateCell(row.at(i));
        }
        CatalogueCard card = cardOfRow(row, columns);
        if (isTemplate)
            card.set(Kind, cardKindText(CardKind::Technical));
        else if (const std::optional<CardKind> kind = card.kind())
            card.set(Kind, cardKindText(*kind));
        workbook.cards << card;
    }
    return workbook;
}

bool writeCardWorkbook(const QString &fileName, const QVector<CatalogueCard> &cards,
                       const WorkbenchGroup &group)
{
    TableLayout layout(group, cards.value(0), hasQuantities(cards));
    Xlsx::Sheet sheet{.name = "Описания товаров", .rows = {}, .columnWidths = {}};
    QStringList titles;
    for (const TableColumn &column : layout.columns()) {
        if (!isColumnNeeded(column, cards))
            sheet.hiddenColumns << titles.size();
        titles << column.title;
    }
    sheet.rows << titles;
    for (const CatalogueCard &card : cards)
        sheet.rows << layout.row(card);
    sheet.firstRowIsTitle = true;
    return Xlsx::write(fileName, {sheet}, Origin);
}

QString uploadFileName(const QString &heading)
{
    return "IMPORT_TNVED_" + heading + ".xlsx";
}

bool writeUploadWorkbook(const QString &folder, const QString &heading,
                         const QVector<CatalogueCard> &cards, const WorkbenchGroup &group)
{
    CatalogueCard sample;
    sample.set(Heading, heading);
    const QVector<UploadColumn> columns = group.uploadColumns(sample);
    Xlsx::Sheet data{.name = "IMPORT_TNVED_" + heading, .rows = {{}, {}, {}, {}}};
    data.numberColumn = 0;
    for (qsizetype i = 0; i < columns.size(); ++i) {
        const UploadColumn &column = columns.at(i);
        data.rows[0] << column.title;
        data.rows[1] << column.id;
        data.rows[2] << (column.isType ? QString("type") : UploadTypes);
        data.rows[3] << column.description;
        if (column.isType) {
            const QChar first(u'A' + int(i));
            const QChar second(u'A' + int(i) + 1);
            for (const char row : {'1', '2'})
                data.merged << QString(first) + row + ':' + second + row;
        }
    }
    for (const CatalogueCard &card : cards) {
        if (card[Heading] != heading)
            continue;
        QStringList row;
        for (const UploadColumn &column : columns)
            row << (column.id == "status" ? QString("На модерации") : card[column.field]);
        data.rows << row;
    }
    QList<Xlsx::Sheet> sheets{data};
    // The catalogue's own template of the first heading comes without them.
    if (heading != group.uploadHeadings.first())
        sheets << referenceSheet(sample, columns, group);
    return Xlsx::write(QDir(folder).filePath(uploadFileName(heading)), sheets, Origin);
}

bool writeGtinWorkbook(const QString &fileName, const QVector<ListedCard> &cards)
{
    Xlsx::Sheet sheet{.name = "Gtin для заказов", .rows = {}, .columnWidths = {}};
    sheet.rows << QStringList{"Кол-во", "GTIN", "Наименование"};
    for (const ListedCard &card : cards)
        sheet.rows << QStringList{"", card.gtin.rightJustified(14, u'0'), card.name};
    sheet.firstRowIsTitle = true;
    return Xlsx::write(fileName, {sheet}, Origin);
}
