/*
 * Runs TComPort against PseudoScanner, which sends bytes to the device the port has opened, and
 * checks what comes out of the OnRead signal. Bytes that arrive in pieces, two codes together or
 * late must still come out as whole codes, one signal each. QSignalSpy collects the signals, and
 * the QTRY checks keep the event loop running until they arrive. The remaining tests cover a
 * device that disappears and paths that cannot be opened.
 */
#include "com_port.h"
#include "pseudo_scanner.h"
#include "test_registry.h"

#include <QSignalSpy>

class TestSerialPort : public QObject
{
    Q_OBJECT

    static inline const QByteArray one = "0104601234567893215Abcdefghijkl\x1D"
                                         "91EE10\x1D"
                                         "92dGVzdA==";
    // The literal is split after \x1D because a hex escape takes in every hex digit that follows
    // and would swallow the 91.
    static inline const QByteArray two = "0104601234567893215Mnopqrstuvwx\x1D"
                                         "91EE10\x1D"
                                         "92bW9yZQ==";

    static QList<QByteArray> codes(const QSignalSpy &spy)
    {
        QList<QByteArray> result;
        for (const QVariantList &call : spy)
            result << call.first().toByteArray();
        return result;
    }

private slots:
    void codesComeWhole_data()
    {
        QTest::addColumn<QList<QByteArray>>("pieces");
        QTest::addColumn<QList<QByteArray>>("expected");
        using List = QList<QByteArray>;

        const List both{one, two};
        // The code is 49 bytes long, so the pieces are 5, 35 and 9 bytes, and the second cut falls
        // between the 9 and the 2 that begin the last field.
        QTest::newRow("in three pieces")
            << List{one.left(5), one.sliced(5, 35), one.sliced(40) + "\r\n"} << List{one};
        // Only the silence after the last byte can show that this code is over.
        QTest::newRow("in three pieces without line end")
            << List{one.left(5), one.sliced(5, 35), one.sliced(40)} << List{one};
        QTest::newRow("two at once") << List{one + "\r" + two + "\r"} << both;
        // The \xE8 before each code is the only border between the two, and it stays part of the
        // code.
        QTest::newRow("two at once without line end")
            << List{"\xE8" + one + "\xE8" + two} << List{"\xE8" + one, "\xE8" + two};
        QTest::newRow("one and a half")
            << List{one + "\n" + two.left(40), two.sliced(40) + "\n"} << both;
    }
    void codesComeWhole()
    {
        QFETCH(QList<QByteArray>, pieces);
        QFETCH(QList<QByteArray>, expected);

        const PseudoScanner scanner;
        TComPort port;
        QSignalSpy spy(&port, &TComPort::OnRead);
        QCOMPARE(port.open(scanner.device), "");
        for (const QByteArray &piece : pieces) {
            scanner.send(piece);
            // Gives the port time to read each piece separately, yet must be too short to pass for
            // the end of a code.
            QTest::qWait(15);
        }
        QTRY_COMPARE(codes(spy), expected);
    }

    /// The rest of the code waits in the port while the program draws or reads a file.
    void codeIsNotCutWhileTheProgramIsHeldUp()
    {
        const PseudoScanner scanner;
        TComPort port;
        QSignalSpy spy(&port, &TComPort::OnRead);
        QCOMPARE(port.open(scanner.device), "");
        scanner.send(one.left(20));
        // The rest is sent from the thread that runs the port's events, which then sleeps for 200
        // ms. A wait that runs out meanwhile must not release the first 20 bytes alone.
        QTimer::singleShot(25, &port, [&scanner] {
            scanner.send(one.sliced(20));
            QThread::msleep(200);
        });
        QTRY_COMPARE(codes(spy), QList{one});
    }

    void unpluggedScannerIsReported()
    {
        PseudoScanner scanner;
        TComPort port;
        QSignalSpy spy(&port, &TComPort::lost);
        QCOMPARE(port.open(scanner.device), "");
        scanner.unplug();
        QTRY_COMPARE(spy.size(), 1);
        QCOMPARE(spy.first().first().toString(), scanner.device);
        QVERIFY(!port.Connected());
    }

    void missingPortIsNamed()
    {
        TComPort port;
        QCOMPARE(port.open("/dev/ttyNone"), "Порта /dev/ttyNone не существует");
        // This path exists, so it gets past the check for a missing port and fails only on
        // opening.
        QVERIFY(port.open("/dev/null").startsWith("Error opening port /dev/null"));
        QVERIFY(!port.Connected());
    }
};

REGISTER_TEST(TestSerialPort)

#include "test_serial_port.moc"
