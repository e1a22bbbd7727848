#include "shipment_tab.h"

#include "program_state.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>

class TestShipmentTab : public QObject
{
    Q_OBJECT

    TestState m_folder;

private slots:
    void roadsKeepTheirOwnRecipients()
    {
        const auto state = m_folder.start();
        state->settings.WriteString("Shipment", "Recipient", "ООО Ромашка");
        state->settings.WriteString("Shipment", "Recipient_INN", "7721546864");
        state->settings.WriteString("ShipEAES", "INN_Resiver", "12345678901234");
        state->settings.WriteInteger("ShipEAES", "Country", 1);
        TestParts parts(*state);
        ShipmentTab tab(parts);
        auto *inn = tab.findChild<QLineEdit *>("INN_Resiv");
        auto *name = tab.findChild<QLineEdit *>("edName_Resiv");
        auto *gln = tab.findChild<QLineEdit *>("edGln");
        auto *country = tab.findChild<QComboBox *>("cbContryEAES");
        auto *eaeu = tab.findChild<QCheckBox *>("ckbEaES");
        QCOMPARE(inn->text(), "7721546864");
        QCOMPARE(name->text(), "ООО Ромашка");

        eaeu->setChecked(true);
        QCOMPARE(inn->text(), "12345678901234");
        QVERIFY(!name->isVisibleTo(&tab));
        QCOMPARE(country->currentText(), "Беларусь"); // tyres go nowhere else
        QVERIFY(!country->isEnabled());
        QVERIFY(gln->isVisibleTo(&tab));

        eaeu->setChecked(false);
        QCOMPARE(inn->text(), "7721546864");

        state->group.select("ОБУВНЫЕ ТОВАРЫ");
        eaeu->setChecked(true);
        QCOMPARE(country->currentText(), "Казахстан");
        QVERIFY(!gln->isVisibleTo(&tab));
    }

    void recipientNameBelongsToItsNumber()
    {
        const auto state = m_folder.start();
        TestParts parts(*state);
        ShipmentTab tab(parts);
        state->settings.WriteString("7707083893", "short_name", "ПАО Банк");
        auto *inn = tab.findChild<QLineEdit *>("INN_Resiv");
        auto *name = tab.findChild<QLineEdit *>("edName_Resiv");
        inn->clear();
        QTest::keyClicks(inn, "7707083893");
        QCOMPARE(name->text(), "ПАО Банк");
        QTest::keyClick(inn, Qt::Key_Backspace);
        QCOMPARE(name->text(), "");

        // A name that the service doesn't know is typed, and stays.
        inn->selectAll();
        QTest::keyClicks(inn, "7721546864");
        name->setText("ООО Ромашка");
        QTest::keyClick(inn, Qt::Key_Return);
        QCOMPARE(name->text(), "ООО Ромашка");
    }
};

REGISTER_TEST(TestShipmentTab)
#include "test_shipment_tab.moc"
