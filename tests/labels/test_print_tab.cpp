#include "print_tab.h"

#include "scripted_dialogs.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>

class TestPrintTab : public QObject
{
    Q_OBJECT

    static bool mayPrint(CodeTable::RowRange) { return true; }

    static void makeTemplate(const ProgramState &state, const QString &name)
    {
        QVERIFY(QFile::copy(":/labels/label_58x40.fr3",
                            state.folder.subfolder("Шаблоны") + "/" + name));
    }

    static void loadCodes(ProgramState &state, int count)
    {
        state.codeTable.load(std::vector<GridModel::Row>(count, {"", "0104601234567890"}),
                             codeLayout(TableContent::Codes), TableSource::CZ);
    }

private slots:
    void settingsComeBack()
    {
        TestState world;
        const auto state = world.start();
        {
            TestParts parts(*state);
            PrintTab tab(parts, mayPrint);
            tab.findChild<QCheckBox *>("cbCZ")->setChecked(false);
            tab.findChild<QCheckBox *>("cbOstat")->setChecked(true);
            tab.findChild<QCheckBox *>("cbView")->setChecked(false);
            tab.findChild<QComboBox *>("cbGender")->setEditText("Шины зимние");
            tab.findChild<QComboBox *>("cbRazm")->setCurrentIndex(5);
            tab.SavePrintSettings();
        }
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        QVERIFY(!tab.findChild<QCheckBox *>("cbCZ")->isChecked());
        QVERIFY(tab.findChild<QCheckBox *>("cbOstat")->isChecked());
        QVERIFY(!tab.findChild<QCheckBox *>("cbView")->isChecked());
        QCOMPARE(tab.findChild<QComboBox *>("cbGender")->currentText(), "Шины зимние");
        QCOMPARE(tab.findChild<QComboBox *>("cbRazm")->currentText(), "58х40 + ШК EAN13");
        QVERIFY(tab.findChild<QWidget *>("edEan13")->isVisibleTo(&tab));
    }

    void settingsOfOlderVersionsAreFound()
    {
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("Stickertires", "PrintCZ", "0");
        state->settings.WriteString("Stickertires", "PrintOstat", "1");
        state->settings.WriteString("Sticker", "PrintOstat", "0");
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        QVERIFY(!tab.findChild<QCheckBox *>("cbCZ")->isChecked());
        QVERIFY(!tab.findChild<QCheckBox *>("cbOstat")->isChecked());
    }

    void barcodeSettings_data()
    {
        QTest::addColumn<QString>("inn");
        QTest::addColumn<QStringList>("sections"); // each with its own number and source
        QTest::addColumn<QString>("found");

        QTest::newRow("company") << "7700000016" << QStringList{"7700000016", "Sticker"}
                                 << "7700000016";
        QTest::newRow("no INN") << "" << QStringList{"Vintaro", "Sticker"} << "Sticker";
        QTest::newRow("no INN, older version") << "" << QStringList{"Vintaro"} << "Vintaro";
        QTest::newRow("another company's") << "7700000016" << QStringList{"Sticker"} << "";
    }
    void barcodeSettings()
    {
        QFETCH(QString, inn);
        QFETCH(QStringList, sections);
        QFETCH(QString, found);
        TestState world;
        const auto state = world.start();
        for (const QString &section : sections) {
            state->settings.WriteString(section, "EAN13", "290 of " + section);
            state->settings.WriteString(section, "PriznakEAN", "3");
            state->settings.WriteString(section, "EAN_Col", "7");
        }
        const LabelEan ean = readLabelEan(state->settings, inn);
        QCOMPARE(ean.number, found.isEmpty() ? "2900000000018" : "290 of " + found);
        QCOMPARE(ean.source, found.isEmpty() ? LabelEan::Gtin : LabelEan::TableColumn);
        QCOMPARE(ean.column, found.isEmpty() ? QString() : QString("place:7"));
    }

