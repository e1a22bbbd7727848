/*
 * Drives ShipmentTab through its widgets and checks what it shows, stores and sends. Widgets are
 * fetched by object name, so renaming one in the form breaks these tests at run time, not at
 * compile time. The first tests give the tab a bare program state and look at its fields; the
 * later ones use SendingCompany, which counts the documents sent. There a click on btnSheepGoods
 * goes one of two ways: with ckbEaES ticked the tab sends a document itself, otherwise it emits
 * invoiceWanted and sends nothing.
 */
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
#include <QSignalSpy>

class TestShipmentTab : public QObject
{
    Q_OBJECT

    TestState m_folder;

private slots:
    void roadsKeepTheirOwnRecipients()
    {
        const auto state = m_folder.start();
        // The settings are written before the tab is built, because its fields are expected to be
        // filled right after construction.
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

        // The box swaps the recipient between two sets of settings: the ten digits come from
        // Shipment, the fourteen from ShipEAES. Unticking it must bring the first number back
        // unchanged.
        eaeu->setChecked(true);
        QCOMPARE(inn->text(), "12345678901234");
        // The tab is never shown, so isVisible() would be false for its children. isVisibleTo()
        // tells whether the field would appear if the tab did.
        QVERIFY(!name->isVisibleTo(&tab));
        QCOMPARE(country->currentText(), "Беларусь"); // tyres go nowhere else
        QVERIFY(!country->isEnabled());
        QVERIFY(gln->isVisibleTo(&tab));

        eaeu->setChecked(false);
        QCOMPARE(inn->text(), "7721546864");

        // Country 1 was in the settings from the start, but the first product group forced
        // Беларусь. With another group the stored choice comes out as Казахстан, so forcing a
        // country must not overwrite it.
        state->group.select("ОБУВНЫЕ ТОВАРЫ");
        eaeu->setChecked(true);
        QCOMPARE(country->currentText(), "Казахстан");
        QVERIFY(!gln->isVisibleTo(&tab));
    }

    /// Two invoices with one number are a fault for the tax office.
    void numbersFollowTheCompanyAndOtherCopies()
    {
        const auto state = m_folder.start();
        state->settings.WriteString("7721546864", "NumberSF", "15");
        state->settings.WriteString("7707083893", "NumberSF", "А-9");
        state->participant.setInn("7721546864");
        TestParts parts(*state);
        ShipmentTab one(parts);
        ShipmentTab other(parts);
        // Called without a number, numberUsed() counts up from the stored 15 to 16. The second tab
        // shares the settings and picks the new number up in activated().
        one.numberUsed({});
        other.activated();
        QCOMPARE(other.number(), "16");

        state->participant.setInn("7707083893");
        // A change of INN switches the number at once, with no call to activated().
        QCOMPARE(other.number(), "А-9");
        auto *field = other.findChild<QLineEdit *>("DocNamber");
        // A number typed for one company must outlast a visit to another and not leak into it: the
        // first INN still shows 16, and 77 is back with the second.
        field->setText("77");
        state->participant.setInn("7721546864");
        other.activated();
        QCOMPARE(other.number(), "16");
        state->participant.setInn("7707083893");
        QCOMPARE(other.number(), "77");
    }

    void actGoesWithItsCodes()
    {
        const auto state = m_folder.start();
        TestParts parts(*state);
        ShipmentTab tab(parts);
        auto *names = tab.findChild<QCheckBox *>("cbNameWB");
        auto *eaeu = tab.findChild<QCheckBox *>("ckbEaES");
        // Sets up by hand the look of a tab that holds an act: the act's names are ticked and
        // shown, and the export box is out of sight.
        names->setChecked(true);
        names->show();
        eaeu->hide();
        // Changing the detail columns keeps the same codes, so the act still applies. load()
        // brings in other codes and ends it, even when the new table has the Act layout.
        state->codeTable.setDetails(codeLayout(TableContent::Goods));
        QVERIFY(names->isChecked());
        // Another act's columns don't bring back its number.
        state->codeTable.load({{"", "a"}}, codeLayout(TableContent::Act), TableSource::CZ);
        QVERIFY(!names->isChecked());
        QVERIFY(!names->isVisibleTo(&tab));
        QVERIFY(eaeu->isVisibleTo(&tab));
    }

