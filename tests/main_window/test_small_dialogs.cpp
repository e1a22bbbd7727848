#include "admin_dialog.h"
#include "machine_settings.h"
#include "range_dialog.h"
#include "scripted_dialogs.h"
#include "split_dialog.h"
#include "test_registry.h"

#include <QLineEdit>
#include <QPushButton>

namespace
{
void type(QWidget &dialog, const QString &field, const QString &text)
{
    auto *edit = dialog.findChild<QLineEdit *>(field);
    QVERIFY(edit && edit->isVisible());
    edit->selectAll();
    QTest::keyClicks(edit, text);
}

void press(QWidget &dialog, const QString &button)
{
    dialog.findChild<QPushButton *>(button)->click();
}

QString textOf(const QWidget &dialog, const QString &field)
{
    return dialog.findChild<QLineEdit *>(field)->text();
}
} // namespace

class TestSmallDialogs : public QObject
{
    Q_OBJECT

private slots:
    void rangeIsTakenOrReset_data()
    {
        QTest::addColumn<QString>("first");
        QTest::addColumn<QString>("last");
        QTest::addColumn<bool>("taken");
        QTest::newRow("as offered") << "5001"
                                    << "7000" << true;
        QTest::newRow("less") << "6000"
                              << "6500" << true;
        QTest::newRow("one row") << "10"
                                 << "10" << true;
        QTest::newRow("turned round") << "7000"
                                      << "5001" << false;
        QTest::newRow("too far") << "10"
                                 << "7001" << false;
        QTest::newRow("from 9") << "9"
                                << "10" << false;
        QTest::newRow("no digits") << "x"
                                   << "10" << false;
    }
    void rangeIsTakenOrReset()
    {
        QFETCH(QString, first);
        QFETCH(QString, last);
        QFETCH(bool, taken);
        TDiapazon_frm dialog(10, 5001, 7000, nullptr);
        dialog.show();
        QCOMPARE(textOf(dialog, "Edit1") + '-' + textOf(dialog, "Edit2"), "5001-7000");
        dialog.findChild<QLineEdit *>("Edit1")->clear();
        type(dialog, "Edit1", first);
        type(dialog, "Edit2", last);
        press(dialog, "BitBtn2");
        QCOMPARE(dialog.isVisible(), !taken);
        if (taken) {
            QCOMPARE(dialog.result(), int(QDialog::Accepted));
            QCOMPARE(dialog.RangeFirst(), first.toInt());
            QCOMPARE(dialog.RangeLast(), last.toInt());
        } else {
            QCOMPARE(textOf(dialog, "Edit1") + '-' + textOf(dialog, "Edit2"), "10-7000");
        }
    }

    void splitAsksAndCounts()
    {
        const QTemporaryDir folder;
        QFile source(folder.filePath("a.csv"));
        QVERIFY(source.open(QIODevice::WriteOnly));
        source.write("code 1\ncode 2\ncode 3\n");
        source.close();

        const ScriptedDialogs dialogs({{"Вы не выбрали файл", QMessageBox::Ok},
                                       {"Файл с кодами", QStringList(source.fileName())},
                                       {"a_N2.csv", QMessageBox::Cancel}});
        TfrmDrop dialog("", nullptr);
        dialog.show();
        press(dialog, "BitBtn1");
        QMetaObject::invokeMethod(dialog.findChild<QWidget *>("SpeedButton1"), "click");
        type(dialog, "edKol", "2");
        press(dialog, "BitBtn1");
        QVERIFY(!dialog.isVisible());
        QCOMPARE(dialog.SplitPartCount(), 2);

        // The same once more, called off: nothing may be reported as split.
        TfrmDrop again(source.fileName(), nullptr);
        again.show();
        type(again, "edKol", "2");
        press(again, "BitBtn1");
        QVERIFY(again.isVisible());
        QCOMPARE(again.SplitPartCount(), 0);
    }

    void failedSplitIsTold()
    {
        const ScriptedDialogs dialogs({{"Не удалось нарезать файл", QMessageBox::Ok}});
        TfrmDrop dialog("/none/a.csv", nullptr);
        dialog.show();
        press(dialog, "BitBtn1");
        QVERIFY(!dialog.isVisible());
        QCOMPARE(dialog.SplitPartCount(), 0);
    }

    void administratorChoosesPasswordAndJournal()
    {
        const QTemporaryDir folder;
        MachineSettings settings(folder.filePath("gondavel.ini"));
        const ScriptedDialogs dialogs({{"Введенные пароли не совпадают!", QMessageBox::Ok},
                                       {"Выбор файла", QStringList("/var/log/a.log")}});
        const auto enter = [&](const QString &repeated) {
            auto dialog = std::make_unique<TAdminForm>(settings, nullptr);
            dialog->show();
            type(*dialog, "edParol", "secret");
            press(*dialog, "BitBtn1");
            type(*dialog, "edParolDuble", repeated);
            press(*dialog, "BitBtn1");
            return dialog;
        };
        QVERIFY(!enter("sekret")->isVisible());
        QVERIFY(!settings.hasPassword());

        const auto first = enter("secret");
        press(*first, "BitBtn1"); // without a path nothing is stored
        QVERIFY(first->isVisible() && !settings.hasPassword());
        press(*first, "Button1");
        press(*first, "BitBtn1");
        QVERIFY(!first->isVisible());
        QVERIFY(settings.isPassword("secret"));
        QCOMPARE(settings.PrintJournalPath(), "/var/log/a.log");
    }

    void journalIsChangedOnlyWithThePassword()
    {
        const QTemporaryDir folder;
        MachineSettings settings(folder.filePath("gondavel.ini"));
        QVERIFY(settings.setPasswordAndPath("secret", "/var/log/a.log"));

        TAdminForm wrong(settings, nullptr);
        wrong.show();
        type(wrong, "edParol", "other");
        press(wrong, "BitBtn1");
        QVERIFY(!wrong.isVisible());

        TAdminForm right(settings, nullptr);
        right.show();
        type(right, "edParol", "secret");
        press(right, "BitBtn1");
        QCOMPARE(textOf(right, "Edit1"), "/var/log/a.log");
        type(right, "Edit1", "/var/log/b.log");
        press(right, "BitBtn1");
        QVERIFY(!right.isVisible());
        QCOMPARE(settings.PrintJournalPath(), "/var/log/b.log");
        QVERIFY(settings.isPassword("secret"));
    }
};

REGISTER_TEST(TestSmallDialogs)
#include "test_small_dialogs.moc"
