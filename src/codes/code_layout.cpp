/*
 * Decides which fact of a code stands in which column for each content of the code table, and
 * carries facts between table rows and CodeFacts. The layouts are put together from shared pieces,
 * built once and kept in a hash, from which codeLayout() hands out references. Such a layout then
 * goes to columnOf(), factsOf(), setFacts() or setAnswers(), which find a fact by its member
 * pointer and never by its title. Titles matter only to the functions that read or write a
 * variable's number in them or recognize a catalogue attribute.
 */
#include "code_layout.h"

#include "gtin_card_fields.h"

#include <QHash>
#include <QRegularExpression>

#include <algorithm>

namespace
{
// Constants of one file are initialized from top to bottom, and the layouts below copy these
// columns. A column must therefore stand above every layout that uses it.
const CodeColumn number{&CodeFacts::number, "№"};
const CodeColumn identifier{&CodeFacts::identifier, "КИ (код идентификации)"};
const CodeColumn checkPart{&CodeFacts::checkPart, "Ключ и код проверки"};
const CodeColumn status{&CodeFacts::status, "Статус"};
const CodeColumn extendedStatus{&CodeFacts::extendedStatus, "Расширинный статус"};
const CodeColumn mark{&CodeFacts::mark, "Отметка"};
const CodeColumn packageCheckPart{&CodeFacts::packageCheckPart, "Ключ и код проверки упаковки"};
const CodeColumn productName{&CodeFacts::productName, "Наименование (Pr3)"};

// Changes a copy, so the same column stays visible in other layouts. A hidden column keeps its
// place: in the catalogue's layout columnOf() still finds the check part at 2.
CodeColumn hidden(CodeColumn column)
{
    column.isHidden = true;
    return column;
}

// Marks a copy of the columns as those that setAnswers() may overwrite. A column without a fact
// gets the mark too, but it has no effect there.
CodeLayout answers(CodeLayout columns)
{
    for (CodeColumn &column : columns)
        column.isAnswer = true;
    return columns;
}

const CodeLayout codes = {number, identifier, checkPart};
// A number in a title must be the column's index less 2. The owner's name is column 6, hence
// "(4)"; the date that SoldCodes appends is column 8, hence "(6)". Inserting a column before them
// makes the titles wrong.
const CodeLayout ownCodes = codes + answers({status,
                                             extendedStatus,
                                             productName,
                                             {&CodeFacts::ownerName, "Владелец (4)"},
                                             {&CodeFacts::ownerInn, "ИНН (5)"}});

/// The invoice takes its names from here.
const CodeLayout accepted = {{&CodeFacts::actName, "Наименование"},
                             {&CodeFacts::article, "Артикул продавца"},
                             {&CodeFacts::size, "Размер"},
                             {&CodeFacts::contentCount, "Количество"},
                             {},
                             {&CodeFacts::barcode, "Баркод"}};
// These are columns 3 and 4. The unchecked act has two blank columns in their place, so the
// accepted goods fill columns 5 to 10 in both contents.
const CodeLayout shipped = answers({status, {&CodeFacts::extendedStatus, ErrorsTitle}});
// The operator's product name has a fact of its own here, so an answer never overwrites the name
// from the act, which is actName in column 5.
const CodeLayout shippedGoods = answers({{&CodeFacts::ownerInn, "ИНН Владельца"},
                                         {&CodeFacts::ownerName, "Владелец"},
                                         {&CodeFacts::productName, "Наименование в ЧЗ"}});

// Columns 5 to 9 both before and after the check. They are not answers, so setAnswers() leaves
// them as the report has them.
const CodeLayout receipts = {{&CodeFacts::receiptNumber, "№ чека"},
                             {&CodeFacts::receiptDate, "Дата чека"},
                             {&CodeFacts::cashRegister, "№ ККТ"},
                             {&CodeFacts::price, "Цена"},
                             {&CodeFacts::operation, "Операция"}};
// Begins at column 10, where the unchecked report has country and currency. Checked sales have no
// column for those two, so factsOf() leaves them empty.
const CodeLayout soldGoods = answers({{&CodeFacts::ownerInn, "ИНН владельца"},
                                      {&CodeFacts::productName, "Наименование"},
                                      {&CodeFacts::productGroup, "ТГ"},
                                      {&CodeFacts::agentInn, "ИНН агента"}});

CodeLayout goods()
{
    // In between stands what the saved list tells; its own first line has the titles.
    CodeLayout layout = codes + CodeLayout{status, extendedStatus, productName};
    for (const GtinCardField &field : gtinCardFields()) {
        // Fields may come in any order, and the list only grows. With six columns so far, a field
        // for column 8 makes it nine; 6 and 7 stay blank unless another field takes them.
        layout.resize(std::max<qsizetype>(layout.size(), field.column + 1));
        layout[field.column] = {field.fact, field.codeTitle};
    }
    // The three code columns are taken afresh and stay unmarked, so a check cannot overwrite them.
    // Everything behind them counts as an answer.
    return codes + answers(layout.sliced(codes.size()));
}

// Built on the first call from the constants above, so initializers of static objects in other
// files must not get here: those constants may not exist yet.
const QHash<TableContent, CodeLayout> &layouts()
{
    // Blank columns hold places: removing one shifts all that follow, along with the label
    // variables that print them.
    static const QHash<TableContent, CodeLayout> layouts = {
        {TableContent::Codes, codes},
        {TableContent::Statuses,
         codes + answers({status,
                          extendedStatus,
                          productName,
                          {&CodeFacts::brand, "Брэнд (4)"},
                          {&CodeFacts::gtin, "ГТИН (5)"},
                          {&CodeFacts::emissionType, "Тип эмиссии"},
                          {&CodeFacts::turnoverType, "Вид оборота"},
                          {&CodeFacts::packageType, "Упаковка"},
                          {&CodeFacts::ownerName, "Владелец (9)"},
                          {&CodeFacts::ownerInn, "ИНН владельца (10)"},
                          {&CodeFacts::producerName, "Производитель (11)"},
                          {&CodeFacts::producerInn, "ИНН производителя (12)"},
                          {&CodeFacts::emissionDate, "Дата эмиссии"},
                          {&CodeFacts::customsCode, "ТН ВЭД 10 (14)"},
                          {&CodeFacts::permitKind, "Разрешительный документ"},
                          {&CodeFacts::permitNumber, "№ разрешительного документа"},
                          {&CodeFacts::permitDate, "Дата РД"},
                          {&CodeFacts::productGroup, "ТГ"},
                          {&CodeFacts::expirationDate, "Срок годности"},
                          {&CodeFacts::contentCount, "Вложения"}})},
        {TableContent::ShippedCodes, codes + shipped + accepted + shippedGoods},
        {TableContent::Act, codes + CodeLayout{{}, {}} + accepted},
        {TableContent::AcceptedGoods,
         codes + CodeLayout{{},
                            {&CodeFacts::productName, "Описание товаров"},
                            {&CodeFacts::barcode, "EAN-13"}}},
        {TableContent::ReportedCodes,
         codes + answers({status, {&CodeFacts::extendedStatus, "Результат обработки"}})},
        {TableContent::Goods, goods()},
        {TableContent::Catalogue,
         CodeLayout{number, identifier, hidden(checkPart)} +
             answers({status, {&CodeFacts::catalogueStatus, "Статус в каталоге"}, productName})},
        {TableContent::CardOfGroup, CodeLayout{number, identifier, hidden(checkPart)} +
                                        answers({status,
                                                 {&CodeFacts::gtin, "ГТИН"},
                                                 {&CodeFacts::productName, "Наименование [Pr3]"},
                                                 {&CodeFacts::brand, "Брэнд [Pr4]"}})},
        {TableContent::Gtins, CodeLayout{number,
                                         {&CodeFacts::identifier, "GTIN"},
                                         {&CodeFacts::contentCount, "Количество"}} +
                                  answers({{&CodeFacts::ownerInn, "ИНН Владельца"},
                                           {nullptr, "Фильтр"},
                                           {&CodeFacts::productName, "Наименование товара [Pr3]"},
                                           {&CodeFacts::brand, "Брэнд [Pr4]"}})},
        {TableContent::ProducerCodes,
         codes + CodeLayout{productName, {&CodeFacts::gtin, "Код товара (GTIN)"}}},
        {TableContent::InvoiceCodes,
         codes + CodeLayout{{&CodeFacts::productName, "Наименование товаров"},
                            {&CodeFacts::price, "Цена"},
                            {nullptr, "№ стр"}}},
        {TableContent::Comparison, codes + CodeLayout{{&CodeFacts::mark, "Статус"}}},
        {TableContent::Sales,
         codes + CodeLayout{{}, {}} + receipts +
             CodeLayout{{&CodeFacts::country, "Страна"}, {&CodeFacts::currency, "Валюта"}}},
        {TableContent::CheckedSales,
         codes + answers({status, extendedStatus}) + receipts + soldGoods},
        {TableContent::Packages,
         {number,
          identifier,
          {&CodeFacts::package, "Транспортная упаковка"},
          hidden(checkPart),
          hidden(packageCheckPart)}},
        {TableContent::PackageCodes, {number, {&CodeFacts::identifier, "КИТУ (SSCC)"}}},
        {TableContent::Receipts,
         {number,
          identifier,
          {&CodeFacts::receiptDate, "Дата"},
          {&CodeFacts::receiptNumber, "Номер"},
          {&CodeFacts::price, "Цена"},
          {&CodeFacts::productName, "Наименование"}}},
        {TableContent::FoundCodes,
         ownCodes + answers({{&CodeFacts::emissionType, "Тип эмиссии"},
                             {&CodeFacts::emissionDate, "Дата эмиссии"}})},
        {TableContent::SoldCodes, ownCodes + CodeLayout{{&CodeFacts::receiptDate, "Дата (6)"}}},
    };
    return layouts;
}
} // namespace

