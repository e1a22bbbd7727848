#include "ean_of_code.h"
#include "marking_code.h"
#include "sample_codes.h"
#include "test_registry.h"

using Split = std::function<MarkingCode(QStringView)>;
Q_DECLARE_METATYPE(Split)

class TestMarkingCode : public QObject
{
    Q_OBJECT

private slots:
    void splits_data();
    void splits();
    void lostSeparatorsComeBack_data();
    void lostSeparatorsComeBack();
    void knowsSscc();
    void gtinsStandInCodesOrAlone();
};

void TestMarkingCode::splits_data()
{
    QTest::addColumn<Split>("split");
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("identifier");
    QTest::addColumn<QString>("checkPart");

    const auto add = [](const char *name, const Split &split, const QString &text,
                        qsizetype identifierLength) {
        QTest::newRow(name) << split << text << text.left(identifierLength)
                            << text.mid(identifierLength);
    };
    const QString short24 = kIdentifier.left(24);
    const QString short25 = kIdentifier.left(25);
    const QString gs = "\x1D";
    const QString key = "93Ab1/";
    const QString text(200, u'x');

    add("31 characters", splitAfterIdentifier, kIdentifier, 31);
    add("shorter", splitAfterIdentifier, short24, 24);
    add("whole code", splitAfterIdentifier, kCode, 31);

    const Split station = splitStationCode;
    add("station 85", station, kCode, 31);
    add("station 129", station, text.left(129), 31);
    add("station 78", station, text.left(78), 24);
    add("station 31, GS at 25", station, short24 + gs + key, 24);
    add("station 31 without GS", station, kIdentifier, 31);
    add("station 32, GS at 26", station, short25 + gs + key, 25);
    add("station 38, GS at 32", station, kIdentifier + gs + key, 31);
    add("station 38 without GS", station, text.left(38), 38);
    add("station 83 with 91", station, kIdentifier + "91" + text.left(50), 31);
    add("station 83 without 91", station, text.left(83), 83);
    add("station, other length with GS", station, text.left(28) + gs + "93abcd" + gs + "310312",
        28);
    add("station SSCC", station, "146000000000000013", 18);

    const Split fluid = [](QStringView ean) { return splitFluidCode({ean.toString(), {}}); };
    QTest::newRow("EAN and article") << fluid << "04600000000015;Oil 5W"
                                     << "4600000000015"
                                     << "Oil 5W";
    QTest::newRow("bare EAN") << fluid << "0460000000001"
                              << "0460000000001"
                              << "";

    const Split scanned = splitScannedCode;
    QTest::newRow("scanned without GS")
        << scanned << kIdentifier + kCode.mid(31).remove(GS) << kIdentifier << kCheckPart;
    QTest::newRow("scanned with marker")
        << scanned << FNC1 + gs + kCode << kIdentifier << kCheckPart;
    QTest::newRow("scanned, too short for separators")
        << scanned << kIdentifier + "93abc" << kIdentifier << "93abc";
    QTest::newRow("scanned SSCC") << scanned << "00146000000000000013"
                                  << "146000000000000013"
                                  << "";

    const Split terminal = splitTerminalCode;
    QTest::newRow("terminal SSCC") << terminal << "146000000000000012"
                                   << "00146000000000000012"
                                   << "";
    QTest::newRow("terminal, wrong check digit") << terminal << "146000000000000013"
                                                 << ""
                                                 << "";
    add("terminal 25", terminal, short25, 25);
    add("terminal 31 that looks like a key", terminal, "010460000000001521aBcDeFg93Ab1/", 31);
    add("terminal 31 with GS", terminal, short24 + gs + "93Ab1/", 24);
    add("terminal 31", terminal, kIdentifier, 31);
    QTest::newRow("terminal, more after the code")
        << terminal << kCode + "11" << kIdentifier << kCheckPart;
    QTest::newRow("terminal, more after the key")
        << terminal << kIdentifier + gs + key + "11" << kIdentifier << gs + key;
    QTest::newRow("terminal, GS lost") << terminal << QString(kCode).remove(GS) + "11"
                                       << kIdentifier << QString(kCheckPart).remove(GS);
    QTest::newRow("terminal, key without GS")
        << terminal << short24 + key + gs.repeated(0) + "11" << short24 << key;
    QTest::newRow("terminal, no code") << terminal << "a line of other text" + text.left(9) << ""
                                       << "";

    const Split packed = [](QStringView line) { return MarkingCode{packedIdentifier(line), {}}; };
    QTest::newRow("packed code") << packed << kCode << kIdentifier << "";
    QTest::newRow("packed, unknown form") << packed << "146000000000000013"
                                          << "146000000000000013"
                                          << "";

    const Split pdf = [](QStringView read) { return splitAfterIdentifier(withoutPdfPrefix(read)); };
    QTest::newRow("PDF") << pdf << FNC1 + kCode << kIdentifier << kCheckPart;
    QTest::newRow("PDF without prefix") << pdf << kCode << kIdentifier << kCheckPart;
}

