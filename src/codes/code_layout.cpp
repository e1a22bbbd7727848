#include "code_layout.h"

#include "gtin_card_fields.h"

#include <QHash>

#include <algorithm>

namespace
{
const CodeColumn number{&CodeFacts::number, "№"};
const CodeColumn identifier{&CodeFacts::identifier, "КИ (код идентификации)"};
const CodeColumn checkPart{&CodeFacts::checkPart, "Ключ и код проверки"};
const CodeColumn status{&CodeFacts::status, "Статус"};
const CodeColumn extendedStatus{&CodeFacts::extendedStatus, "Расширинный статус"};
const CodeColumn mark{&CodeFacts::mark, "Отметка"};
const CodeColumn productName{&CodeFacts::productName, "Наименование (Pr3)"};

const CodeLayout codes = {number, identifier, checkPart};
const CodeLayout codesWithStatus = codes + CodeLayout{status, extendedStatus};
const CodeLayout ownCodes = codesWithStatus + CodeLayout{productName,
                                                         {&CodeFacts::ownerName, "Владелец (4)"},
                                                         {&CodeFacts::ownerInn, "ИНН (5)"}};

/// They stay through the check before a shipment: the invoice takes its names from here.
const CodeLayout accepted = {{&CodeFacts::actName, "Наименование"},
                             {&CodeFacts::article, "Артикул продавца"},
                             {&CodeFacts::size, "Размер"},
                             {&CodeFacts::contentCount, "Количество"},
                             {},
                             {&CodeFacts::barcode, "Баркод"}};

CodeLayout goods()
{
    // In between stands what the saved list tells; its own first line has the titles.
    CodeLayout layout = codesWithStatus + CodeLayout{productName};
    for (const GtinCardField &field : gtinCardFields()) {
        layout.resize(std::max<qsizetype>(layout.size(), field.column + 1));
        layout[field.column] = {field.fact, field.codeTitle};
    }
    return layout;
}

/// The column of statuses has a title as soon as there are any.
CodeLayout sales(const QString &statusTitle)
{
    return codes +
           CodeLayout{{&CodeFacts::status, statusTitle},     {&CodeFacts::extendedStatus, {}},
                      {&CodeFacts::receiptNumber, "№ чека"}, {&CodeFacts::receiptDate, "Дата чека"},
                      {&CodeFacts::cashRegister, "№ ККТ"},   {&CodeFacts::price, "Цена"},
                      {&CodeFacts::operation, "Операция"}};
}

const QHash<TableContent, CodeLayout> &layouts()
{
    static const QHash<TableContent, CodeLayout> layouts = {
        {TableContent::Codes, codes},
        {TableContent::Statuses,
         codesWithStatus + CodeLayout{productName,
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
                                      {&CodeFacts::contentCount, "Вложения"}}},
        {TableContent::ShippedCodes,
         codes + CodeLayout{status, {&CodeFacts::extendedStatus, "Описание ошибки"}} + accepted +
             CodeLayout{{&CodeFacts::ownerInn, "ИНН Владельца"},
                        {&CodeFacts::ownerName, "Владелец"},
                        {&CodeFacts::productName, "Наименование в ЧЗ"}}},
        {TableContent::Act, codes + CodeLayout{{}, {}} + accepted},
        {TableContent::AcceptedGoods,
         codes + CodeLayout{{},
                            {&CodeFacts::productName, "Описание товаров"},
                            {&CodeFacts::barcode, "EAN-13"}}},
        {TableContent::ReportedCodes,
         codes + CodeLayout{status, {&CodeFacts::extendedStatus, "Результат обработки"}}},
        {TableContent::Goods, goods()},
        {TableContent::Catalogue,
         {number,
          identifier,
          {checkPart.fact, checkPart.title, true},
          status,
          {&CodeFacts::catalogueStatus, "Статус в каталоге"},
          productName}},
        {TableContent::Gtins,
         {number,
          {&CodeFacts::identifier, "GTIN"},
          {&CodeFacts::contentCount, "Количество"},
          {&CodeFacts::ownerInn, "ИНН Владельца"},
          {nullptr, "Фильтр"},
          {&CodeFacts::productName, "Наименование товара [Pr3]"}}},
        {TableContent::ProducerCodes,
         codes + CodeLayout{{&CodeFacts::productName, "Наименование (Pr3)"},
                            {&CodeFacts::gtin, "Код товара (GTIN)"}}},
        {TableContent::Comparison, codes + CodeLayout{{&CodeFacts::mark, "Статус"}}},
        {TableContent::Sales,
         sales({}) + CodeLayout{{&CodeFacts::country, "Страна"}, {&CodeFacts::currency, "Валюта"}}},
        {TableContent::CheckedSales,
         sales(status.title) + CodeLayout{{&CodeFacts::ownerInn, "ИНН владельца"},
                                          {&CodeFacts::productName, "Наименование"},
                                          {&CodeFacts::productGroup, "ТГ"},
                                          {&CodeFacts::agentInn, "ИНН агента"}}},
        {TableContent::Packages,
         {number,
          identifier,
          {&CodeFacts::package, "Транспортная упаковка"},
          {&CodeFacts::checkPart, {}, true},
          {&CodeFacts::packageCheckPart, {}, true}}},
        {TableContent::PackageCodes, {number, {&CodeFacts::identifier, "КИТУ (SSCC)"}}},
        {TableContent::Receipts,
         {number,
          identifier,
          {&CodeFacts::receiptDate, "Дата"},
          {&CodeFacts::receiptNumber, "Номер"},
          {&CodeFacts::price, "Цена"},
          {&CodeFacts::productName, "Наименование"}}},
        {TableContent::FoundCodes,
         ownCodes + CodeLayout{{&CodeFacts::emissionType, "Тип эмиссии"},
                               {&CodeFacts::emissionDate, "Дата эмиссии"}}},
        {TableContent::SoldCodes, ownCodes + CodeLayout{{&CodeFacts::receiptDate, "Дата (6)"}}},
    };
    return layouts;
}

/// Columns that had nothing to show were saved without a title.
bool fits(const CodeLayout &layout, const QStringList &titles)
{
    for (qsizetype i = 0; i < titles.size(); ++i) {
        const QString &own = i < layout.size() ? layout.at(i).title : QString();
        if (!titles.at(i).isEmpty() && !own.isEmpty() && titles.at(i) != own)
            return false;
    }
    return titles.size() <= layout.size();
}
} // namespace

