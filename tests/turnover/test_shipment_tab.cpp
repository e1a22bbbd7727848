#include "shipment_tab.h"

#include "program_state.h"
#include "scripted_dialogs.h"
#include "sending_company.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>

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

    void productColumnsTakeThePlaceOfAnAct()
    {
        const auto state = m_folder.start();
        TestParts parts(*state);
        ShipmentTab tab(parts);
        auto *names = tab.findChild<QCheckBox *>("cbNameWB");
        auto *eaeu = tab.findChild<QCheckBox *>("ckbEaES");
        names->setChecked(true);
        names->show();
        eaeu->hide();
        state->codeTable.setDetails(codeLayout(TableContent::Goods));
        QVERIFY(!names->isChecked());
        QVERIFY(!names->isVisibleTo(&tab));
        QVERIFY(eaeu->isVisibleTo(&tab));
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

    void goodsGoToBelarus()
    {
        SendingCompany company;
        const QStringList codes = company.loadCodes({"INTRODUCED", "INTRODUCED"});
        company.state.codeTable.addRow(company.state.codeTable.row(0));
        ShipmentTab tab(company);
        tab.showAvailability(CanSend);
        auto *send = tab.findChild<QPushButton *>("btnSheepGoods");
        tab.findChild<QCheckBox *>("ckbEaES")->setChecked(true);
        tab.findChild<QLineEdit *>("DocNamber")->clear();
        tab.findChild<QLineEdit *>("edGln")->setText("481000000000");
        {
            ScriptedDialogs dialogs({{"номер первичного документа", QMessageBox::Ok}});
            send->click();
        }
        tab.findChild<QLineEdit *>("DocNamber")->setText("7/1");
        {
            ScriptedDialogs dialogs({{"должен быть тринадцати значным", QMessageBox::Ok}});
            send->click();
        }
        tab.findChild<QLineEdit *>("edGln")->setText("4810000000001");
        ScriptedDialogs dialogs({{"обнаружен идентичный", QMessageBox::Yes},
                                 {"отправить документ в ГИС МТ?", QMessageBox::Ok},
                                 {"успешно создан", QMessageBox::Cancel}});
        send->click();
        QCOMPARE(company.documentsSent(), 1);
        for (const QString &code : codes)
            QCOMPARE(company.status(code), "RETIRED");
        QCOMPARE(company.state.settings.ReadString("ShipEAES", "GLN"), "4810000000001");
    }

    void exportHasItsLimit()
    {
        SendingCompany company;
        ShipmentTab tab(company);
        tab.showAvailability(CanSend);
        tab.findChild<QCheckBox *>("ckbEaES")->setChecked(true);
        tab.findChild<QLineEdit *>("DocNamber")->setText("1");
        for (const auto &[rows, message] :
             {std::pair<int, QString>(30001, "не должно превышать 30 000"),
              std::pair<int, QString>(30000, "тринадцати значным")}) {
            company.state.codeTable.load(std::vector<GridModel::Row>(rows, {"", "code"}),
                                         codeLayout(TableContent::Codes), TableSource::CZ);
            ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
            tab.findChild<QPushButton *>("btnSheepGoods")->click();
        }
    }
};

REGISTER_TEST(TestShipmentTab)
#include "test_shipment_tab.moc"