    void recipientNameBelongsToItsNumber()
    {
        const auto state = m_folder.start();
        TestParts parts(*state);
        ShipmentTab tab(parts);
        // The name is looked up in the settings section called after the INN, so it has to be
        // there before the number is typed.
        state->settings.WriteString("7707083893", "short_name", "ПАО Банк");
        auto *inn = tab.findChild<QLineEdit *>("INN_Resiv");
        auto *name = tab.findChild<QLineEdit *>("edName_Resiv");
        inn->clear();
        // Key clicks, unlike setText(), also emit textEdited, as real typing does. The tenth digit
        // completes the number and brings the name. Backspace leaves nine digits, and the name
        // must go with the number it belonged to.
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
        // The copy of row 0 is the identical code that the first dialog reports.
        company.state.codeTable.addRow(company.state.codeTable.row(0));
        ShipmentTab tab(company);
        tab.showAvailability(CanSend);
        auto *send = tab.findChild<QPushButton *>("btnSheepGoods");
        tab.findChild<QCheckBox *>("ckbEaES")->setChecked(true);
        tab.findChild<QLineEdit *>("DocNamber")->clear();
        // Twelve digits, one short of a GLN. The first click doesn't complain about it, because
        // the missing document number stops that click earlier.
        tab.findChild<QLineEdit *>("edGln")->setText("481000000000");
        {
            ScriptedDialogs dialogs({{"обнаружен идентичный", QMessageBox::Yes},
                                     {"номер первичного документа", QMessageBox::Ok}});
            send->click();
        }
        tab.findChild<QLineEdit *>("DocNamber")->setText("7/1");
        {
            // The question about the duplicate doesn't come back: the answer Yes settled it during
            // the first click, although that click sent nothing.
            ScriptedDialogs dialogs({{"должен быть тринадцати значным", QMessageBox::Ok}});
            send->click();
        }
        tab.findChild<QLineEdit *>("edGln")->setText("4810000000001");
        // The second dialog appears once the document exists, so Cancel there takes nothing back:
        // one document is counted, both codes are retired and the GLN is stored.
        ScriptedDialogs dialogs({{"отправить документ в ГИС МТ?", QMessageBox::Ok},
                                 {"успешно создан", QMessageBox::Cancel}});
        send->click();
        QCOMPARE(company.documentsSent(), 1);
        for (const QString &code : codes)
            QCOMPARE(company.status(code), "RETIRED");
        QCOMPARE(company.state.settings.ReadString("ShipEAES", "GLN"), "4810000000001");
    }

