#include "code_grid.h"
#include "gtin_cards.h"
#include "gtin_form.h"
#include "product_columns.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"
#include "text.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>

namespace
{
const QString inn = "7701234567";
const QString tyre = "04601234567890";
const QString wheel = "04601234567906";

void write(const QString &fileName, const QString &text)
{
    QFile file(fileName);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(toWindows1251(text));
}

GridModel::Row card(const QMap<int, QString> &fields)
{
    GridModel::Row row;
    row.resize(GtinColumn::Count);
    for (const auto &[column, text] : fields.asKeyValueRange())
        row[column] = text;
    return row;
}
} // namespace

class TestGtinCards : public QObject
{
    Q_OBJECT

    std::unique_ptr<TestState> m_world;
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<TestParts> m_parts;

private slots:
    void init()
    {
        m_world = std::make_unique<TestState>();
        m_state = m_world->start();
        m_parts = std::make_unique<TestParts>(*m_state);
        m_state->participant.setInn(inn);
        // Quotes are written in two ways, depending on who wrote the list.
        write(m_state->folder.file("Gtin_tires_" + inn + ".txt"),
              "№;GTIN;\"Наименование товара\";\"Товарный знак\";Модель;\r\n"
              "1;" +
                  tyre +
                  ";\"Шина &quot;Зима&quot;\";Снегирь;\"S 1\"\r\n"
                  "2;" +
                  wheel + ";\"Шина \"\"Лето\"\"\";Стриж;;\r\n");
        QFile::remove(m_state->folder.file("Gtin_tires_" + inn + ".ini"));
    }

    void cardKeepsWhatDiffersFromTheCatalogue_data()
    {
        using namespace GtinColumn;
        QTest::addColumn<GridModel::Row>("saved");
        QTest::addColumn<QStringList>("lines");
        // Before, the card has all of these keys, and one of another program.
        const QString others = "foreign=stays";
        QTest::newRow("all as published") << card({{Name, "Шина"},
                                                   {Brand, "Снегирь"},
                                                   {NamePrint, " Шина "},
                                                   {BrandPrint, "Снегирь"}})
                                          << QStringList{others};
        QTest::newRow("other name, no brand")
            << card({{Name, "Шина"}, {Brand, "Снегирь"}, {NamePrint, "Шина зимняя"}})
            << QStringList{"nameprint=Шина зимняя", others};
        QTest::newRow("not published at all")
            << card({{NamePrint, "Шина"}, {BrandPrint, "Снегирь"}})
            << QStringList{"nameprint=Шина", "brandprint=Снегирь", others};
        QTest::newRow("price with its rate")
            << card({{Price, "5"}, {VatRate, "20%"}})
            << QStringList{"price=5,00", "sno=20%", "pNDC=1", others};
        QTest::newRow("price, rate unknown")
            << card({{Price, "5,00"}}) << QStringList{"price=5,00", "sno=22%", "pNDC=1", others};
        QTest::newRow("price zero")
            << card({{Price, "0,00"}, {VatRate, "20%"}}) << QStringList{others};
        QTest::newRow("description of several lines")
            << card({{Description, " a\r\nb\nc "}}) << QStringList{"deskription=a b c", others};
    }
    void cardKeepsWhatDiffersFromTheCatalogue()
    {
        QFETCH(GridModel::Row, saved);
        QFETCH(QStringList, lines);
        const QString fileName = m_world->folder.filePath("cards.ini");
        write(fileName, "[" + tyre +
                            "]\r\nnameprint=x\r\nbrandprint=x\r\nprice=1,00\r\nsno=22%\r\n"
                            "pNDC=1\r\ndeskription=x\r\nforeign=stays\r\n");
        saved[GtinColumn::Gtin] = tyre;
        QVERIFY(GtinCards(fileName).write(saved));
        QStringList kept = IniFile(fileName).ReadSectionValues(tyre);
        kept.sort();
        lines.sort();
        QCOMPARE(kept, lines);
    }

