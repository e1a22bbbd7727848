#include "edo_journal_panel.h"
#include "journal.h"
#include "order_table.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSignalSpy>

namespace
{
const PracticeInvoice::Party partner{"7811000000", "ООО Партнер"};
}

/// The lists of electronic documents, and which commands they offer.
class TestEdoJournal : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        World()
        {
            signIn();
            QObject::connect(&panel, &OperatorPanel::errorText, &panel,
                             [this](const QString &text) { error = text; });
        }
        QString addInvoice(const QString &number)
        {
            return stand.edo.addSent(
                makePracticeInvoice(number, partner, {inn, "ООО Мы"}, {{"Шина", 100, {"1"}}}));
        }
        QPushButton *button(const QString &name) { return panel.findChild<QPushButton *>(name); }
        bool offersDocument() { return !panel.findChild<QWidget *>("gbDocEdo")->isHidden(); }

        Journal journal{state};
        OrderTable orders;
        EdoJournalPanel panel{{exchange, journal, orders}};
        QSignalSpy commands{&panel, &EdoJournalPanel::commandWanted};
        QString error;
    };

private slots:
    void commandsFollowTheChosenDocument()
    {
        World world;
        QVERIFY(!world.offersDocument());
        const QString id = world.addInvoice("1");
        world.addInvoice("2");
        world.button("cbInput")->click();
        QCOMPARE(world.journal.listRows(), 2);
        QCOMPARE(world.journal.mode(), ZakazGridMode::EDO_IN);
        QVERIFY(world.offersDocument());
        world.journal.setCurrentRow(1);
        QVERIFY(world.button("sbSign_EDO")->isEnabled());
        world.button("sbSign_EDO")->click();
        QCOMPARE(world.commands.takeFirst().at(1).value<ListedEdoDocument>().id, id);

        QVERIFY(acceptEdoDocument(world.exchange, id, "524", {"А", "Б", "В", "Г"}).isSigned);
        world.panel.refresh();
        QCOMPARE(world.journal.currentRow(), 1);
        QCOMPARE(world.journal.list().text(1, EdoStatus), "Подписан");
        QVERIFY(!world.button("sbSign_EDO")->isEnabled());
        QVERIFY(world.button("sbViewEDO")->isEnabled());

        world.journal.setMode(ZakazGridMode::GTIN);
        QVERIFY(!world.offersDocument());
    }

    void doubleClickOpensTheDocument()
    {
        World world;
        world.addInvoice("1");
        world.button("cbInput")->click();
        emit world.journal.rowOpened(0);
        QCOMPARE(world.commands.size(), 1);
        QCOMPARE(world.commands.at(0).at(0).value<EdoCommand>(), EdoCommand::View);
        QVERIFY(world.stand.server.requests().constLast().path.endsWith("/events/113006"));

        // A contract has no viewer.
        world.stand.server.answerNext("/", {200, R"({"items":[{"id":"7","type":-8}]})"});
        world.button("sbOutput")->click();
        emit world.journal.rowOpened(0);
        QCOMPARE(world.commands.size(), 1);
        QVERIFY(!world.button("sbViewEDO")->isEnabled());
        QVERIFY(world.button("sbSaveEDO_pdf")->isEnabled());
    }

    void aListThatIsCutOffSaysSo()
    {
        World world;
        world.addInvoice("1");
        world.addInvoice("2");
        world.panel.findChild<QLineEdit *>("edKolEDO")->setText("2");
        world.button("cbInput")->click();
        const auto *remark = world.journal.findChild<QLabel *>("lbRemark");
        QCOMPARE(
            remark->text(),
            "Показаны последние записи: 2. Сократите период или увеличьте количество документов");
        world.panel.findChild<QLineEdit *>("edKolEDO")->setText("3");
        world.button("cbInput")->click();
        QCOMPARE(remark->text(), "");
    }

    void failuresLeaveNoOldList()
    {
        World world;
        world.addInvoice("1");
        auto *count = world.panel.findChild<QLineEdit *>("edKolEDO");
        count->setText("0");
        world.button("cbInput")->click();
        QCOMPARE(count->text(), "100");
        QCOMPARE(world.journal.listRows(), 1);
        world.stand.server.disturbNext("/", PracticeServer::Trouble::HangUp, 2);
        world.button("cbInput")->click();
        QCOMPARE(world.error, "Сервер ЭДО не отвечает или отсутствует интернет");
        QCOMPARE(world.journal.listRows(), 0);
        QVERIFY(!world.offersDocument());
        ScriptedDialogs dialogs(
            {{"Сервер ЭДО лайт не отвечает или отсутствует интернет", QMessageBox::Ok}});
        world.button("sbOutput")->click();
    }
};

REGISTER_TEST(TestEdoJournal)
#include "test_edo_journal.moc"
