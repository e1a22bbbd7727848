/*
 * Runs CheckKodsForUPD against a practice server and scripted dialogs, and compares its verdict
 * with the marks left in the code table. A test fills the table through SendingCompany or by hand,
 * bends a unit's record or the server's answer where it needs to, and then looks at the returned
 * bool, the dialogs and the rows. The function works on the table in company.state, so marks and
 * deletions left by one call are what the next call starts from.
 */
#include "shipment_check.h"

#include "scripted_dialogs.h"
#include "sending_company.h"
#include "test_registry.h"

#include <QTest>

class TestShipmentCheck : public QObject
{
    Q_OBJECT

    const QString infoPath = "/api/v3/true-api/cises/info";

    /// What the table tells of each code besides the code.
    static QStringList findings(const CodeTable &table)
    {
        // Joins the two fields as status|extendedStatus, so a row without marks reads as a lone
        // bar.
        QStringList findings;
        for (int row = 0; row < table.rows(); ++row) {
            const CodeFacts facts = factsOf(table, row);
            findings << facts.status + "|" + facts.extendedStatus;
        }
        return findings;
    }

private slots:
    void everyFaultIsNamed()
    {
        SendingCompany company;
        company.loadCodes({"INTRODUCED", "RETIRED", "INTRODUCED"});
        CodeTable &table = company.state.codeTable;
        // The code keeps its valid status and only changes hands, so row 2 can fail on ownership
        // alone.
        company.stand.books.change(table.text(2, CodeTable::Identifier),
                                   [](MarkedUnit &unit) { unit.ownerInn = "7707083893"; });
        // Row 0 is the sound original. The added rows repeat it twice, then give 30 characters
        // plus a Cyrillic letter, which makes 31 and passes the length check, then the bare 30,
        // one short of the minimum. The 18 digits are not measured against 31: they are asked
        // about and come back as not found.
        const QString good = table.text(0, CodeTable::Identifier);
        for (const QString &code :
             {good, good, good.first(30) + "ф", good.first(30), QString("046012345678901234")})
            table.addRow({"", code});

        // The counts differ in kind. Two rows repeat the first code, but it is one code that is
        // duplicated, so that line says 1. The two bad statuses are the RETIRED code and the 18
        // digits that were not found.
        const QString summary = "ВНИМАНИЕ! Обнаружены ошибки и УПД будет отклонен:\r\n"
                                "Дубликаты 1 кодов;\r\n"
                                "Русские символы в кодах. Всего 1 шт.;\r\n"
                                "Длина кода меньше минимальной (31). Всего 1 шт.;\r\n"
                                "Не допустимый статус кода для отгрузки. Всего 2 шт.;\r\n"
                                "Вам не принадлежат 1 кодов\r\n"
                                "\r\n        УДАЛИТЬ ОШИБОЧНЫЕ КОДЫ?";
        {
            // Cancel makes the check fail but leaves the rows and their marks in place, and the
            // comparison below depends on that.
            ScriptedDialogs dialogs({{summary, QMessageBox::Cancel}});
            QVERIFY(!CheckKodsForUPD(nullptr, company.exchange));
        }
        const QString owner = factsOf(table, 2).ownerName;
        // An empty name would still match the expected list, because both sides take it from the
        // same field.
        QVERIFY(!owner.isEmpty());
        // Messages count rows from 1, so both repeats point to row 0 of the table.
        QCOMPARE(
            findings(table),
            QStringList({"В ОБОРОТЕ|", "ERROR|Не допустимый статус кода (ВЫБЫЛ)",
                         "ERROR|Собственник кода " + owner, "ERROR|Повторяющийся код из строки 1",
                         "ERROR|Повторяющийся код из строки 1", "ERROR|Русские символы в коде",
                         "ERROR|Длина кода меньше минимального (31)",
                         "НЕ НАЙДЕН|Не допустимый статус кода ()"}));

        // The marks of the first check are no answers to the second.
        ScriptedDialogs dialogs({{summary, QMessageBox::Ok}});
        // Ok deletes seven of the eight rows. Of a repeated code the first row survives, not the
        // last.
        QVERIFY(CheckKodsForUPD(nullptr, company.exchange));
        QCOMPARE(table.rows(), 1);
        QCOMPARE(table.text(0, CodeTable::Identifier), good);
        // The remaining row has to pass without a question, since the script's single answer is
        // used up.
        QVERIFY(CheckKodsForUPD(nullptr, company.exchange));
    }