const CodeLayout &codeLayout(TableContent content)
{
    static const CodeLayout none;
    const auto found = layouts().constFind(content);
    // Both branches are lasting objects, so the reference stays valid. A content without an entry
    // gets the empty layout, in which columnOf() finds nothing.
    return found == layouts().constEnd() ? none : *found;
}

const QStringList &catalogueCardTitles()
{
    // isCatalogueAttribute() compares whole titles with these, so a different spelling or letter
    // case is not recognized.
    static const QStringList titles = {"Тип карточки", "Статус в каталоге", "Детальный статус",
                                       "Id в каталоге", "Категория"};
    return titles;
}

bool isCatalogueAttribute(const QString &title)
{
    // No card may have told an attribute that has a place.
    return title.isEmpty() || variableIn(title) > 0 || catalogueCardTitles().contains(title);
}

// Only the five facts listed here may be asked for; the assertion checks this in debug builds
// alone. Status and extended status come marked as answers, so a later setAnswers() replaces them,
// while marks and check parts stay.
const CodeColumn &columnFor(Fact fact)
{
    static const QList<CodeColumn> added = {mark, checkPart, packageCheckPart,
                                            answers({status}).first(),
                                            answers({extendedStatus}).first()};
    const auto found = std::find_if(added.begin(), added.end(), [fact](const CodeColumn &column) {
        return column.fact == fact;
    });
    Q_ASSERT(found != added.end());
    return *found;
}

