/*
 * Reads cards from xlsx workbooks and writes them as card tables, upload templates and GTIN lists.
 * Reading takes the first sheet, cuts away what stands around the table, tells a client's order,
 * an upload template and a card table apart, and finds out which known column each column of the
 * sheet is. Then the rows become cards, whose kinds and values are brought to the program's own
 * form. Titles are compared through titleKey(), so the spelling may vary. A failure is returned as
 * a text for the user, without cards; a column that isn't known is only reported.
 */
#include "card_workbooks.h"

#include "card_rows.h"
#include "customs_codes.h"
#include "dates.h"
#include "entry_value.h"
#include "row_faults.h"
#include "written_values.h"
#include "xlsx.h"

#include <QDir>
#include <QRegularExpression>

#include <algorithm>

using namespace CardFields;

namespace
{
const Xlsx::Origin Origin{.company = "Gondavel", .application = "Quenderol"};
// These have to be the first three titles, in this order, for a sheet to count as a client's
// order. The first of them alone also tells that a card table has quantities.
const QStringList OrderTitles{"Количество", "Вид изделия", "Целевой пол"};
const QString UploadIds = "Tnved";
const QString UploadTypes = "value";

// A row without any cells counts as blank too.
bool isBlank(const QStringList &cells)
{
    return std::all_of(cells.begin(), cells.end(),
                       [](const QString &cell) { return cell.trimmed().isEmpty(); });
}

/// Notes and totals below a client's order begin further to the right than goods do.
bool isNoGoods(const QStringList &row)
{
    // The limit matters for short rows, as first() must not be asked for more cells than there
    // are.
    return isBlank(row.first(std::min<qsizetype>(3, row.size())));
}

/// Dates come from workbooks as "yyyy-mm-dd hh:nn:ss".
QString dateCell(const QString &cell)
{
    static const QRegularExpression written("^\\d{4}-\\d\\d-\\d\\d(?: \\d\\d:\\d\\d:\\d\\d)?$");
    const QString text = cell.trimmed();
    const QDate date = QDate::fromString(text.left(10), Qt::ISODate);
    // Both tests are needed: the pattern refuses a text that merely begins with a date, and
    // isValid() refuses one such as "2024-02-31". "2024-03-05 00:00:00" is read as 5 March 2024.
    // Anything else is returned untouched, so that the user sees what he wrote.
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
    const QString written = title.toLower().replace(u'ё', u'е');
    for (const QChar character : written) {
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
        // Only columns for which the editor offers a list under this heading get a block of
        // values. The code and the heading have lists as well but are left out here.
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

/// Where a value stands that all cards of the group have; -1 for nowhere.
qsizetype placeOf(CardField field, const QStringList &titles, const WorkbenchGroup &group)
{
    // The columns are asked for with an empty card, as no card has been read yet. A field that
    // isn't among them gives an empty title and so -1, and so does a title that the sheet lacks.
    // Callers read cells with value(), which gives "" for -1.
    const QVector<TableColumn> columns = group.columns({});
    const QString wanted = titleKey(columns.value(columnOf(field, columns)).title);
    const auto found = std::find_if(titles.begin(), titles.end(), [&](const QString &title) {
        return !wanted.isEmpty() && titleKey(title) == wanted;
    });
    return found == titles.end() ? -1 : found - titles.begin();
}

/// Notes and totals say neither which goods they are nor a code of theirs.
void leaveCards(QList<QStringList> &rows, const QStringList &titles, const WorkbenchGroup &group)
{
    QList<qsizetype> places;
    for (const CardField field : {Name, Gtin, TariffCode}) {
        if (const qsizetype place = placeOf(field, titles, group); place >= 0)
            places << place;
    }
    // Needs all the places that were found to be blank: a row with just a GTIN is still a card.
    rows.removeIf([&](const QStringList &row) {
        return std::all_of(places.begin(), places.end(),
                           [&](qsizetype place) { return row.value(place).trimmed().isEmpty(); });
    });
}

/// Users put notes above a table, and columns of their own before it.
void leaveTable(QList<QStringList> &rows, const WorkbenchGroup &group)
{
    const auto titles = std::find_if(rows.begin(), rows.end(), [&](const QStringList &row) {
        return placeOf(Name, row, group) >= 0 || row.contains(setColumns().at(1).title);
    });
    if (titles != rows.end())
        rows.erase(rows.begin(), titles);
    while (!rows.isEmpty() && isBlank(rows.first()))
        rows.removeFirst();
}

/// The heading is needed before all else, as other columns depend on it. It is the beginning of the
/// code, whatever its own cell says.
QString headingOf(const QStringList &row, qsizetype headingColumn, qsizetype codeColumn)
{
    const QString code = row.value(codeColumn).trimmed();
    // A code of full length that begins with 6403 gives "6403" even if the heading's cell says
    // 6402. A shorter code is ignored and the first four characters of the heading's cell are
    // taken. A column of -1 reads as "".
    return (code.size() == CustomsCodeLength ? code : row.value(headingColumn).trimmed()).left(4);
}

/// The fields by the captions that the editor has for them. One that stands before a choice of
/// units and the value itself is the value's.
QHash<QString, CardField> captions(const WorkbenchGroup &group)
{
    QHash<QString, CardField> fields;
    for (qsizetype i = 0; i < group.fields.size(); ++i) {
        const EditorField &field = group.fields.at(i);
        if (field.caption.isEmpty() || field.isAid)
            continue;
        const EditorField next = group.fields.value(i + 1);
        // Recognises a unit by its control: a choice with a caption, followed on the same line by
        // a field without a caption that isn't a choice. The caption then leads to that second
        // field. Past the last field, value() gives an empty one.
        const bool isOfNext = field.control == FieldControl::Choice && next.besidePrevious &&
                              next.caption.isEmpty() && next.control != FieldControl::Choice;
        fields.insert(titleKey(field.caption), isOfNext ? next.field : field.field);
    }
    return fields;
}

/// Which of the known columns each column of the workbook is; -1 for one that isn't known.
QList<qsizetype> columnsOf(const QStringList &titles, const QVector<TableColumn> &known,
                           const WorkbenchGroup &group)
{
    QList<qsizetype> columns;
    QHash<QString, int> seen;
    // Runs on to the longer of the two lists, so that a known column without a title is found
    // behind the last title as well. The result is thus at least as long as titles, and the loops
    // that index it by title rely on that.
    for (qsizetype i = 0; i < std::max(titles.size(), known.size()); ++i) {
        // The status in our own workbooks has no title.
        const QString key = titleKey(titles.value(i));
        if (key.isEmpty()) {
            // A column without a title can only be told by its place: it counts when the known
            // column at the same place has no title either.
            columns << (i < known.size() && known.at(i).title.isEmpty() ? i : -1);
            continue;
        }
        // Columns with the same title are matched in their order. For the second one before is 1:
        // the first known match lowers it to 0 and is passed over, the next one is taken.
        int before = seen[key]++;
        const auto found = std::find_if(known.begin(), known.end(), [&](const TableColumn &column) {
            const bool isIt = titleKey(column.title) == key || titleKey(column.olderTitle) == key;
            return isIt && before-- == 0;
        });
        columns << (found == known.end() ? -1 : found - known.begin());
    }
    const QHash<QString, CardField> fields = captions(group);
    // Captions of the editor are only a second chance. This pass has to follow the other, so that
    // a column found by its title keeps its place and no known column is given twice.
    for (qsizetype i = 0; i < titles.size(); ++i) {
        const CardField field = fields.value(titleKey(titles.at(i)));
        const int column = field.isEmpty() ? -1 : columnOf(field, known);
        if (columns.at(i) < 0 && column >= 0 && !columns.contains(column))
            columns[i] = column;
    }
    return columns;
}

QStringList unknownTitles(const QStringList &titles, const QList<qsizetype> &order,
                          const QList<QStringList> &rows)
{
    QStringList unknown;
    for (qsizetype i = 0; i < titles.size(); ++i) {
        // A column that isn't known but has no values loses nothing, so the user isn't told of it.
        const bool hasValues = std::any_of(rows.begin(), rows.end(), [&](const QStringList &row) {
            return !row.value(i).trimmed().isEmpty();
        });
        if (order.at(i) < 0 && hasValues && !titles.at(i).trimmed().isEmpty())
            unknown << titles.at(i).trimmed();
    }
    return unknown;
}

/// A value that the rules let pass, to see what else they want.
QString acceptable(CardField field, const CatalogueCard &card, const WorkbenchGroup &group)
{
    if (field == Kind)
        return cardKindText(group.kinds.first());
    for (const EditorField &candidate : group.fields) {
        if (candidate.field != field || (candidate.when && !candidate.when(card)))
            continue;
        if (!candidate.preset.isEmpty())
            return candidate.preset;
        if (candidate.list)
            return valueOfEntry(candidate.entryValue, candidate.list(card).value(0));
    }
    return "1";
}

/// Columns that the workbook lacks, though no card of it can be sent without them.
QStringList lackingTitles(CatalogueCard card, const QVector<TableColumn> &known,
                          const QList<qsizetype> &order, const WorkbenchGroup &group)
{
    QStringList lacking;
    while (const std::optional<CardFault> fault = cardFault(card, group)) {
        const int column = columnOf(fault->field, known);
        const bool isTried = column < 0 || lacking.contains(known.at(column).title);
        if (order.contains(column) || isTried)
            break;
        lacking << known.at(column).title;
        card.set(fault->field, acceptable(fault->field, card, group));
    }
    return lacking;
}

QString lackingFailure(const QStringList &titles)
{
    return "В файле нет обязательных колонок:\r\n" + titles.join("\r\n") +
           "\r\n\r\nДобавьте их с такими заголовками и откройте файл снова";
}

/// Notes of a set's own between its pieces.
bool isNoPiece(const QStringList &row, const QVector<TableColumn> &columns)
{
    for (const CardField field : {Name, Gtin, PieceGtin, PieceQuantity}) {
        if (!row.value(columnOf(field, columns)).trimmed().isEmpty())
            return false;
    }
    return true;
}

// The titles have only served to recognise the order; here the group's orderColumns say by
// position what each cell is. Needs at least the row of titles, which the caller has made sure of.
// The heading is taken from the code, since an order needn't have a column for it.
CardWorkbook readOrder(const QList<QStringList> &rows, const WorkbenchGroup &group)
{
    QVector<TableColumn> columns;
    for (const CardField field : group.orderColumns)
        columns << TableColumn{field};
    CardWorkbook workbook;
    for (const QStringList &row : rows.sliced(1))
        addCardOfRow(workbook.cards, row, columns);
    for (CatalogueCard &card : workbook.cards)
        card.set(Heading, card[TariffCode].left(4));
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
    leaveTable(rows, group);
    const QStringList titles = rows.value(0);
    // Has to be known before the layout is made, as sets and quantities add columns. These titles
    // are compared letter by letter, unlike those that go through titleKey().
    const TableContents contents{.quantities = titles.contains(OrderTitles.first()),
                                 .pieces = titles.contains(setColumns().at(5).title),
                                 .onlySets = titles.contains(setColumns().at(0).title) &&
                                             titles.contains(setColumns().at(1).title),
                                 .words = titles.contains(setColumns().at(4).title)};
    const bool isOrder = titles.first(std::min<qsizetype>(3, titles.size())) == OrderTitles;
    // Blank rows go before rows are counted from the top, as the test for a template below does.
    // An order has the stricter test, because its notes aren't blank rows.
    rows.removeIf(isOrder ? isNoGoods : isBlank);
    if (rows.isEmpty())
        return {.failure = "В файле нет карточек товаров"};
    if (isOrder && group.orderColumns.isEmpty())
        return {.failure = PaidOrderRefusal};
    if (isOrder)
        return readOrder(rows, group);
    // A template has the ids in its second row and the types in its third, and the first cells of
    // both give it away. writeUploadWorkbook() writes the same four rows at the top, which are
    // removed here; a card table has only its titles to remove.
    const bool isTemplate =
        rows.value(1).value(0) == UploadIds && rows.value(2).value(0) == UploadTypes;
    rows.remove(0, isTemplate ? std::min<qsizetype>(4, rows.size()) : 1);
    // The row of a piece may have nothing but the piece's GTIN and quantity, which leaveCards()
    // doesn't look at, so it would lose pieces. In a table of sets alone isNoPiece() sorts out the
    // notes later.
    if (!contents.pieces)
        leaveCards(rows, titles, group);

    // The first card tells which columns the table has.
    CatalogueCard first;
    const qsizetype headingColumn = isTemplate ? 0 : placeOf(Heading, titles, group);
    const qsizetype codeColumn = isTemplate ? -1 : placeOf(TariffCode, titles, group);
    first.set(Heading, headingOf(rows.value(0), headingColumn, codeColumn));
    TableLayout layout(group, first, contents);
    const QVector<TableColumn> &known = layout.columns();
    const QList<qsizetype> order = isTemplate && group.uploadColumns
                                       ? columnsOfTemplate(group.uploadColumns(first), known)
                                       : columnsOf(titles, known, group);
    // No card can be read without a name, so this ends before the rows. The trial card gets
    // acceptable values for the columns that are there, so that the message names only those that
    // are missing.
    if (!order.contains(columnOf(Name, known))) {
        for (const qsizetype column : order) {
            if (column >= 0)
                first.set(known.at(column).field, acceptable(known.at(column).field, first, group));
        }
        return {.failure = lackingFailure(lackingTitles(first, known, order, group))};
    }

    CardWorkbook workbook{.cards = {}, .isUploadTemplate = isTemplate};
    if (!isTemplate)
        workbook.unknownTitles = unknownTitles(titles, order, rows);
    for (QStringList &row : rows) {
        const QString heading = headingOf(row, headingColumn, codeColumn);
        // A row is read with the columns of its own heading, while order keeps the places found
        // for the first card. A place of -1 gives an empty column, so cells that aren't known are
        // still counted but belong to no field.
        const QVector<TableColumn> &own = layout.columnsFor(heading);
        QVector<TableColumn> columns;
        for (const qsizetype column : order)
            columns << own.value(column);
        for (qsizetype i = 0; i < std::min(row.size(), columns.size()); ++i) {
            if (columns.at(i).isDate)
                row[i] = dateCell(row.at(i));
        }
        if (contents.onlySets && isNoPiece(row, columns))
            continue;
        // The reference points into workbook.cards and holds only until the next row is added, as
        // the list may then move. An empty heading isn't written, so a piece's row without a code
        // can't wipe out the heading of its set.
        CatalogueCard &card = addCardOfRow(workbook.cards, row, columns);
        if (!heading.isEmpty())
            card.set(Heading, heading);
    }
    // The workbook as a whole decides the kind for sets and templates. Elsewhere a kind that is
    // recognised gets its standard text and any other stays as written, for the rules to judge.
    // readAsChosen() comes last, when kind, heading and spelling are settled.
    for (CatalogueCard &card : workbook.cards) {
        if (contents.onlySets) {
            card.set(Kind, cardKindText(CardKind::Set));
            card.set(Heading, card[TariffCode].left(4));
        } else if (isTemplate) {
            card.set(Kind, cardKindText(CardKind::Technical));
        } else if (const std::optional<CardKind> kind = card.kind()) {
            card.set(Kind, cardKindText(*kind));
        }
        if (group.readOlderSpelling)
            group.readOlderSpelling(card);
        readAsChosen(card, group);
    }
    // The first card is enough, as all cards share the columns. An error in one of its values
    // doesn't refuse the file. Templates are let through, since they lack columns by their nature.
    if (!isTemplate && !workbook.cards.isEmpty()) {
        const QStringList lacking = lackingTitles(workbook.cards.first(), known, order, group);
        if (!lacking.isEmpty())
            return {.failure = lackingFailure(lacking)};
    }
    return workbook;
}

bool writeCardWorkbook(const QString &fileName, const QVector<CatalogueCard> &cards,
                       const WorkbenchGroup &group)
{
    const TableContents contents = contentsOf(cards);
    TableLayout layout(group, cards.value(0), contents);
    Xlsx::Sheet sheet{.name = contents.onlySets ? "Описания наборов" : "Описания товаров",
                      .rows = {},
                      .columnWidths = {}};
    QStringList titles;
    for (const TableColumn &column : layout.columns()) {
        // The number of titles so far is the place of this column, so it has to be noted before
        // the title is added. Columns that no card needs are hidden and not dropped.
        if (!isColumnNeeded(column, cards))
            sheet.hiddenColumns << titles.size();
        titles << column.title;
    }
    sheet.rows << titles;
    for (const CatalogueCard &card : cards)
        sheet.rows << layout.rows(card);
    if (contents.onlySets) {
        // Users fill it in as a template: what no set has isn't there at all.
        qsizetype columns = titles.size();
        // Cuts hidden columns only from the right end. Of eight columns with 3, 6 and 7 hidden, 7
        // and 6 go, 5 isn't hidden and ends the loop; column 3 stays hidden in its place.
        while (sheet.hiddenColumns.removeOne(columns - 1))
            --columns;
        // The smaller size is taken so that a short row isn't filled up with empty cells.
        for (QStringList &row : sheet.rows)
            row.resize(std::min(row.size(), columns));
    }
    sheet.firstRowIsTitle = true;
    return Xlsx::write(fileName, {sheet}, Origin);
}

QString uploadFileName(const QString &heading)
{
    return "IMPORT_TNVED_" + heading + ".xlsx";
}

// Writes the cards of one heading and passes over the others, so a mixed list needs a call for
// each heading. The group must have uploadColumns and at least one of uploadHeadings, as neither
// is tested here.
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
            // The cells of a type column in the first two rows are joined with those of the value
            // column that follows it: for i = 2 these are "C1:D1" and "C2:D2".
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
        // The status is the same for all cards, whatever they hold themselves; the other cells
        // come from the card's field for that column.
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
