#include "sscc.h"

#include "folders.h"
#include "scripted_dialogs.h"
#include "sscc_panel.h"
#include "test_registry.h"
#include "test_state.h"

#include <QComboBox>
#include <QDir>
#include <QLineEdit>
#include <QPushButton>

class TestSscc : public QObject
{
    Q_OBJECT

    const QString Inn = "7707083893";
    const QString OtherInn = "7736050003";

    static void type(QWidget &window, const QString &field, const QString &text)
    {
        auto *edit = window.findChild<QLineEdit *>(field);
        edit->selectAll();
        QTest::keyClicks(edit, text);
    }
    static void click(QWidget &window, const QString &button)
    {
        window.findChild<QPushButton *>(button)->click();
    }
    static QString text(QWidget &window, const QString &field)
    {
        return window.findChild<QLineEdit *>(field)->text();
    }

private slots:
    void codesAreValid()
    {
        QCOMPARE(ssccCode("061414112", 1, 3456789), "00106141411234567897"); // GS1's own example
        QCOMPARE(ssccCode("460123456", 0, 1).left(19), "0004601234560000001");
    }

    void noNumberIsGivenOutTwice()
    {
        TestState world;
        const auto state = world.start();
        state->participant.setInn(Inn);
        SsccPanel panel(*state);
        QVERIFY(!panel.nextCode()); // asks for the prefix instead
        QVERIFY(panel.showsParameters());
        type(panel, "edGCP", "460123456");
        type(panel, "edNmSSCC", "99");
        click(panel, "btnSaveSSCC");
        QVERIFY(!panel.showsParameters());

        QCOMPARE(panel.nextCode(), ssccCode("460123456", 0, 99));
        type(panel, "edKolSSCC", "3");
        {
            const ScriptedDialogs dialogs({{"успешно сохранены", QMessageBox::Ok}});
            click(panel, "sbGenerate");
        }
        QCOMPARE(state->codeTable.rows(), 3);
        QCOMPARE(state->codeTable.cell(1, 0), ssccCode("460123456", 0, 100));
        QCOMPARE(state->codeTable.cell(1, 2), ssccCode("460123456", 0, 102));

        const QDir folder(Folders::subfolder("SSCC"));
        QFile file(folder.filePath(folder.entryList({"SSCC_3шт_*.txt"}).value(0)));
        QVERIFY(file.open(QIODevice::ReadOnly));
        QCOMPARE(file.readAll().count("\r\n"), 3);

        SsccPanel afterRestart(*state);
        QCOMPARE(afterRestart.nextCode(), ssccCode("460123456", 0, 103));
    }

    void companiesHaveTheirOwnNumbers()
    {
        TestState world;
        const auto state = world.start();
        writeSsccNumbering(state->settings, Inn, {"460123456", 2, 10});
        writeSsccNumbering(state->settings, OtherInn, {"460999999", 0, 500});
        state->participant.setInn(Inn);
        SsccPanel panel(*state);
        panel.open();
        state->participant.setInn(OtherInn);
        QCOMPARE(text(panel, "edGCP"), "460999999");
        QCOMPARE(text(panel, "edNmSSCC"), "500");
        QCOMPARE(panel.nextCode(), ssccCode("460999999", 0, 500));
        QCOMPARE(readSsccNumbering(state->settings, Inn).next, 10);
    }

    void typedPrefixWaitsForTheInn()
    {
        TestState world;
        const auto state = world.start();
        SsccPanel panel(*state);
        panel.open();
        type(panel, "edGCP", "460123456");
        {
            const ScriptedDialogs dialogs({{"необходимо указать ИНН", QMessageBox::Ok}});
            click(panel, "btnSaveSSCC");
        }
        state->participant.setInn(Inn);
        click(panel, "btnSaveSSCC");
        QCOMPARE(readSsccNumbering(state->settings, Inn).GCP, "460123456");
    }

    void numbersEnd()
    {
        TestState world;
        const auto state = world.start();
        writeSsccNumbering(state->settings, Inn, {"460123456", 0, lastSsccNumber});
        state->participant.setInn(Inn);
        SsccPanel panel(*state);
        QCOMPARE(panel.nextCode()->size(), 20);
        const ScriptedDialogs dialogs({{"не может быть больше 9999999", QMessageBox::Ok},
                                       {"не может быть больше 9999999", QMessageBox::Ok}});
        QVERIFY(!panel.nextCode());
        click(panel, "sbGenerate");
        QVERIFY(!state->codeTable.hasCodes());
    }
};

REGISTER_TEST(TestSscc)
#include "test_sscc.moc"
