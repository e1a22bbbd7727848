/*
 * Asks the service about the codes in a range of table rows and writes the answers back into those
 * rows. InfoRangeCISTrueApi() gathers the codes, sends them and hands the parsed answer to
 * showStatuses() after a 200, or to showErrors() after a refusal that gives no reason of its own.
 * AskedCodes ties the answers to the rows: its places are offsets from firstRow, so the rows must
 * keep their positions from the gathering to the writing.
 */
#include "code_status.h"

#include "code_information.h"
#include "code_statuses.h"
#include "code_table.h"
#include "known_codes.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "text.h"

namespace
{
/// The codes of the rows, from the first to the last.
QStringList identifiersOf(const CodeTable &table, int first, int last)
{
    // A blank row adds an empty string instead of being skipped, so that index i of the list stays
    // row first + i.
    QStringList identifiers;
    for (int row = first; row <= last; ++row)
        identifiers << trimmedText(table.text(row, CodeTable::Identifier));
    return identifiers;
}

QString extendedStatus(const KnownCode &code)
{
    // The order of the checks decides what the user sees. A withdrawn code shows its reason even
    // when it still has a package; without a reason it goes on to the package and then to the
    // service's extended status, like any other code.
    const bool isGone =
        code.status == OperatorStatus::Retired || code.status == OperatorStatus::WrittenOff;
    if (isGone && !code.withdrawReason.isEmpty())
        return LK_Prichina(code.withdrawReason);
    if (code.package.size() == 25)
        return "УПАКОВАН! ATK=" + code.package;
    if (!code.package.isEmpty())
        return "УПАКОВАН! КИТУ=" + code.package;
    return StatusExKM(code.extendedStatus);
}

void readProduct(CodeFacts &facts, const KnownCode &code)
{
    // An error takes the place of the product name, so it is seen in the same column.
    facts.productName = code.error.isEmpty() ? code.productName : code.error;
    facts.brand = code.brand;
    facts.gtin = code.gtin;
    facts.emissionType = EmissionType(code.emissionType);
    facts.turnoverType = code.turnoverType;
    facts.packageType = code.packageType.isEmpty() ? QString() : PackageTypeKM(code.packageType);
    facts.ownerName = code.ownerName;
    facts.ownerInn = code.ownerInn;
    facts.producerName = code.producerName;
    facts.producerInn = code.producerInn;
    facts.emissionDate = ApiDateToText(code.emitted);
    facts.customsCode = code.customsCode;
    // The table has room for one permit, so the first is shown and the rest are passed over.
    if (!code.permits.isEmpty()) {
        const KnownCode::Permit &permit = code.permits.first();
        facts.permitKind = CertDocType(permit.type);
        facts.permitNumber = permit.number;
        facts.permitDate = ApiDateToText(permit.date);
    }
    facts.productGroup = code.productGroup;
    facts.expirationDate = ApiDateToText(code.expires);
    // A code with no contents leaves the field empty rather than showing 0.
    if (!code.contents.isEmpty())
        facts.contentCount = QString::number(code.contents.size());
}

/// What else there is a marketplace's report tells itself.
void readSoldProduct(CodeFacts &facts, const KnownCode &code)
{
    if (!code.package.isEmpty())
        facts.extendedStatus = "УПАКОВАН";
    facts.ownerInn = code.ownerInn;
    facts.productName = code.productName;
    facts.productGroup = code.productGroup;
    facts.agentInn = code.agentInn;
}

void showStatuses(CodeTable &table, int firstRow, const AskedCodes &asked,
                  const QList<KnownCode> &known)
{
    // Lives until the function returns, so the change of columns and the filling of rows both fall
    // within it.
    const GridModel::OneChange change(table);
    const bool marketplace = isMarketplace(table.SourceKind());
    table.setDetails(codeLayout(marketplace ? TableContent::CheckedSales : TableContent::Statuses));
    // Must be read after setDetails(), which sets the columns; the facts are written by this
    // layout.
    const CodeLayout layout = table.layout();
    table.editRows([&](std::vector<GridModel::Row> &rows) {
        for (const KnownCode &code : known) {
            CodeFacts facts;
            facts.status = StatusKM(code.status);
            facts.extendedStatus = extendedStatus(code);
            if (marketplace)
                readSoldProduct(facts, code);
            else
                readProduct(facts, code);
            // A code asked about twice fills both rows: with firstRow 10 and places 0 and 3, these
            // are rows 10 and 13. An answer that matches none of the asked codes has no places and
            // is dropped.
            for (const int place : asked.places(code))
                setAnswers(rows[std::size_t(firstRow + place)], layout, facts);
        }
    });
}

void showErrors(CodeTable &table, int firstRow, const AskedCodes &asked,
                const QList<KnownCode> &known)
{
    const GridModel::OneChange change(table);
    const int status = table.needColumn(&CodeFacts::status);
    const int explanation = table.needColumn(&CodeFacts::extendedStatus);
    // Codes that were asked about before may have their statuses there.
    bool isFilled = false;
    // Looks through the whole table, not just the asked range, and has to run before the errors
    // are written below, or those would count as earlier explanations and the title would never
    // change.
    for (int row = 0; row < table.rows() && !isFilled; ++row)
        isFilled = !table.text(row, explanation).isEmpty();
    if (!isFilled)
        table.setTitle(explanation, ErrorsTitle);
    for (const KnownCode &code : known) {
        for (const int place : asked.places(code)) {
            table.setText(firstRow + place, status, CodeStatus::Error);
            table.setText(firstRow + place, explanation, code.error + " " + code.productGroup);
        }
    }
}
} // namespace

RangeStatus InfoRangeCISTrueApi(OperatorExchange &exchange, CodeTable &table, int firstRow,
                                int lastRow)
{
    QStringList identifiers = identifiersOf(table, firstRow, lastRow);
    // Has to be built before the blanks are removed, since its places are row offsets. For rows
    // "A", "", "B" the service is sent two codes, yet B keeps place 2 and its answer lands in the
    // third row.
    const AskedCodes asked(identifiers);
    identifiers.removeAll(QString());
    const HttpReply reply = GetInfoCIS(exchange, identifiers);
    RangeStatus status;
    status.code = reply.code;
    // Nothing came back, so the table stays untouched and the message empty.
    if (reply.code == 0)
        return status;
    if (reply.code == 200 && reply.body.isEmpty()) {
        status.code = RangeStatus::EmptyAnswer;
        return status;
    }

    const Json answer = readAnswer(reply);
    const QList<KnownCode> known = readKnownCodes(answer);
    // A 200 whose answer holds no codes is reported as NoResults instead, so a caller that sees
    // 200 knows that statuses were written.
    if (reply.code == 200) {
        status.isFilled = !known.isEmpty();
        if (!known.isEmpty())
            showStatuses(table, firstRow, asked, known);
        else
            status.code = RangeStatus::NoResults;
        return status;
    }

    // The service's own reason goes to the caller and leaves the table alone. Without one, the
    // errors of the single codes are written into their rows, but isFilled stays false.
    const QString reason = textOf(answer, "error_message");
    if (!reason.isEmpty())
        status.message = "Ошибка (" + QString::number(reply.code) + "): " + reason;
    else if (!known.isEmpty())
        showErrors(table, firstRow, asked, known);
    return status;
}