    void invoiceIsAskedForWithAllItNeeds()
    {
        SendingCompany company;
        company.loadCodes({"INTRODUCED"});
        ShipmentTab tab(company);
        tab.showAvailability(CanSend);
        // A spy records just the signals emitted after it was made, so it has to precede the
        // clicks.
        QSignalSpy wanted(&tab, &ShipmentTab::invoiceWanted);
        auto *send = tab.findChild<QPushButton *>("btnSheepGoods");
        auto *inn = tab.findChild<QLineEdit *>("INN_Resiv");
        tab.findChild<QLineEdit *>("DocNamber")->setText("№ СФ-9");
        {
            const ScriptedDialogs dialogs({{"не указали ИНН получателя", QMessageBox::Ok}});
            send->click();
        }
        // Wrong in the check digit alone. The weighted sum of the first nine digits is 267, and
        // 267 mod 11 is 3, so the number must end in 3, not in 0.
        inn->setText("7707083890");
        {
            const ScriptedDialogs dialogs({{"некорректный ИНН получателя", QMessageBox::Cancel}});
            send->click();
        }
        QVERIFY(wanted.isEmpty());
        inn->setText("7707083893");
        send->click();
        QCOMPARE(wanted.size(), 1);
        const auto shipment = wanted.first().first().value<InvoiceShipment>();
        // The № and the space typed before СФ-9 are no part of the number and are gone from the
        // shipment.
        QCOMPARE(shipment.buyerInn + shipment.number, "7707083893СФ-9");
        QCOMPARE(company.state.settings.ReadString("Shipment", "Recipient_INN"), "7707083893");
        QCOMPARE(company.documentsSent(), 0);

        // The digits at the end are counted up and the text before them is kept. СФ-9 now counts
        // as used, so entering it again raises a question, and Cancel stops the click before a
        // second signal.
        tab.numberUsed("СФ-9");
        QCOMPARE(tab.findChild<QLineEdit *>("DocNamber")->text(), "СФ-10");
        tab.findChild<QLineEdit *>("DocNamber")->setText("СФ-9");
        const ScriptedDialogs dialogs({{"Создать с этим номером?", QMessageBox::Cancel}});
        send->click();
        QCOMPARE(wanted.size(), 1);
    }

    /// The marketplace refuses a whole invoice for one unfit code. Its own names outlive the check.
    void wildberriesGetsCheckedCodesOnly()
    {
        SendingCompany company;
        const QStringList codes = company.loadCodes({"INTRODUCED", "RETIRED"});
        std::vector<GridModel::Row> rows;
        for (const QString &code : codes)
            rows.push_back({"", code, "", "", "", "Шина", "R16"});
        ShipmentTab tab(company);
        // The same codes are loaded again with the act's columns; loadCodes() came first to give
        // them their statuses on the server. The act is taken after this, since loading a table
        // drops the act.
        company.state.codeTable.load(std::move(rows), codeLayout(TableContent::Act),
                                     TableSource::CZ);
        tab.takeAct({.number = "77", .date = QDate(2026, 3, 5)});
        tab.showAvailability(CanSend);
        tab.findChild<QLineEdit *>("INN_Resiv")->setText("9714053621");
        QSignalSpy wanted(&tab, &ShipmentTab::invoiceWanted);
        const ScriptedDialogs dialogs({{"УДАЛИТЬ ОШИБОЧНЫЕ КОДЫ", QMessageBox::Ok}});
        tab.findChild<QPushButton *>("btnSheepGoods")->click();
        QCOMPARE(wanted.size(), 1);
        const auto shipment = wanted.first().first().value<InvoiceShipment>();
        // Nothing in this test ticks cbNameWB: the tab chooses the act's names by itself.
        QVERIFY(shipment.namesFromAct);
        QCOMPARE(shipment.act->number, "77");
        QCOMPARE(company.state.codeTable.rows(), 1);
        // The check writes its marks into the surviving row and must leave the act's columns
        // alone.
        QCOMPARE(factsOf(company.state.codeTable, 0).actName, "Шина");

        company.loadCodes({"INTRODUCED"});
        QVERIFY(!tab.findChild<QCheckBox *>("cbNameWB")->isVisibleTo(&tab));
    }

    void exportHasItsLimit()
    {
        SendingCompany company;
        ShipmentTab tab(company);
        tab.showAvailability(CanSend);
        tab.findChild<QCheckBox *>("ckbEaES")->setChecked(true);
        tab.findChild<QLineEdit *>("DocNamber")->setText("1");
        // The limit includes 30 000 itself. That case shows by getting as far as the next check,
        // the GLN, which is left unfilled so that the click still ends without a document.
        for (const auto &[rows, message] :
             {std::pair<int, QString>(30001, "не должно превышать 30 000"),
              std::pair<int, QString>(30000, "тринадцати значным")}) {
            company.loadNumberedCodes(rows);
            ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
            tab.findChild<QPushButton *>("btnSheepGoods")->click();
        }
    }
};

REGISTER_TEST(TestShipmentTab)
#include "test_shipment_tab.moc"