    void shortenedCodeIsNoUnknownOne()
    {
        SendingCompany company;
        company.loadCodes({"INTRODUCED", "INTRODUCED"});
        CodeTable &table = company.state.codeTable;
        const auto known = [&](const QString &code, const QString &asked) {
            return Json{{"cisInfo",
                         {{"cis", code},
                          {"requestedCis", asked},
                          {"status", "INTRODUCED"},
                          {"ownerInn", company.state.participant.inn()}}}};
        };
        const QString first = table.text(0, CodeTable::Identifier);
        const QString second = table.text(1, CodeTable::Identifier);
        // One code comes back cut to 25 characters without the text that was asked, the other with
        // nothing but that text. Either field must be enough to find the row. Otherwise the code
        // would count as not found and raise the deletion question, for which no answer is
        // scripted.
        company.stand.server.answerNext(
            infoPath, {200, toBytes(Json::array({known(first.first(25), ""), known("", second)}))});
        const ScriptedDialogs dialogs;
        QVERIFY(CheckKodsForUPD(nullptr, company.exchange));
        QCOMPARE(table.rows(), 2);
    }

    void nothingIsLeft()
    {
        SendingCompany company;
        company.state.codeTable.load({{"", "short"}, {"", "shorter"}},
                                     codeLayout(TableContent::Codes), TableSource::CZ);
        // Both codes are under 31 characters, so the deletion empties the table. The check must
        // then return false, although the user answered Ok.
        ScriptedDialogs dialogs({{"Всего 2 шт.;", QMessageBox::Ok},
                                 {"Не осталось ни одного кода для отгрузки", QMessageBox::Ok}});
        QVERIFY(!CheckKodsForUPD(nullptr, company.exchange));
        QVERIFY(company.state.codeTable.isEmpty());
        QCOMPARE(company.stand.server.requests(infoPath).size(), 0); // there was nothing to ask
    }

    void withoutAnswerNothingIsConcluded()
    {
        SendingCompany company;
        company.loadCodes({"INTRODUCED"});
        const QStringList untouched = {"|"};
        {
            // With the connection cut there is no HTTP status, and the message shows 0. The row
            // must stay unmarked, because a failed request says nothing about the code.
            company.stand.server.disturbNext(infoPath, PracticeServer::Trouble::HangUp);
            ScriptedDialogs dialogs({{"ОШИБКА (0) при получении", QMessageBox::Ok}});
            QVERIFY(!CheckKodsForUPD(nullptr, company.exchange));
            QCOMPARE(findings(company.state.codeTable), untouched);
        }
        {
            // A successful answer without entries is no verdict either: it ends the check with a
            // message and must not lead to an offer to delete the codes.
            company.stand.server.answerNext(infoPath, {200, "[]"});
            ScriptedDialogs dialogs({{"Не удалось получить информацию по кодам", QMessageBox::Ok},
                                     {"Не удалось получить данные из ГИС МТ", QMessageBox::Ok}});
            QVERIFY(!CheckKodsForUPD(nullptr, company.exchange));
        }
        // Faults visible in the code itself are marked even without a session. The call fails over
        // the missing exchange, yet the short code in row 1 already has its ERROR.
        company.state.session.drop();
        company.state.codeTable.addRow({"", "short"});
        ScriptedDialogs dialogs({{"необходимо настроить прямой обмен", QMessageBox::Ok}});
        QVERIFY(!CheckKodsForUPD(nullptr, company.exchange));
        QCOMPARE(factsOf(company.state.codeTable, 1).status, "ERROR");
    }
};

REGISTER_TEST(TestShipmentCheck)
#include "test_shipment_check.moc"
