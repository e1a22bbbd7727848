#include "column_key.h"

#include "text.h"

#include <algorithm>

namespace
{
struct NamedFact {
    Fact fact;
    QString name; ///< in settings files: never to be changed
};
const QList<NamedFact> factNames = {
    {&CodeFacts::number, "number"},
    {&CodeFacts::identifier, "identifier"},
    {&CodeFacts::checkPart, "checkPart"},
    {&CodeFacts::mark, "mark"},
    {&CodeFacts::status, "status"},
    {&CodeFacts::extendedStatus, "extendedStatus"},
    {&CodeFacts::productName, "productName"},
    {&CodeFacts::brand, "brand"},
    {&CodeFacts::gtin, "gtin"},
    {&CodeFacts::emissionType, "emissionType"},
    {&CodeFacts::turnoverType, "turnoverType"},
    {&CodeFacts::packageType, "packageType"},
    {&CodeFacts::ownerName, "ownerName"},
    {&CodeFacts::ownerInn, "ownerInn"},
    {&CodeFacts::producerName, "producerName"},
    {&CodeFacts::producerInn, "producerInn"},
    {&CodeFacts::emissionDate, "emissionDate"},
    {&CodeFacts::customsCode, "customsCode"},
    {&CodeFacts::permitKind, "permitKind"},
    {&CodeFacts::permitNumber, "permitNumber"},
    {&CodeFacts::permitDate, "permitDate"},
    {&CodeFacts::productGroup, "productGroup"},
    {&CodeFacts::expirationDate, "expirationDate"},
    {&CodeFacts::contentCount, "contentCount"},
    {&CodeFacts::agentInn, "agentInn"},
    {&CodeFacts::actName, "actName"},
    {&CodeFacts::article, "article"},
    {&CodeFacts::size, "size"},
    {&CodeFacts::barcode, "barcode"},
    {&CodeFacts::catalogueStatus, "catalogueStatus"},
    {&CodeFacts::printedName, "printedName"},
    {&CodeFacts::price, "price"},
    {&CodeFacts::receiptNumber, "receiptNumber"},
    {&CodeFacts::receiptDate, "receiptDate"},
    {&CodeFacts::cashRegister, "cashRegister"},
    {&CodeFacts::operation, "operation"},
    {&CodeFacts::country, "country"},
    {&CodeFacts::currency, "currency"},
    {&CodeFacts::package, "package"},
    {&CodeFacts::packageCheckPart, "packageCheckPart"},
};

const QString byFact = "fact:";
const QString byTitle = "title:";
const QString byPlace = "place:";
} // namespace

QString columnKey(const CodeLayout &layout, int column)
{
    const CodeColumn wanted = layout.value(column);
    const auto known =
        std::find_if(factNames.begin(), factNames.end(),
                     [&](const NamedFact &named) { return named.fact == wanted.fact; });
    if (wanted.fact && known != factNames.end())
        return byFact + known->name;
    const QString title = wanted.title.simplified(); // a settings file keeps no blanks at the end
    return title.isEmpty() ? byPlace + QString::number(column) : byTitle + title;
}

int columnWithKey(const CodeLayout &layout, const QString &key)
{
    if (key.startsWith(byPlace)) {
        const int column = toInteger(key.sliced(byPlace.size())).value_or(-1);
        return column < layout.size() ? column : -1;
    }
    for (int column = 0; column < layout.size(); ++column) {
        if (columnKey(layout, column) == key)
            return column;
    }
    return -1;
}