    void valuesAreFoundByGtin_data()
    {
        QTest::addColumn<QString>("gtin");
        QTest::addColumn<CardImport>("kind");
        QTest::addColumn<QString>("value");
        QTest::newRow("price") << tyre << CardImport::Price << "12,50";
        QTest::newRow("barcode") << wheel << CardImport::Ean << "4601234567906";
        QTest::newRow("barcode that is none") << tyre << CardImport::Ean << "";
        QTest::newRow("other order") << "04601234567920" << CardImport::Price << "";
        QTest::newRow("no price") << "04600000000000" << CardImport::Price << "";
        QTest::newRow("not in the file") << "04609999999999" << CardImport::OzonId << "";
        QTest::newRow("no GTIN") << "" << CardImport::OzonId << "";
    }
    void valuesAreFoundByGtin()
    {
        QFETCH(QString, gtin);
        QFETCH(CardImport, kind);
        const QStringList lines = {"Товар;Цена\r",  "4601234567890;12.5\r",
                                   tyre + ";13",    "x" + wheel + ";\"4601234567906\";",
                                   "4600000000000", "Диск;04601234567920;1200"};
        QTEST(importedValue(lines, gtin, kind), "value");
    }

    void dialogSavesAndShowsAgain()
    {
        const auto field = [](TGtin_Frm &form, const QString &name) {
            return form.findChild<QLineEdit *>(name);
        };
        const auto click = [](TGtin_Frm &form, const QString &name) {
            form.findChild<QPushButton *>(name)->click();
        };
        const auto printed = [](TGtin_Frm &form) {
            return form.findChild<QPlainTextEdit *>("mNamePrint");
        };
        const QString fileName = m_state->folder.file("Gtin_tires_" + inn + ".ini");
        {
            TGtin_Frm form(*m_state, m_parts->companies, nullptr, wheel);
            auto *sgGtin = form.findChild<StringGrid *>();
            QCOMPARE(sgGtin->currentRow(), 1);
            QCOMPARE(printed(form)->toPlainText(), QString("Шина \"Лето\""));

            // Another GTIN than the selected one gets the card, with its name.
            field(form, "edGTIN")->setText("4601234567999");
            field(form, "edArtOzon")->setText("A-7");
            click(form, "sbSaveGtin");
            QCOMPARE(IniFile(fileName).ReadString("04601234567999", "nameprint"),
                     QString("Шина \"Лето\""));
            click(form, "sbSaveGtin"); // again, now that it is listed
            QCOMPARE(IniFile(fileName).ReadString("04601234567999", "nameprint"),
                     QString("Шина \"Лето\""));
            QCOMPARE(sgGtin->model()->rowCount(), 3);
        }
        TGtin_Frm form(*m_state, m_parts->companies, nullptr, "04601234567999");
        QCOMPARE(field(form, "edArtOzon")->text(), QString("A-7"));

        const QString prices = m_world->folder.filePath("prices.csv");
        write(prices, tyre + ";5600\r\n");
        ScriptedDialogs dialogs({{"GTIN должен состоять только из цифр", QMessageBox::Ok},
                                 {"не указали наименование", QMessageBox::Ok},
                                 {"Штрих код EAN должен быть числом", QMessageBox::Ok},
                                 {"хотите удалить GTIN 04601234567999?", QMessageBox::Ok},
                                 {"Выбор файла с данными", {prices}},
                                 {"Цена для 1 товара из 2", QMessageBox::Ok}});
        field(form, "edGTIN")->setText("460x");
        click(form, "sbSaveGtin");
        field(form, "edGTIN")->setText("04601234567999");
        printed(form)->clear();
        click(form, "sbSaveGtin");
        printed(form)->setPlainText("Шина");
        field(form, "edEan")->setText("46-01");
        click(form, "sbSaveGtin");
        QCOMPARE(IniFile(fileName).ReadString("04601234567999", "ean", "none"), QString("none"));

        click(form, "sbDelGtin");
        QCOMPARE(IniFile(fileName).ReadSections(), QStringList());
        QCOMPARE(form.findChild<StringGrid *>()->model()->rowCount(), 2);

        form.findChild<QComboBox *>("cbStavka")->setCurrentText("10%");
        click(form, "sbPrice");
        QCOMPARE(IniFile(fileName).ReadSectionValues(tyre),
                 QStringList({"price=5600,00", "sno=10%"}));
        QCOMPARE(IniFile(fileName).ReadSections(), QStringList(tyre));
        QCOMPARE(field(form, "edPrice")->text(), QString("5600,00"));
    }

