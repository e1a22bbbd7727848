#include "test_registry.h"

#include "keyboard_layout.h"

class TestKeyboardLayout : public QObject
{
    Q_OBJECT

private slots:
    void RusLayoutToLatin_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("code");
        QTest::addColumn<bool>("changed");
        QTest::newRow("last letter") << "0104601234567893215abcШ"
                                     << "0104601234567893215abcI" << true;
        QTest::newRow("look-alikes in a Latin code") << "0104601234567893215АВСxуz"
                                                     << "0104601234567893215ABCxyz" << true;
        QTest::newRow("all letters by key") << "0104601234567893215АВС"
                                            << "0104601234567893215FDC" << true;
        QTest::newRow("last keys of both rows") << "юёЮЁЭ\u201D"
                                                << ".`>~\"\"" << true;
        QTest::newRow("Latin already") << "010460\x1D"
                                          "91EE"
                                       << "010460\x1D"
                                          "91EE"
                                       << false;
    }
    void RusLayoutToLatin()
    {
        QFETCH(QString, typed);
        QTEST(::RusLayoutToLatin(typed), "changed");
        QTEST(typed, "code");
    }
};

REGISTER_TEST(TestKeyboardLayout)
#include "test_keyboard_layout.moc"
