#include "activity.h"
#include "code_grid.h"
#include "fields.h"
#include "input_lock.h"
#include "pseudo_scanner.h"
#include "scan_dialog.h"
#include "scan_splitter.h"
#include "scanners.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "test_state.h"
#include "tray.h"
#include "typed_text.h"

#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QElapsedTimer>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMessageBox>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalSpy>
#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

/// Codes of a scanner that types and of a phone, all the way into the table.
class TestScanners : public QObject
{
    Q_OBJECT

    static inline const QString one = "0104601234567893215Abcdefghijkl";
    static inline const QString two = "0104601234567893215Mnopqrstuvwx";

    struct Program {
        TestState world;
        std::unique_ptr<ProgramState> state = world.start();
        CodeGrid sgKod;
        Scanners scanners{*state, sgKod};
        InputLock lock;
        LineTyping lines;

        Program() { sgKod.setTable(state->codeTable); }
        ~Program() { Tray::instance().hideNotices(); }

        QStringList codes() const
        {
            QStringList result;
            for (int row = 0; row < state->codeTable.rows(); ++row)
                result << state->codeTable.text(row, CodeTable::Identifier);
            return result;
        }

        void connectPhone(QTcpSocket &phone)
        {
            QTcpServer probe;
            QVERIFY(probe.listen(QHostAddress::LocalHost));
            const quint16 port = probe.serverPort();
            probe.close();
            state->settings.WriteInteger("Skaner", "UseAndroid", 1);
            state->settings.WriteString("Skaner", "AndIP", "127.0.0.1");
            state->settings.WriteInteger("Skaner", "AndPort", port);
            scanners.start();
            phone.connectToHost(QHostAddress::LocalHost, port);
            QVERIFY(phone.waitForConnected());
        }

        /// Calls the function while the scanner dialog is open.
        void inDialog(const std::function<void(TfrmSkan &dialog)> &use)
        {
            QTimer::singleShot(0, &sgKod, [&] {
                auto *dialog = qobject_cast<TfrmSkan *>(QApplication::activeModalWidget());
                QVERIFY(dialog);
                use(*dialog);
                dialog->close();
            });
            scanners.chooseScanner();
        }
    };

    static void type(QWidget *where, const QString &code)
    {
        QTest::keyClicks(where, code);
        QTest::keyClick(where, Qt::Key_Return);
    }

    /// False when a key came as late as one of a hand, the computer being busy.
    static bool typeAsScanner(QLineEdit &field, const QString &code)
    {
        constexpr qint64 latest = 20; // ms
        qint64 slowest = 0;
        QElapsedTimer sinceKey;
        sinceKey.start();
        for (const QChar key : code) {
            QTest::keyClick(&field, key.toLatin1());
            slowest = std::max(slowest, sinceKey.restart());
        }
        return slowest <= latest;
    }

private slots:
    void typedCodesAreTakenWhateverIsOpen()
    {
        Program program;
        program.inDialog([&](TfrmSkan &dialog) {
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            {
                const Activity::Mark busy;
                type(field, one);
                QTest::qWait(150);
                QCOMPARE(program.codes(), QStringList());
            }
            QTRY_COMPARE(program.codes(), QStringList(one));

            // The message comes in the middle of a code.
            QTest::keyClicks(field, two.left(10));
            QMessageBox message(QMessageBox::Information, "", "Сообщение", QMessageBox::Ok,
                                &dialog);
            message.open();
            type(message.button(QMessageBox::Ok), two.sliced(10));
            QTest::qWait(150);
            QVERIFY(message.isVisible());
            QCOMPARE(program.codes(), QStringList(one));
            QTest::keyClick(message.button(QMessageBox::Ok), Qt::Key_Return);
            QVERIFY(!message.isVisible());
            QTRY_COMPARE(program.codes(), QStringList({one, two}));
        });
    }

    /// The program was held up in the middle of a code, typed where it doesn't belong.
    void aCodeReadLateIsTakenWhole()
    {
        Program program;
        program.inDialog([&](TfrmSkan &dialog) {
            auto *button = dialog.findChild<QPushButton *>("bbCloseForm");
            QTest::keyClicks(button, one.left(10));
            QTimer::singleShot(550, Qt::PreciseTimer, button,
                               [&] { type(button, one.sliced(10)); });
            QThread::msleep(700);
            QTRY_COMPARE(program.codes(), QStringList(one));
        });
    }