const CodeLayout &codeLayout(TableContent content)
{
    static const CodeLayout none;
    const auto found = layouts().constFind(content);
    return found == layouts().constEnd() ? none : *found;
}

const CodeColumn &columnFor(Fact fact)
{
    static const QList<CodeColumn> added = {mark, checkPart, status, extendedStatus};
    const auto found = std::find_if(added.begin(), added.end(), [fact](const CodeColumn &column) {
        return column.fact == fact;
    });
    Q_ASSERT(found != added.end());
    return *found;
}

CodeLayout layoutWithTitles(const QStringList &titles, TableSource source)
{
    if (!titles.isEmpty() && titles.last() == mark.title)
        return layoutWithTitles(titles.sliced(0, titles.size() - 1), source) + CodeLayout{mark};

    // In place of the check parts, whose own columns have no title.
    const bool hasPackages = titles.value(columnOf(codes, &CodeFacts::checkPart))
                                 .contains("упаковк", Qt::CaseInsensitive);
    QList<TableContent> candidates = {TableContent::Codes,      TableContent::Statuses,
                                      TableContent::Receipts,   TableContent::ReportedCodes,
                                      TableContent::Goods,      TableContent::ProducerCodes,
                                      TableContent::FoundCodes, TableContent::SoldCodes,
                                      TableContent::Act,        TableContent::AcceptedGoods};
    const int identifierColumn = columnOf(codes, &CodeFacts::identifier);
    const bool hasGtins = titles.value(identifierColumn) ==
                          codeLayout(TableContent::Gtins).at(identifierColumn).title;
    if (hasGtins)
        candidates = {TableContent::Gtins};
    else if (isMarketplace(source))
        candidates = {TableContent::Sales, TableContent::CheckedSales};
    else if (source == TableSource::Agregat || hasPackages)
        candidates = {TableContent::Packages};
    const auto fitting =
        std::find_if(candidates.begin(), candidates.end(),
                     [&titles](TableContent content) { return fits(codeLayout(content), titles); });
    CodeLayout layout = fitting != candidates.end() ? codeLayout(*fitting)
                        : source == TableSource::CZ && !hasPackages && !hasGtins
                            ? codes
                            : codeLayout(candidates.first());
    layout.resize(titles.size());
    for (qsizetype i = 0; i < titles.size(); ++i) {
        // What stands in an untitled column was not written by this program.
        if (titles.at(i).isEmpty() && !layout.at(i).title.isEmpty() && i >= codes.size())
            layout[i].fact = nullptr;
        layout[i].title = titles.at(i);
    }
    return layout;
}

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
    for (qsizetype i = 0; i < std::min(layout.size(), row.size()); ++i) {
        if (layout.at(i).fact)
            facts.*layout.at(i).fact = row.at(i);
    }
    return facts;
}

GridModel::Row codeRow(const QString &identifier, const QString &checkPart)
{
    return {QString(), identifier, checkPart};
}

void setFacts(GridModel::Row &row, const CodeLayout &layout, const CodeFacts &facts)
{
    for (int i = 0; i < layout.size(); ++i) {
        if (layout.at(i).fact)
            GridModel::put(row, i, facts.*layout.at(i).fact);
    }
}

QString titleWithVariable(const QString &title, int column)
{
    return title.isEmpty() ? title : title + " (" + QString::number(column - labelColumn(0)) + ")";
}
