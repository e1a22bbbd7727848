/*
 * Decides whether sets can be formed, from two sides: the table of goods with its checked
 * statuses, and the service's answers about the codes of the sets. Both functions go through their
 * conditions in order and return the text for the first that applies, so a later check may rely on
 * the earlier ones having passed. They only read what they are given and show nothing themselves.
 */
#include "set_checks.h"

#include "code_statuses.h"
#include "code_table.h"
#include "known_codes.h"
#include "set_filling.h"

#include <algorithm>
#include <functional>

GoodsFault goodsFault(const CodeTable &goods)
{
    const auto texts = [&](Fact fact) {
        QStringList found;
        const int column = goods.column(fact);
        for (int row = 0; row < goods.rows(); ++row)
            found << goods.text(row, column);
        return found;
    };
    QStringList statuses = texts(&CodeFacts::status);
    statuses.removeDuplicates();
    // One such code is enough to stop, and this comes first because waiting cures it, while the
    // checks below would have the user delete the code.
    if (statuses.contains(CodeStatus::Emitted))
        return {"ОШИБКА!\r\nВ таблице присутствуют коды в статусе ЭМИТИРОВАН\r\n"
                "Они еще не обработаны в базе ГИС МТ\r\nПодождите минуту и попробуйте снова"};
    // With duplicates removed, the list equals this single status only when every row has it.
    // Applied codes mixed with introduced ones don't match here and are listed for deletion below.
    // An empty table doesn't match either and passes every check.
    if (statuses == QStringList(CodeStatus::Applied))
        return {"ВНИМАНИЕ!\r\nВсе коды единиц в таблице в статусе НАНЕСЕН\r\n"
                "Введите коды в оборот, потом сформируйте наборы!",
                true};
    // What remains is neither introduced nor handled above. Sorting keeps the message the same
    // whatever the order of the rows.
    statuses.removeAll(CodeStatus::Introduced);
    statuses.sort();
    if (!statuses.isEmpty())
        return {"ОШИБКА! В таблице найдены коды в статусе " + statuses.join(", ") +
                "\r\nУдалите эти коды и попробуйте заново"};
    if (!texts(&CodeFacts::extendedStatus).filter("УПАКОВАН!").isEmpty())
        return {"ОШИБКА!\r\nВ таблице найдены коды уже состоящие в наборе\r\n"
                "Удалите эти коды и попробуйте заново"};
    if (texts(&CodeFacts::packageType).contains(SetPackageType))
        return {"ОШИБКА!\r\nВ таблице с кодами товаров найдены коды наборов\r\n"
                "Удалите эти коды и попробуйте заново"};
    return {};
}

QString CheckSetCodes(const QStringList &codes, const Json &answers)
{
    const QList<KnownCode> known = readKnownCodes(answers);
    const AskedCodes asked(codes);
    // Places in the asked list, not answers, are collected, so two answers for one code can't make
    // up for a code that was left out.
    QSet<int> told;
    for (const KnownCode &code : known) {
        // Nobody is told to delete a set as a unit because the service has said nothing of it.
        if (const std::optional<int> place = asked.find(code); place && !code.packageType.isEmpty())
            told << *place;
    }
    // Each asked code needs an answer with a package type: 3 codes with 2 places told stop here.
    // Asking about no codes counts as unanswered too.
    const bool isAnswered = !codes.isEmpty() && told.size() == codes.size();
    if (!isAnswered)
        return "ОШИБКА!\r\nНе удалось получить информацию по наборам\r\nПопробуйте проверить позже";
    const auto count = [&](const std::function<bool(const KnownCode &code)> &isWrong) {
        return std::count_if(known.begin(), known.end(), isWrong);
    };
    const auto all = std::ptrdiff_t(known.size());
    const auto amount = [](std::ptrdiff_t number) {
        return "(всего " + QString::number(number) + " шт.)";
    };

    if (const auto units = count([](const KnownCode &code) { return code.packageType != "SET"; }))
        return "ОШИБКА!\r\nВ таблице наборов найдены коды единиц " + amount(units) +
               "\r\nУдалите коды единиц из таблицы наборов и попробуйте заново";
    if (const auto fresh =
            count([](const KnownCode &code) { return code.status == OperatorStatus::Emitted; }))
        return "ОШИБКА!\r\nНе все коды в таблице наборов " + amount(fresh) +
               " готовы к формированию\r\nПодождите пару минут и сформируйте наборы заново";
    // The whole list and a part of it need different advice: with 3 answers, 3 introduced codes
    // leave nothing to form, while 1 can be deleted and the other two used.
    if (const auto introduced =
            count([](const KnownCode &code) { return code.status == OperatorStatus::Introduced; }))
        return introduced == all
                   ? "ОШИБКА!\r\nВсе коды в таблице наборов уже в обороте\r\n"
                     "Сформировать наборы повторно не возможно"
                   : "ОШИБКА!\r\nЧасть кодов в таблице наборов " + amount(introduced) +
                         " уже в обороте\r\nУдалите их из таблицы и попробуйте заново";
    // Contents mean that the code already holds goods, whatever its status says.
    if (const auto formed = count([](const KnownCode &code) { return !code.contents.isEmpty(); }))
        return formed == all ? "ОШИБКА!\r\nВсе коды наборов уже сформированы\r\n"
                               "Сформировать наборы повторно не возможно"
                             : "ОШИБКА!\r\nЧасть кодов наборов " + amount(formed) +
                                   " уже сформирована\r\nУдалите их из таблицы и попробуйте заново";
    return {};
}
