/*
 * Measures how long ReportedSales takes to read its notes and find one sale, against reading the
 * same file and splitting it into lines. writeSales() has the class itself note a single sale,
 * then multiplies those bytes, so the format is always the one the class writes.
 */
#include "bench_notes.h"

#include "measure.h"
#include "reported_sales.h"
#include "sold_receipt.h"
#include "whole_file.h"

namespace
{
const QString inn = "7700000016";

/// Each sale as it is noted before it goes and once its document exists.
void writeSales(const QString &fileName, int count)
{
    // The placeholder has 13 characters, as many as the padded number that replaces it, so the
    // notes keep their lengths.
    const QString code = "010460123456789021<NUMBER-----<";
    const SoldReceipt receipt{
        "<NUMBER-----<", QDate(2026, 3, 5), "7281440500123456", {{0, code, 725}}};
    ReportedSales sales(fileName, inn);
    if (!sales.noteSending(receipt) ||
        !sales.noteDocument(receipt, "4f3c2a10-9b1d-4c2e-8f3a-<NUMBER-----<"))
        qFatal("The sales can't be noted");
    const QByteArray pattern = readWholeFile(fileName).value_or(QByteArray());
    QByteArray notes;
    // Number 7 becomes 0000000000007 in every place of both notes; read() looks for that very
    // code.
    for (int i = 0; i < count; ++i)
        notes += QByteArray(pattern).replace("<NUMBER-----<",
                                             QByteArray::number(i).rightJustified(13, '0'));
    if (!writeWholeFile(fileName, notes))
        qFatal("The notes can't be written");
}
} // namespace

int benchNotes(const QString &folder)
{
    const QString fileName = folder + "/sales.txt";
    writeSales(fileName, codeCount);
    const auto read = [&] {
        const ReportedSales sales(fileName, inn);
        if (!sales.lastSale("0104601234567890210000000000007"))
            qFatal("A sale isn't known");
    };
    const auto cutLines = [&] {
        // Two notes for each sale, so at least twice as many lines as codes.
        if (readWholeFile(fileName).value_or(QByteArray()).split('\n').size() < 2 * codeCount)
            qFatal("Notes are missing");
    };
    return !compare(
        "Notes of reported sales / cutting their lines", 3, [&] { return freshMilliseconds(read); },
        [&] { return freshMilliseconds(cutLines); });
}
