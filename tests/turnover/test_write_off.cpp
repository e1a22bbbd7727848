#include "write_off_tab.h"

#include "practice_tab.h"
#include "quoted.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "write_off_document.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QTest>

namespace
{
using Kind = WriteOff::Kind;
const ScriptedDialogs::Answer agreedWriteOff = {"отправить документ в ГИС МТ?", QMessageBox::Ok};
} // namespace

class TestWriteOff : public QObject
{
    Q_OBJECT

private slots:
    void documents_data()
    {
        QTest::addColumn<Kind>("kind");
        QTest::addColumn<QString>("reason");
        QTest::addColumn<QString>("paper");
        QTest::addColumn<QString>("type");
        QTest::addColumn<QString>("expected");
        const QString cancelled =
            "{'cancellation_doc_date':'2026-03-05','cancellation_doc_number':'7\\'',"
            "'cancellation_reason':'%1','trade_participant_inn':'7700000016','km_list':["
            "{'cancellation_reason':'%1','uit':'A\\'<'},"
            "{'cancellation_reason':'%1','uitu':'146012345678901230'}]}";
        const QString early = "{'participantId':'7700000016','dropoutReason':'BEFORE_MARKING',"
                              "'sntins':['A\\'<','146012345678901230'],'sourceDocType':%1,"
                              "'sourceDocDate':'2026-03-05','sourceDocNum':'7\\''}";
        const QString act = "Акт уничтожения";
        QTest::newRow("spoiled") << Kind::Codes << "Испорчен" << act << "LK_KM_CANCELLATION"
                                 << QString(cancelled).replace("%1", "KM_SPOILED");
        QTest::newRow("lost") << Kind::Codes << "Утерян" << act << "LK_KM_CANCELLATION"
                              << QString(cancelled).replace("%1", "KM_LOST");
        QTest::newRow("applied") << Kind::AppliedCodes << "Уничтожен" << act
                                 << "LK_APPLIED_KM_CANCELLATION"
                                 << QString(cancelled).replace("%1", "KM_DESTROYED");
        QTest::newRow("early") << Kind::BeforeMarking << "" << act << "WRITE_OFF"
                               << QString(early).replace("%1", "'DESTRUCTION_ACT'");
        QTest::newRow("early, other paper")
            << Kind::BeforeMarking << ""
            << "Прочее"
            << "WRITE_OFF"
            << QString(early).replace("%1", "'OTHER','sourceDocName':'Опись \\'1\\''");
    }
    void documents()
    {
        QFETCH(Kind, kind);
        QFETCH(QString, reason);
        QFETCH(QString, paper);
        const WriteOff writeOff = {.kind = kind,
                                   .inn = "7700000016",
                                   .reason = reason,
                                   .document = {.kind = paper,
                                                .number = "7\"",
                                                .date = {2026, 3, 5},
                                                .name = "Опись \"1\""},
                                   .codes = {"A\"<", "146012345678901230"}};
        const TurnoverDocument document = turnoverDocument(writeOff);
        QTEST(typeCode(document.type), "type");
        QFETCH(QString, expected);
        QCOMPARE(document.bytes, quoted(expected.toUtf8()));
    }

    void codesAreWrittenOff_data()
    {
        QTest::addColumn<QString>("ticked");
        QTest::addColumn<QString>("status");
        QTest::addColumn<QString>("question");
        QTest::addColumn<QString>("type");
        QTest::newRow("unused") << ""
                                << "APPLIED"
                                << "в статусе НАНЕСЕН"
                                << "LK_KM_CANCELLATION";
        QTest::newRow("for remarking") << "cbPodRemark"
                                       << "INTRODUCED"
                                       << "в статусе В ОБОРОТЕ"
                                       << "LK_APPLIED_KM_CANCELLATION";
        QTest::newRow("early") << "cbRano"
                               << "INTRODUCED"
                               << ""
                               << "WRITE_OFF";
    }
    void codesAreWrittenOff()
    {
        QFETCH(QString, ticked);
        QFETCH(QString, status);
        QFETCH(QString, question);
        PracticeTab<WriteOffTab> world;
        world.loadCodes({status});
        if (!ticked.isEmpty())
            world.control<QCheckBox>(ticked)->setChecked(true);
        {
            ScriptedDialogs dialogs({{"Вы не указали номер", QMessageBox::Ok}});
            world.press("sbKill");
        }
        world.control<QLineEdit>("DocKill")->setText("№ 7");
        QList<ScriptedDialogs::Answer> script = {agreedWriteOff, Created};
        if (!question.isEmpty())
            script.prepend({question, QMessageBox::Cancel});
        ScriptedDialogs dialogs(script);
        world.press("sbKill");
        QTEST(world.lastDocument().type, "type");
        QVERIFY(!world.lastDocument().content.contains("№"));
        QCOMPARE(world.statuses(), QStringList("WRITTEN_OFF"));
    }

    /// Who asks for the check wants to know before the codes are gone for good.
    void failedCheckStopsTheDocument()
    {
        PracticeTab<WriteOffTab> world;
        world.loadCodes({"APPLIED"});
        world.control<QLineEdit>("DocKill")->setText("7");
        const ScriptedDialogs::Answer wanted = {"Хотите проверить статус", QMessageBox::Ok};
        world.stand.server.disturbNext("/api/v3/true-api/cises/info",
                                       PracticeServer::Trouble::HangUp);
        {
            ScriptedDialogs dialogs({wanted, {"не доступен", QMessageBox::Ok}});
            world.press("sbKill");
        }
        QVERIFY(world.lastDocument().id.isEmpty());
        ScriptedDialogs dialogs({wanted, agreedWriteOff, Created});
        world.press("sbKill");
        QCOMPARE(world.statuses(), QStringList("WRITTEN_OFF"));
    }

    void emptyTableSendsNothing()
    {
        PracticeTab<WriteOffTab> world;
        ScriptedDialogs dialogs({{"списывать нечего!", QMessageBox::Ok}});
        world.press("sbKill");
        QVERIFY(world.lastDocument().id.isEmpty());
    }
};

REGISTER_TEST(TestWriteOff)
#include "test_write_off.moc"