void TestMarkingCode::splits()
{
    QFETCH(Split, split);
    QFETCH(QString, text);
    const MarkingCode code = split(text);
    QTEST(code.identifier, "identifier");
    QTEST(code.checkPart, "checkPart");
}

void TestMarkingCode::lostSeparatorsComeBack_data()
{
    QTest::addColumn<QString>("lost");
    QTest::addColumn<QString>("whole");
    const QString bare = QString(kCheckPart).remove(GS);
    QTest::newRow("both") << bare << kCheckPart;
    QTest::newRow("the first") << kCheckPart.mid(1) << kCheckPart;
    QTest::newRow("the second") << GS + bare << kCheckPart;
    QTest::newRow("none") << kCheckPart << kCheckPart;
    QTest::newRow("key alone") << "93Ab1/" << GS + u"93Ab1/"_qs;
    QTest::newRow("weight behind the key")
        << GS + u"93Ab1/"_qs + GS + "3103000353" << GS + u"93Ab1/"_qs + GS + "3103000353";
    QTest::newRow("cut off") << "91" + QString(GS) << "91" + QString(GS);
    QTest::newRow("no check part") << "Шина летняя 205/55"
                                   << "Шина летняя 205/55";
}

void TestMarkingCode::lostSeparatorsComeBack()
{
    QFETCH(QString, lost);
    QTEST(withSeparators(lost), "whole");
}

void TestMarkingCode::knowsSscc()
{
    QCOMPARE(toSscc20(u"146000000000000012"), "00146000000000000012");
    QCOMPARE(toSscc20(u"00146000000000000012"), "00146000000000000012");
    QCOMPARE(toSscc20(u"11146000000000000012"), "");
    QCOMPARE(toSscc20(u"14600000000000001x"), "");
}

void TestMarkingCode::gtinsStandInCodesOrAlone()
{
    QCOMPARE(gtinOf(u"0104607112345678215abcdefghijkl"), "04607112345678");
    QCOMPARE(gtinOf(u" 4607112345678 "), "04607112345678");
    QCOMPARE(gtinOf(u"012345678901234567"), ""); // an SSCC that begins like a code
    QCOMPARE(gtinOf(u"00012345678901234567"), "");
    QCOMPARE(gtinOf(u"04607112345678abcdefgABCDabcd"), "04607112345678"); // tobacco

    QCOMPARE(eanOf(u"0104607112345678215abcdefghijkl"), "4607112345678");
    QCOMPARE(eanOf(u"0114607112345675215abcdefghijkl"), "14607112345675"); // a box of them
    QCOMPARE(eanOf(u"04607112345678"), "4607112345678");
    QCOMPARE(eanOf(u" 01234565 "), "01234565");
    QCOMPARE(eanOf(u"012345678901234567"), "");
}

REGISTER_TEST(TestMarkingCode)
#include "test_marking_code.moc"