    void pastedCodesAreTakenLineByLine()
    {
        Program program;
        QGuiApplication::clipboard()->setText("1\t" + one + "\r\n2\t\"" + two + "\r\n");
        program.inDialog([&](TfrmSkan &dialog) {
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            QTest::keyClick(field, Qt::Key_V, Qt::ControlModifier);
            QTest::keyClick(field, Qt::Key_Return);
            QTRY_COMPARE(program.codes(), QStringList({one, two}));
            for (const int row : {0, 1})
                QCOMPARE(factsOf(program.state->codeTable, row).checkPart, "");
        });
    }

    void pastedBoxesStandAboveTheirCodes_data()
    {
        QTest::addColumn<QString>("between"); // box and code
        QTest::newRow("one column") << "\r\n";
        QTest::newRow("two columns") << "\t";
    }
    void pastedBoxesStandAboveTheirCodes()
    {
        QFETCH(QString, between);
        Program program;
        CodeTable &table = program.state->codeTable;
        table.load({{"", "first", "00046012345000000012"}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        const QStringList boxes = {"00046012345000000036", "00046012345000000043"};
        QGuiApplication::clipboard()->setText(boxes.at(0) + between + one + "\r\n" + boxes.at(1) +
                                              between + two + "\r\n");
        program.inDialog([&](TfrmSkan &dialog) {
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            QTest::keyClick(field, Qt::Key_V, Qt::ControlModifier);
            QTest::keyClick(field, Qt::Key_Return);
            QTRY_COMPARE(program.codes(), QStringList({"first", one, two}));
            for (const int row : {1, 2})
                QCOMPARE(factsOf(table, row).package, boxes.at(row - 1));
        });
    }

    /// Whatever a scanner closes its codes with, the next one finds the field.
    void codesEndAsTheScannerSays_data()
    {
        QTest::addColumn<QString>("end");
        QTest::newRow("Tab") << "\t";
        QTest::newRow("Enter and Tab") << "\r\t";
        QTest::newRow("Tab and Enter") << "\t\r";
        QTest::newRow("nothing") << "";
    }
    void codesEndAsTheScannerSays()
    {
        QFETCH(QString, end);
        const QString box = "00046012345000000012";
        Program program;
        program.inDialog([&](TfrmSkan &dialog) {
            QVERIFY(QTest::qWaitForWindowActive(&dialog));
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            for (const QString &code : {one, box, two}) {
                for (const QChar key : code + end)
                    QTest::keyClick(dialog.focusWidget(), key.toLatin1());
                QTest::qWait(150);
                QCOMPARE(dialog.focusWidget(), field);
            }
            if (end.isEmpty())
                QTest::keyClick(field, Qt::Key_Return);
            QTRY_COMPARE(program.codes(), QStringList({one, box.sliced(2), two}));

            QTest::keyClicks(field, "12");
            QTest::keyClick(field, Qt::Key_Tab);
            QVERIFY(dialog.focusWidget() != field);
        });
    }

    void codesThatCannotBePartedAreRefused()
    {
        Program program;
        QSignalSpy notices(&Tray::instance(), &Tray::noticed);
        program.inDialog([&](TfrmSkan &dialog) {
            type(dialog.findChild<QLineEdit *>("Ed1"), one.chopped(1) + two);
            QCOMPARE(notices.size(), 1);
            QVERIFY(notices.first().at(1).toString().contains("Коды не приняты"));
        });
        QCOMPARE(program.codes(), QStringList());
    }

    /// Some scanners type the separator, which has no key, by its number.
    void separatorTypedWithAltIsNoDigit()
    {
        Program program;
        program.inDialog([&](TfrmSkan &dialog) {
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            QTest::keyClicks(field, one);
            QTest::keyPress(field, Qt::Key_Alt);
            for (const Qt::Key digit : {Qt::Key_0, Qt::Key_2, Qt::Key_9})
                QTest::keyClick(field, digit, Qt::AltModifier | Qt::KeypadModifier);
            QTest::keyRelease(field, Qt::Key_Alt);
            type(field, "91EE1192abc=");
            QTRY_COMPARE(program.codes(), QStringList(one));
            QCOMPARE(factsOf(program.state->codeTable, 0).checkPart, "\x1D"
                                                                     "91EE11\x1D"
                                                                     "92abc=");
            QVERIFY(dialog.findChild<QLabel *>("lbKolKM")->text().endsWith(" 1"));
        });
    }

    void aMissingPortIsTold()
    {
        Program program;
        program.state->settings.WriteInteger("Skaner", "UseCOMSkaner", 1);
        program.state->settings.WriteString("Skaner", "COM", "/dev/none Scanner");
        QSignalSpy notices(&Tray::instance(), &Tray::noticed);
        program.scanners.start();
        QCOMPARE(notices.size(), 1);
        QVERIFY(notices.first().at(1).toString().contains("/dev/none"));
    }

    void aPauseEndsNoCodeOfAScannerWithLineEnds()
    {
        ScanSplitter splitter;
        QByteArrayList codes;
        connect(&splitter, &ScanSplitter::scanned, this,
                [&](const QByteArray &code) { codes << code; });
        splitter.add("first");
        QTRY_COMPARE(codes, QByteArrayList{"first"});
        splitter.add("second\r\nthi");
        QTest::qWait(200);
        splitter.add("rd\r");
        QCOMPARE(codes, QByteArrayList({"first", "second", "third"}));
    }

    void aScanInANumberFieldLeavesItAsItWas()
    {
        QLineEdit field;
        keepDigits(&field, 12);
        do {
            QTest::qWait(60);
            field.setText("7701");
        } while (!typeAsScanner(field, one));
        QCOMPARE(field.text(), "7701");
        QTest::qWait(60);
        QTest::keyClicks(&field, "23-45");
        QCOMPARE(field.text(), "77012345");
    }

    /// Such as the names offered while a file's name is typed.
    void keysInListsAreNoCodes()
    {
        Program program;
        program.inDialog([&](TfrmSkan &dialog) {
            QListWidget list(&dialog);
            list.setWindowFlag(Qt::Popup);
            list.addItems({"alpha", "beta"});
            list.show();
            QTest::keyClicks(&list, "b");
            QCOMPARE(list.currentRow(), 1);
        });
    }

    /// A stored "delete" must not come back while the user looks at codes.
    void modeStaysAsChosenWhileTheDialogIsOpen()
    {
        Program program;
        program.state->settings.WriteInteger("Skaner", "SkanerMode", 2);
        program.scanners.start();
        program.state->codeTable.addRow({"1", one});
        program.inDialog([&](TfrmSkan &dialog) {
            QVERIFY(dialog.findChild<QRadioButton *>("rbDell")->isChecked());
            auto *add = dialog.findChild<QRadioButton *>("rbAdd");
            add->click();
            QMessageBox message(&dialog);
            message.open();
            QTest::qWait(10);
            message.close();
            QVERIFY(add->isChecked());
            type(dialog.findChild<QLineEdit *>("Ed1"), two);
            QTRY_COMPARE(program.codes(), QStringList({one, two}));
        });
    }

    void allScannersDoWhatTheDialogShowedLast()
    {
        const PseudoScanner scanner;
        Program program;
        Settings &settings = program.state->settings;
        settings.WriteInteger("Skaner", "UseCOMSkaner", 1);
        settings.WriteString("Skaner", "COM", scanner.device);
        settings.WriteInteger("Skaner", "SkanerMode", int(ScanMode::Delete));
        program.scanners.start();
        program.inDialog(
            [](TfrmSkan &dialog) { dialog.findChild<QRadioButton *>("rbAdd")->click(); });
        scanner.send(one.toLatin1() + "\r");
        QTRY_COMPARE(program.codes(), QStringList(one));
        QCOMPARE(settings.ReadInteger("Skaner", "SkanerMode"), int(ScanMode::Add));
        program.inDialog([&](TfrmSkan &dialog) {
            QVERIFY(dialog.findChild<QRadioButton *>("rbAdd")->isChecked());
            dialog.findChild<QRadioButton *>("rbDell")->click();
            scanner.send(one.toLatin1() + "\r");
            QTRY_COMPARE(program.codes(), QStringList());
        });
    }

    void unpluggedScannerComesBack()
    {
        PseudoScanner scanner;
        Program program;
        const QString port = program.world.folder.filePath("ttyScanner");
        QVERIFY(QFile::link(scanner.device, port));
        Settings &settings = program.state->settings;
        settings.WriteInteger("Skaner", "UseCOMSkaner", 1);
        settings.WriteString("Skaner", "COM", port + " Сканер");
        program.scanners.start();
        QSignalSpy notices(&Tray::instance(), &Tray::noticed);
        program.inDialog([&](TfrmSkan &dialog) {
            auto *shown = dialog.findChild<QComboBox *>("SkanerCOM");
            auto *open = dialog.findChild<QPushButton *>("bbOpen");
            QVERIFY(open->isHidden());
            QVERIFY(QFile::remove(port));
            scanner.unplug();
            QTRY_VERIFY(!open->isHidden());
            QCOMPARE(notices.size(), 1);
            {
                const ScriptedDialogs dialogs({{"не существует", QMessageBox::Ok}});
                open->click(); // too early
            }
            const PseudoScanner again;
            QVERIFY(QFile::link(again.device, port));
            QTRY_VERIFY(open->isHidden());
            QCOMPARE(shown->currentText(), port + " Сканер");
            again.send(one.toLatin1() + "\r");
            QTRY_COMPARE(program.codes(), QStringList(one));
            dialog.findChild<QPushButton *>("BitBtn1")->click();
        });
        QCOMPARE(settings.ReadString("Skaner", "COM"), port + " Сканер");
    }

    /// Where the program can't switch it off.
    void codeTypedWithCapsLockIsRefused()
    {
        constexpr quint32 capsLock = 2;
        Program program;
        QSignalSpy notices(&Tray::instance(), &Tray::noticed);
        program.inDialog([&](TfrmSkan &dialog) {
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            for (const QChar c : one) {
                QKeyEvent key(QEvent::KeyPress, 0, Qt::NoModifier, 0, 0, capsLock, c);
                QApplication::sendEvent(field, &key);
            }
            QTest::keyClick(field, Qt::Key_Return);
            QCOMPARE(notices.size(), 1);
            QVERIFY(notices.first().at(1).toString().contains("Caps Lock"));
            type(field, two);
            QTRY_COMPARE(program.codes(), QStringList(two));
        });
    }

    void packageBeingFilledIsRemembered()
    {
        Program program;
        CodeTable &table = program.state->codeTable;
        table.load({{"", one, "first"}, {"", "b", "second"}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        program.sgKod.resize(400, 300);
        program.sgKod.show();
        QTest::mouseClick(program.sgKod.viewport(), Qt::LeftButton, {},
                          program.sgKod.visualRect(program.sgKod.model()->index(0, 1)).center());
        table.deleteRow(0);
        program.sgKod.setCurrentRow(0);
        program.inDialog([&](TfrmSkan &dialog) {
            type(dialog.findChild<QLineEdit *>("Ed1"), two);
            QTRY_COMPARE(program.codes(), QStringList({"b", two}));
            QCOMPARE(factsOf(table, 1).package, "first");
        });
    }

    void onlyTheUserKnowsWhatAPackageOnAPalletIs()
    {
        const QString box = "00046012345000000036";
        Program program;
        CodeTable &table = program.state->codeTable;
        table.load({{"", "00046012345000000012", "pallet"}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        ScriptedDialogs dialogs({{"Новая упаковка или вложение?", QMessageBox::Cancel},
                                 {"Новая упаковка или вложение?", QMessageBox::Yes}});
        program.inDialog([&](TfrmSkan &dialog) {
            auto *field = dialog.findChild<QLineEdit *>("Ed1");
            for (const QString &code : {box, box, one})
                type(field, code);
            QTRY_COMPARE(table.rows(), 2);
            QCOMPARE(factsOf(table, 1).package, box);
        });
        QVERIFY(dialogs.messages().first().isDeafToEnter);
    }

    void phoneCountsItsTask()
    {
        Program program;
        QTcpSocket phone;
        program.connectPhone(phone);

        const QByteArray code = "\xE8" + one.toLatin1() + "\r\n";
        phone.write("TASK_KM_3\r\n" + code + code);
        QTRY_COMPARE(program.codes(), QStringList({one, one})); // repeats are meant
        const QProgressBar *progress = program.scanners.ProgressBar1();
        QCOMPARE(progress->value(), 3);
        QCOMPARE(progress->maximum(), 3);
        QVERIFY(!progress->isHidden());

        QSignalSpy notices(&Tray::instance(), &Tray::noticed);
        phone.write("TASK_KM_END"); // without the line end that its codes have
        QTRY_VERIFY(progress->isHidden());
        phone.write(code);
        QTRY_COMPARE(notices.size(), 1);
        QVERIFY(progress->isHidden());
        QCOMPARE(program.codes().size(), 2);
    }

    /// No desktop here lets the program type into others.
    void codeThatCannotBeTypedIsKept()
    {
        Program program;
        Settings &settings = program.state->settings;
        settings.WriteBool("Skaner", "AndServer", true);
        settings.WriteInteger("Skaner", "SkanerMode", 2);
        ScannerSettings(settings).setKnownPhones({"127.0.0.1"}); // it has been shown the QR code
        QTcpSocket phone;
        program.connectPhone(phone);
        phone.write("4601234567893\n");
        QTRY_COMPARE(program.codes(), QStringList("4601234567893"));
    }
};

REGISTER_TEST(TestScanners)

#include "test_scanners.moc"