    /// A field that the dialog shows but doesn't save, or the code table lacks, is lost unnoticed.
    void everyFieldGoesItsWholeRoad()
    {
        QMap<int, QString> values;
        QString file = "[" + wheel + "]\r\n";
        for (const GtinCardField &field : gtinCardFields()) {
            QVERIFY(!values.contains(field.column) && field.column < GtinColumn::Count);
            values[field.column] = field.column == GtinColumn::Price     ? "5,00"
                                   : field.column == GtinColumn::VatRate ? "22%"
                                   : field.column == GtinColumn::Inn
                                       ? "7707083893"
                                       : QString::number(field.column);
            file += field.key + "=" + values[field.column] + "\r\n";
        }
        const QString fileName = m_state->folder.file("Gtin_tires_" + inn + ".ini");
        write(fileName, file);
        TGtin_Frm form(*m_state, m_parts->companies, nullptr, wheel);
        const QString copy = "04601234567999"; // goods without a card get the one shown
        form.findChild<QLineEdit *>("edGTIN")->setText(copy);
        form.findChild<QPushButton *>("sbSaveGtin")->click();

        m_state->codeTable.load({{"", "01" + copy + "21AAAAAAAAAAAAA"}},
                                codeLayout(TableContent::Codes), TableSource::CZ);
        fillFromSavedGoods(nullptr, *m_state);
        for (const GtinCardField &field : gtinCardFields()) {
            QCOMPARE(IniFile(fileName).ReadString(copy, field.key), values[field.column]);
            QCOMPARE(m_state->codeTable.text(0, field.column), values[field.column]);
            QCOMPARE(m_state->codeTable.title(field.column), field.codeTitle);
        }
    }

    void typedWorkIsNotLost()
    {
        TGtin_Frm form(*m_state, m_parts->companies, nullptr, tyre);
        form.show();
        auto *grid = form.findChild<StringGrid *>();
        auto *country = form.findChild<QLineEdit *>("edCountry");
        auto *companyInn = form.findChild<QLineEdit *>("edINN_GTIN");
        const auto stored = [&](const QString &key) {
            return IniFile(m_state->folder.file("Gtin_tires_" + inn + ".ini"))
                .ReadString(tyre, key);
        };
        const ScriptedDialogs dialogs({{"изменена. Сохранить?", QMessageBox::Cancel},
                                       {"изменена. Сохранить?", QMessageBox::Save},
                                       {"Неверный ИНН", QMessageBox::Ok},
                                       {"изменена. Сохранить?", QMessageBox::Save},
                                       {"изменена. Сохранить?", QMessageBox::Discard}});
        country->setText("Россия");
        companyInn->setText("7701234567");
        grid->setCurrentRow(1);
        emit grid->rowClicked(1);
        QCOMPARE(grid->currentRow(), 0);
        form.close(); // saves, which a wrong INN prevents
        QVERIFY(form.isVisible());
        QCOMPARE(stored("country"), QString());

        companyInn->clear();
        grid->setCurrentRow(1);
        emit grid->rowClicked(1);
        QCOMPARE(stored("country"), "Россия");
        QCOMPARE(country->text(), "");

        country->setText("Китай");
        form.close();
        QVERIFY(!form.isVisible());
    }

