#include "package_contents.h"

#include "busy.h"
#include "code_information.h"
#include "code_questions.h"
#include "code_table.h"
#include "dialogs.h"
#include "known_codes.h"
#include "marking_code.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "service_failure.h"
#include "text.h"
#include "unsaved_codes.h"

#include <QRegularExpression>

namespace
{
/// "01", GTIN, "21" and a short serial number: a unit, though as long as some package codes.
bool isShortUnit(const QString &code)
{
    static const QRegularExpression form("^01[0-9]{14}21.{7}$");
    return form.match(code).hasMatch();
}

bool isPackage(const QString &code)
{
    return isPackageCode(code) || (code.size() == 25 && !isShortUnit(code));
}

bool isUnit(const QString &code)
{
    return code.size() == 31 || code.size() == 24 || isShortUnit(code);
}

bool wantsToGoOn(QWidget *asking, const QString &package, const QString &failure)
{
    return Dialogs::instance().message(
               asking, {.icon = QMessageBox::Critical,
                        .title = "Ошибка просмотра упаковки",
                        .text = failure + "\r\n\r\nНе удалось просмотреть коды в упаковке " +
                                package + "\r\nПродолжить проверку?",
                        .buttons = QMessageBox::Yes | QMessageBox::No}) == QMessageBox::Yes;
}
} // namespace

PackageContents GetPackageChildren(OperatorExchange &exchange, const QString &package)
{
    const HttpReply reply = GetInfoCIS(exchange, {package});
    const Json answer = readAnswer(reply);
    if (reply.code != 200 || !answer.is_array())
        return {.failure = failureText(Service::Monitoring, reply)};
    const QList<KnownCode> known = readKnownCodes(answer);
    const KnownCode code = known.isEmpty() ? KnownCode{} : known.first();
    if (!code.contents.isEmpty())
        return {.codes = code.contents};
    if (code.identifier.isEmpty())
        return {.failure = "Упаковка (КИТУ, КИГУ, АТК) " + package + " не найдена в системе"};
    if (!code.error.isEmpty())
        return {.failure = code.error};
    return {.failure = "Код " + package + " не содержит вложенных элементов"};
}

void openPackages(QWidget *asking, OperatorExchange &exchange, CodeTable &table)
{
    const QString howTo = "Считайте КИТУ (КИГУ) сканером или загрузите из csv (pdf).";
    if (table.isEmpty()) {
        showError(asking, "Не введено ни одного кода маркировки, смотреть нечего!\r\n" + howTo);
        return;
    }
    SortKode(asking, table, false);
    QStringList packages;
    std::vector<GridModel::Row> units;
    const int checkParts = table.column(&CodeFacts::checkPart);
    for (int row = 0; row < table.rows(); ++row) {
        const QString code = trimmedText(table.text(row, CodeTable::Identifier));
        if (isPackage(code))
            packages << code;
        else if (isUnit(code))
            units.push_back(codeRow(code, table.text(row, checkParts)));
    }
    if (packages.isEmpty()) {
        showError(asking, "В таблице отсутствуют КИТУ (КИГУ), смотреть нечего!\r\n" + howTo);
        return;
    }

    std::vector<GridModel::Row> rows;
    std::vector<GridModel::Row> closed; // packages of which nothing is known stay in the table
    bool goesOn = true;
    auto busy = std::make_optional<Busy>(asking);
    for (qsizetype i = 0; i < packages.size(); ++i) {
        const QString &package = packages.at(i);
        PackageContents contents;
        if (goesOn) {
            busy->progress("Просмотр кодов в упаковках", int(i), int(packages.size()));
            contents = GetPackageChildren(exchange, package);
        }
        for (const QString &code : std::as_const(contents.codes))
            rows.push_back(codeRow(code));
        if (contents.codes.isEmpty())
            closed.push_back(codeRow(package));
        if (!contents.failure.isEmpty()) {
            busy.reset(); // its hourglass and bar would stand over the question
            goesOn = wantsToGoOn(asking, package, contents.failure);
            busy.emplace(asking);
        }
    }
    if (rows.empty())
        return;
    rows.insert(rows.end(), units.begin(), units.end());
    rows.insert(rows.end(), closed.begin(), closed.end());
    table.load(std::move(rows), codeLayout(TableContent::Codes), TableSource::CZ);
}

void openPackage(QWidget *asking, OperatorExchange &exchange, const QString &package)
{
    ProgramState &state = exchange.state();
    if (!mayLoseCodes(asking, state))
        return;
    state.codeTable.load({codeRow(package)}, codeLayout(TableContent::Codes), TableSource::CZ);
    openPackages(asking, exchange, state.codeTable);
}
