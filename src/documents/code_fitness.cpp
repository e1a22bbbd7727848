#include "code_fitness.h"

#include "code_statuses.h"
#include "code_table.h"
#include "counted.h"

#include <QHash>

namespace
{
/// Whether it says what the operator makes of the code, rather than why nobody knows.
bool isTold(const QString &status)
{
    static const QSet<QString> told = {
        CodeStatus::Emitted,        CodeStatus::Applied,
        CodeStatus::Introduced,     CodeStatus::Recycled,
        CodeStatus::Retired,        CodeStatus::WrittenOff,
        CodeStatus::Disaggregation, CodeStatus::ReservedNotUsed,
        CodeStatus::WaitShipment,   CodeStatus::IntroducedReturned,
        CodeStatus::Disaggregated,  CodeStatus::Exported,
        CodeStatus::LoanRetired,    CodeStatus::RemarkRetired,
        CodeStatus::AppliedNotPaid, CodeStatus::CustomsRefused,
        CodeStatus::CustomsWaiting, CodeStatus::CustomsControl,
        CodeStatus::NotFound,
    };
    return told.contains(status);
}
} // namespace

const QStringList &invoicedStatuses()
{
    static const QStringList circulating = {CodeStatus::Introduced, CodeStatus::IntroducedReturned};
    return circulating;
}

const QStringList &fittingStatuses(TurnoverDocument::Type type)
{
    static const QStringList any;
    static const QStringList fresh = {CodeStatus::Emitted, CodeStatus::Applied};
    static const QStringList applied = {CodeStatus::Applied};
    static const QStringList sold = {CodeStatus::Retired, CodeStatus::LoanRetired};
    static const QStringList packable = fresh + invoicedStatuses();
    // Without a default, so that the compiler asks for a new type.
    switch (type) {
    case TurnoverDocument::CROSSBORDER:
    case TurnoverDocument::LK_CONTRACT_COMMISSIONING:
    case TurnoverDocument::LK_INDI_COMMISSIONING:
    case TurnoverDocument::LK_KM_CANCELLATION:
    case TurnoverDocument::LP_FTS_INTRODUCE:
    case TurnoverDocument::LP_GOODS_IMPORT:
    case TurnoverDocument::LP_INTRODUCE_GOODS:
    case TurnoverDocument::LP_INTRODUCE_OST:
        return fresh;
    case TurnoverDocument::LK_REMARK:
        return applied;
    case TurnoverDocument::EAS_CROSSBORDER_EXPORT:
    case TurnoverDocument::LK_APPLIED_KM_CANCELLATION:
    case TurnoverDocument::LK_RECEIPT:
    case TurnoverDocument::SETS_AGGREGATION:
    case TurnoverDocument::WRITE_OFF:
        return invoicedStatuses();
    case TurnoverDocument::LP_RETURN:
        return sold;
    case TurnoverDocument::AGGREGATION_DOCUMENT:
    case TurnoverDocument::REAGGREGATION_DOCUMENT:
        return packable;
    case TurnoverDocument::ATK_AGGREGATION:
    case TurnoverDocument::ATK_DISAGGREGATION:
    case TurnoverDocument::ATK_TRANSFORMATION:
    case TurnoverDocument::CIS_INFORMATION_CHANGE:
    case TurnoverDocument::DISAGGREGATION_DOCUMENT:
    case TurnoverDocument::LK_GTIN_RECEIPT_CANCEL:
    case TurnoverDocument::LK_RECEIPT_CANCEL:
    case TurnoverDocument::LP_ACCEPT_GOODS:
        return any;
    }
    return any;
}

CodeFitness codeFitness(const CodeTable &table, const QStringList &codes,
                        const QStringList &fitting)
{
    CodeFitness fitness;
    if (fitting.isEmpty())
        return fitness;
    const int column = table.column(&CodeFacts::status);
    QHash<QString, QString> statuses;
    for (int row = 0; row < table.rows(); ++row)
        statuses.insert(table.text(row, CodeTable::Identifier), table.text(row, column));
    for (const QString &code : codes) {
        const QString status = statuses.value(code);
        if (!isTold(status)) {
            ++fitness.unknown;
            continue;
        }
        fitness.isAnyKnown = true;
        if (fitting.contains(status))
            continue;
        ++fitness.unfit;
        if (!fitness.wrongStatuses.contains(status))
            fitness.wrongStatuses << status;
    }
    return fitness;
}

QString CodeFitness::text() const
{
    const auto codes = [](int count) { return counted(count, u"код", u"кода", u"кодов"); };
    QStringList parts;
    if (unfit > 0)
        parts << "Не подходит статус: " + codes(unfit) + " (" + wrongStatuses.join(", ") + ")";
    if (unknown > 0)
        parts << (isAnyKnown ? "Статус не проверен: " + codes(unknown)
                             : u"Статус кодов не проверен"_qs);
    return parts.join(". ");
}
