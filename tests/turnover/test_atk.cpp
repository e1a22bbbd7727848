#include "atk_tab.h"

#include "atk_document.h"
#include "code_table.h"
#include "document_checks.h"
#include "practice_tab.h"
#include "quoted.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QComboBox>
#include <QLineEdit>
#include <QTest>

namespace
{
} // namespace

class TestAtk : public QObject
{
    Q_OBJECT

    enum { Forming, Transformation, Dissolution };
    using Kind = AtkChange::Kind;

private slots:
    void documents_data()
    {
        QTest::addColumn<Kind>("kind");
        QTest::addColumn<QString>("type");
        QTest::addColumn<QString>("members");
        const QString codes = "'products_list':[{'ki':'A\\'<'},{'ki':'B'}]";
        QTest::newRow("forming") << Kind::Forming << "ATK_AGGREGATION" << codes;
        QTest::newRow("adding") << Kind::Adding << "ATK_TRANSFORMATION"
                                << "'atk':'T\\'','transformation_type':'ADDING'," + codes;
        QTest::newRow("removing") << Kind::Removing << "ATK_TRANSFORMATION"
                                  << "'atk':'T\\'','transformation_type':'REMOVING'," + codes;
        QTest::newRow("dissolution") << Kind::Dissolution << "ATK_DISAGGREGATION"
                                     << "'products_list':[{'atk':'T\\''}]";
    }
    void documents()
    {
        QFETCH(Kind, kind);
        QFETCH(QString, members);
        const AtkChange change = {
            .kind = kind, .inn = "7700000016", .atk = "T\"", .codes = {"A\"<", "B"}};
        const TurnoverDocument document = turnoverDocument(change);
        QTEST(typeCode(document.type), "type");
        QCOMPARE(document.bytes,
                 quoted(("{'trade_participant_inn':'7700000016'," + members + "}").toUtf8()));
    }

    void uploadFileHoldsTheCodes()
    {
        QCOMPARE(uploadFile({.inn = "7700000016", .codes = {"A\"<"}}),
                 quoted("<?xml version='1.0' encoding='UTF-8'?>\r\n"
                        "<atk_aggregation version='1'>\r\n"
                        "    <trade_participant_inn>7700000016</trade_participant_inn>\r\n"
                        "    <product_list>\r\n"
                        "        <packing_product>\r\n"
                        "            <ki><![CDATA[A'<]]></ki>\r\n"
                        "        </packing_product>\r\n"
                        "    </product_list>\r\n"
                        "</atk_aggregation>\r\n"));
    }

    void atkIsFormedChangedAndDissolved()
    {
        PracticeTab<AtkTab> world;
        const CodeTable &table = world.state.codeTable;
        auto *document = world.control<QComboBox>("cBoxATK");
        auto *atk = world.control<QComboBox>("cbATK_A");
        {
            ScriptedDialogs dialogs(
                {{"Не найдено ни одного агрегированного таможенного кода", QMessageBox::Ok},
                 Sends,
                 Created});
            world.loadCodes({"INTRODUCED", "INTRODUCED"});
            world.press("sbAtkGet");
            world.press("btnATK");
        }
        const QString first = table.text(0, CodeTable::Identifier);
        world.loadCodes({"INTRODUCED"});
        const QString third = table.text(0, CodeTable::Identifier);
        const auto contents = [&] { return world.stand.books.unit(atk->currentText())->children; };

        // Its contents are shown for codes to be taken out, but not in place of those loaded.
        auto *operation = world.control<QComboBox>("cbTipATK");
        document->setCurrentIndex(Transformation);
        operation->setCurrentIndex(1);
        world.press("sbAtkGet");
        QCOMPARE(identifiers(table), QStringList(third));
        world.state.codeTable.clearCodes();
        operation->setCurrentIndex(0);
        world.press("sbAtkGet");
        QVERIFY(table.isEmpty());
        operation->setCurrentIndex(1);
        world.press("sbAtkGet");
        QCOMPARE(table.rows(), 2);
        QCOMPARE(table.text(0, CodeTable::Identifier), first);
        const auto load = [&](const QString &code) {
            world.state.codeTable.load({{"", code}}, codeLayout(TableContent::Codes),
                                       TableSource::CZ);
        };
        operation->setCurrentIndex(0);
        ScriptedDialogs dialogs({Sends, Created, Sends, Created, Sends, Created});
        load(third);
        world.press("btnATK");
        QCOMPARE(contents().size(), 3);
        operation->setCurrentIndex(1);
        load(first);
        world.press("btnATK");
        QCOMPARE(contents().indexOf(first), -1);
        document->setCurrentIndex(Dissolution);
        world.press("btnATK");
        QCOMPARE(contents(), QStringList());
        QCOMPARE(world.stand.books.unit(third)->parent, "");
    }

    /// The user types the ATK, which shows its contents as soon as it is whole.
    void foreignAtkIsRefused()
    {
        PracticeTab<AtkTab> world;
        world.loadCodes({"INTRODUCED"});
        world.control<QComboBox>("cBoxATK")->setCurrentIndex(Dissolution);
        auto *field = world.control<QComboBox>("cbATK_A")->lineEdit();
        ScriptedDialogs dialogs({{"Вы не указали АТК", QMessageBox::Ok},
                                 {"точно 25 символов", QMessageBox::Ok},
                                 {"принадлежащим другому юр. лицу", QMessageBox::Ok}});
        world.press("btnATK");
        QTest::keyClicks(field, "770000002312345678901234");
        world.press("btnATK");
        QTest::keyClicks(field, "5");
        QCOMPARE(world.state.codeTable.rows(), 1);
        QCOMPARE(world.documentsSent(), 0);
    }
};

REGISTER_TEST(TestAtk)
#include "test_atk.moc"
