#include "unfit_codes.h"

#include "code_statuses.h"
#include "code_table.h"

UnfitCodes unfitCodes(const CodeTable &table, const QString &ownerInn)
{
    int withdrawn = 0;
    int wrongStatus = 0;
    int foreign = 0;
    UnfitCodes unfit;
    for (int row = 0; row < table.rows(); ++row) {
        const CodeFacts code = factsOf(table, row);
        const bool isForeign = code.ownerInn != ownerInn;
        withdrawn += code.status == CodeStatus::Retired;
        wrongStatus += code.status != CodeStatus::Retired && code.status != CodeStatus::Introduced;
        foreign += isForeign;
        if (isForeign || code.status != CodeStatus::Introduced)
            unfit.identifiers << code.identifier;
    }
    for (const auto &[text, count] :
         {std::pair(QString("Коды выбыли из оборота"), withdrawn),
          std::pair(QString("Коды в недопустимом статусе"), wrongStatus),
          std::pair(QString("Вы не являетесь владельцем кодов"), foreign)}) {
        if (count > 0)
            unfit.told += text + " (" + QString::number(count) + " шт.)\r\n";
    }
    return unfit;
}