    /// The price of one tyre must not become that of the next, nor an old one come back.
    void fieldsBelongToTheCardShown()
    {
        const IniFile cards(m_state->folder.file("Gtin_tires_" + inn + ".ini"));
        write(cards.fileName(), "[" + tyre + "]\r\nprice=5,00\r\nsno=22%\r\n[" + wheel +
                                    "]\r\nprice=7,00\r\nsno=10%\r\n");
        TGtin_Frm form(*m_state, m_parts->companies, nullptr, tyre);
        auto *gtin = form.findChild<QLineEdit *>("edGTIN");
        auto *price = form.findChild<QLineEdit *>("edPrice");
        auto *save = form.findChild<QPushButton *>("sbSaveGtin");
        const QString question = "GTIN " + tyre + " изменена";
        const ScriptedDialogs dialogs({{question, QMessageBox::Save},
                                       {question, QMessageBox::Discard},
                                       {question, QMessageBox::Save}});
        price->setText("6,00");
        gtin->setText(wheel);
        emit gtin->returnPressed();
        QCOMPARE(cards.ReadString(tyre, "price"), "6,00");
        QCOMPARE(price->text(), "7,00");

        gtin->setText(tyre);
        save->click(); // shows it first
        QCOMPARE(price->text(), "6,00");
        price->setText("8,00");
        const QString unlisted = "04601234567999";
        gtin->setText(unlisted);
        save->click();
        save->click();
        QCOMPARE(cards.ReadString(unlisted, "price"), "6,00");
        QCOMPARE(cards.ReadString(wheel, "price"), "7,00");

        // An invoice has brought a new price meanwhile.
        gtin->setText(tyre);
        emit gtin->returnPressed();
        GtinCards(*m_state).writeFields({{tyre, GtinColumn::Price, "9,00"}});
        form.findChild<QPlainTextEdit *>("mNamePrint")->setPlainText("Шина");
        form.reject();
        QCOMPARE(cards.ReadString(tyre, "price"), "9,00");
        QCOMPARE(cards.ReadString(tyre, "nameprint"), "Шина");
    }

    void importedPricesKeepTheirRates()
    {
        const IniFile cards(m_state->folder.file("Gtin_tires_" + inn + ".ini"));
        write(cards.fileName(), "[" + tyre + "]\r\nprice=5,00\r\nsno=22%\r\n[" + wheel +
                                    "]\r\nprice=7,00\r\nsno=10%\r\n");
        const QString prices = m_world->folder.filePath("prices.csv");
        write(prices, tyre + ";50\r\n" + wheel + ";70\r\n");
        TGtin_Frm form(*m_state, m_parts->companies, nullptr, tyre);
        const ScriptedDialogs dialogs({{"Выбор файла", {prices}},
                                       {"Ставки НДС остались прежними", QMessageBox::Ok},
                                       {"изменена", QMessageBox::Discard},
                                       {"Выбор файла", {prices}},
                                       {"Ставка НДС этих товаров: 5%", QMessageBox::Ok}});
        form.findChild<QPushButton *>("sbPrice")->click();
        QCOMPARE(cards.ReadString(wheel, "price") + cards.ReadString(wheel, "sno"), "70,0010%");
        form.findChild<QComboBox *>("cbStavka")->setCurrentText("5%");
        form.findChild<QPushButton *>("sbPrice")->click();
        QCOMPARE(cards.ReadString(tyre, "sno") + cards.ReadString(wheel, "sno"), "5%5%");
    }