// Searches from the left, so the first of two columns with the same fact is found, as in
// factsOf().
int columnOf(const CodeLayout &layout, Fact fact)
{
    for (int i = 0; i < layout.size(); ++i) {
        if (layout.at(i).fact == fact)
            return i;
    }
    return -1;
}

CodeFacts factsOf(const CodeLayout &layout, const GridModel::Row &row)
{
    CodeFacts facts;
    // Going from right to left lets the first column overwrite a later one of the same fact, even
    // with an empty cell. The smaller size keeps short rows within bounds and ignores cells beyond
    // the layout.
    for (qsizetype i = std::min(layout.size(), row.size()) - 1; i >= 0; --i) {
        if (layout.at(i).fact)
            facts.*layout.at(i).fact = row.at(i);
    }
    return facts;
}

// The cells follow the order of `codes`; the number is left empty for the table to fill.
GridModel::Row codeRow(const QString &identifier, const QString &checkPart)
{
    return {QString(), identifier, checkPart};
}

// Empty facts are passed on as well, the number included, so a caller who wants to keep cells
// should start from factsOf(). Columns without a fact are not touched.
void setFacts(GridModel::Row &row, const CodeLayout &layout, const CodeFacts &facts)
{
    for (int i = 0; i < layout.size(); ++i) {
        if (layout.at(i).fact)
            GridModel::put(row, i, facts.*layout.at(i).fact);
    }
}

// In a layout without answers, such as the act's, this writes nothing.
void setAnswers(GridModel::Row &row, const CodeLayout &layout, const CodeFacts &facts)
{
    for (int i = 0; i < layout.size(); ++i) {
        if (layout.at(i).fact && layout.at(i).isAnswer)
            GridModel::put(row, i, facts.*layout.at(i).fact);
    }
}

QString titleWithVariable(const QString &title, int column)
{
    // labelColumn(0) is 2, so "Цена" in column 8 becomes "Цена (6)", which variableIn() reads back
    // as 6.
    return title.isEmpty() ? title : title + " (" + QString::number(column - labelColumn(0)) + ")";
}

int variableIn(const QString &title)
{
    // The number must end the title: "ТН ВЭД 10 (14)" gives 14, not 10. Square brackets need "Pr",
    // round ones may do without it, and four digits do not match.
    static const QRegularExpression number("(?:\\((?:Pr)?([0-9]{1,3})\\)|\\[Pr([0-9]{1,3})\\])$");
    const QRegularExpressionMatch match = number.match(title);
    // Only one of the two groups can match and the other is empty, so joining them gives the
    // number found.
    return match.hasMatch() ? (match.captured(1) + match.captured(2)).toInt() : 0;
}