    void theChosenLayoutStays()
    {
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("Sticker", "Path", "C:\\Gondavel\\Шаблоны\\Летние.fr3");
        const LabelLayouts openingResources(*state);
        for (const QString &name : QStringList{"Зимние.fr3", "Летние.fr3", "прочее.txt"})
            makeTemplate(*state, name);
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        auto *layouts = tab.findChild<QComboBox *>("cbRazm");
        tab.activated();
        QCOMPARE(layouts->count(), 2 + 7); // the built-in ones too
        QCOMPARE(layouts->currentText(), "Летние");
        QVERIFY(tab.findChild<QWidget *>("pEAN13")->isVisibleTo(&tab));

        for (const QString &chosen : QStringList{"Зимние", "58х30 принтер этикеток"}) {
            layouts->setCurrentText(chosen);
            makeTemplate(*state, chosen.first(3) + ".fr3");
            tab.activated();
            QCOMPARE(layouts->currentText(), chosen);
        }
        QCOMPARE(layouts->count(), 4 + 7);

        LabelLayouts printing(*state);
        printing.refresh();
        QVERIFY(printing.load(nullptr, printing.find(layouts->currentText())));
        PrintTab restarted(parts, mayPrint);
        restarted.activated();
        QCOMPARE(restarted.findChild<QComboBox *>("cbRazm")->currentText(), layouts->currentText());

        QVERIFY(QDir(state->folder.subfolder("Шаблоны")).removeRecursively());
        tab.activated();
        QCOMPARE(layouts->count(), 7);
        QCOMPARE(layouts->currentText(), "58х30 принтер этикеток");
    }

    void aDamagedTemplateIsNamedOnceAndNotOffered()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        makeTemplate(*state, "Целая.fr3");
        QFile damaged(state->folder.subfolder("Шаблоны") + "/Битая.fr3");
        QVERIFY(damaged.open(QFile::WriteOnly) && damaged.write("<TfrxReport") > 0);
        damaged.close();

        const ScriptedDialogs dialogs({{"Битая.fr3", QMessageBox::Ok}});
        tab.activated();
        tab.activated();
        auto *layouts = tab.findChild<QComboBox *>("cbRazm");
        QCOMPARE(layouts->findText("Битая"), -1);
        QCOMPARE(layouts->currentText(), "Целая");
        QVERIFY(QDir(state->folder.subfolder("Шаблоны")).removeRecursively());
    }

    void eachParticipantHasHisSeriesOfBarcodes()
    {
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("7707083893", "EAN13", "2900000005006");
        state->settings.WriteString("7707083893", "PriznakEAN", "1");
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        auto *number = tab.findChild<QLineEdit *>("edEan13");
        QCOMPARE(number->text(), "2900000000018");
        QVERIFY(!number->isEnabled()); // the labels get the GTIN
        state->participant.setInn("7707083893");
        QCOMPARE(number->text(), "2900000005006");
        QVERIFY(number->isEnabled());
    }

    void allLoadedCodesAreOffered()
    {
        TestState world;
        const auto state = world.start();
        state->settings.WriteString("Sticker", "PrintStart", "50");
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        auto *first = tab.findChild<QLineEdit *>("edN");
        auto *last = tab.findChild<QLineEdit *>("edK");
        loadCodes(*state, 100);
        QCOMPARE(first->text() + "-" + last->text(), "1-100");

        state->codeTable.deleteRows(0, 4);
        QCOMPARE(last->text(), "95");
        last->setText("60"); // as typed
        state->codeTable.deleteRows(0, 4);
        QCOMPARE(last->text(), "60");
        loadCodes(*state, 20);
        QCOMPARE(first->text() + "-" + last->text(), "1-20");
        state->codeTable.setFirstNumber(10);
        QCOMPARE(first->text() + "-" + last->text(), "10-29");
    }

    void labelsAreNumberedFromTheTypedNumber()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        PrintTab tab(parts, mayPrint);
        loadCodes(*state, 3);
        auto *first = tab.findChild<QLineEdit *>("edFirstNMB");
        first->setText("1000");
        emit first->editingFinished();
        QCOMPARE(state->codeTable.text(2, CodeTable::Number), "1002");
        first->clear();
        emit first->editingFinished();
        QCOMPARE(state->codeTable.text(2, CodeTable::Number), "3");
    }
};

REGISTER_TEST(TestPrintTab)

#include "test_print_tab.moc"