    void rowsStayWholeWhenSorted()
    {
        write(m_state->folder.file("Gtin_tires_" + inn + ".ini"),
              "[" + tyre + "]\r\nemail=b@a.ru\r\n[" + wheel + "]\r\nemail=a@b.ru\r\n");
        TGtin_Frm form(*m_state, m_parts->companies, nullptr);
        auto *sgGtin = form.findChild<StringGrid *>();
        const auto order = [&] {
            QStringList rows;
            for (int row = 0; row < 2; ++row)
                rows << sgGtin->text(row, GtinColumn::Gtin) + ' ' +
                            sgGtin->text(row, GtinColumn::Email);
            return rows;
        };
        const QString first = tyre + " b@a.ru";
        const QString second = wheel + " a@b.ru";
        for (const QStringList &expected :
             {QStringList{second, first}, QStringList{first, second}, QStringList{first, second}}) {
            emit sgGtin->titleClicked(GtinColumn::Email);
            QCOMPARE(order(), expected);
        }
    }

    void codesGetTheirGoods()
    {
        write(m_state->folder.file("Gtin_tires_" + inn + ".ini"),
              "[" + wheel + "]\r\ncountry=Россия\r\nprice=5,00\r\n");
        const QString sscc = "00460123456789012345";
        m_state->codeTable.load({{"", "01" + tyre + "21AAAAAAAAAAAAA", "tail", "В ОБОРОТЕ"},
                                 {"", "01" + wheel + "21BBBBBBBBBBBBB", "tail", "", "", "old"},
                                 {"", sscc, "", "", "", "old"}},
                                codeLayout(TableContent::Statuses), TableSource::CZ);
        CodeGrid sgKod;
        sgKod.setTable(m_state->codeTable);
        fillFromSavedGoods(nullptr, *m_state);

        const CodeTable &table = m_state->codeTable;
        QCOMPARE(table.row(0),
                 GridModel::Row({"1", "01" + tyre + "21AAAAAAAAAAAAA", "tail", "В ОБОРОТЕ", "",
                                 "Шина \"Зима\"", "Снегирь", "S 1"}));
        QCOMPARE(table.text(1, 5), QString("Шина \"Лето\""));
        QCOMPARE(table.text(1, 33), QString("Россия"));
        QCOMPARE(table.text(1, 41), QString("5,00"));
        QCOMPARE(table.text(2, 5), QString());
        QCOMPARE(table.title(5), QString("Наименование (Pr3)"));
        QCOMPARE(table.title(7), QString("Модель (5)"));
        QCOMPARE(table.title(33), QString("Страна (31)"));
        QTRY_COMPARE(sgKod.columnWidth(34), -1);
    }

    void marketplaceReportIsNotOverwritten()
    {
        m_state->codeTable.load({{"", "01" + tyre + "21AAAAAAAAAAAAA", "", "", "", "document"}},
                                codeLayout(TableContent::CheckedSales), TableSource::WB);
        ScriptedDialogs dialogs({{"отчет маркетплейса", QMessageBox::Ok}});
        fillFromSavedGoods(nullptr, *m_state);
        QCOMPARE(m_state->codeTable.text(0, 5), QString("document"));
    }

    void fileAddsLabelFields()
    {
        CodeTable &table = m_state->codeTable;
        table.load({{"", "a"}, {"", "b"}, {"", "c"}}, codeLayout(TableContent::Codes),
                   TableSource::CZ);
        addLabelFields(table, "Партия;\"Цвет; размер\"\r\n"
                              "первая партия;\"25 \"\"дюймов\"\"\";лишнее\r\n"
                              "вторая");
        QCOMPARE(table.columns(), 5);
        QCOMPARE(table.title(4), QString("Цвет; размер"));
        QCOMPARE(table.row(0), GridModel::Row({"1", "a", "", "первая партия", "25 \"дюймов\""}));
        QCOMPARE(table.text(1, 3), QString("вторая"));
        QCOMPARE(table.text(2, 3), QString());

        // Whatever the file says, it is not the operator's word.
        table.setText(0, 3, "В ОБОРОТЕ");
        QCOMPARE(factsOf(table, 0).status, QString());
    }
};

REGISTER_TEST(TestGtinCards)
#include "test_gtin_cards.moc"
