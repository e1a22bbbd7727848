/*
 * Takes a client's order from a workbook to cards that are ready for the catalogue, and on to an
 * upload workbook. Order rows are written to a real xlsx file and read back, so the checks start
 * from what the reader makes of them. checkOrder then corrects and merges the cards in place and
 * returns its findings. Matching by name and writing the upload are tested on cards built by hand.
 */
#include "order_check.h"

#include "card_workbooks.h"
#include "clothing_fields.h"
#include "product_group.h"
#include "test_registry.h"
#include "workbench_settings.h"
#include "xlsx.h"

#include <QTemporaryDir>
#include <QTest>

using namespace CardFields;

class TestOrderCheck : public QObject
{
    Q_OBJECT

    static const WorkbenchGroup &clothes() { return *workbenchOf("lp"); }

    // The cards are changed in place: values are normalised and equal cards are merged, so the
    // vector may be shorter afterwards. The group with the key "lp" must exist, because the
    // iterator is dereferenced unchecked.
    static OrderCheck check(QVector<CatalogueCard> &cards)
    {
        const QList<ProductGroup> &groups = productGroups();
        const auto group = std::find_if(groups.begin(), groups.end(),
                                        [](const ProductGroup &item) { return item.key == "lp"; });
        return checkOrder(cards, clothes(), *group, presetSettings(clothes()).naming);
    }

    /// The client's workbook with these rows, opened.
    static QVector<CatalogueCard> order(const QList<QStringList> &rows)
    {
        // The folder is deleted when the function returns, which is late enough because the cards
        // have been read by then.
        const QTemporaryDir folder;
        const QString file = folder.filePath("order.xlsx");
        // The titles stand in the order in which dress() lists its values, so a column added here
        // needs a value there at the same place.
        const QStringList titles{"Количество", "Вид изделия", "Целевой пол", "Бренд",
                                 "Артикул",    "Цвет",        "Тип",         "Размер",
                                 "Состав",     "ТН ВЭД",      "Страна"};
        Xlsx::write(file, {{.name = "1", .rows = QList<QStringList>{titles} + rows}});
        return readCardWorkbook(file, clothes()).cards;
    }
    static QStringList dress(const QString &quantity, const QString &colour = "красный",
                             const QString &code = "6104420000", const QString &country = "США")
    {
        // The values are as a client might type them: lower case, spaces around the article, a
        // country by name and an empty size type. The check has to turn them into the catalogue's
        // forms.
        return {quantity, "платье", "женский", "НЕТ", " 5011 ", colour,
                "",       "44",     "Хлопок",  code,  country};
    }

private slots:
    void ordersBecomeCardsWithTheirCodesAddedUp()
    {
        using namespace ClothingFields;
        // The two red dresses differ only in quantity and become one card with 5 + 7 = 12 codes.
        // The blue one stays apart with 1, so three cards become two and the total is 13 before
        // and after.
        QVector<CatalogueCard> cards = order({dress("5"), dress("1", "синий"), dress("7")});
        QCOMPARE(cards.size(), 3);
        const OrderCheck done = check(cards);
        QVERIFY(done.isReady);
        QCOMPARE(done.findings.last().message,
                 "Количество кодов в заказе клиента: 13\r\nКоличество кодов  после  обработки: 13");
        QCOMPARE(cards.size(), 2);
        // Compared with the row, "НЕТ" has become the wording for no trademark, "США" the code US,
        // and the empty type "---". The heading, the standard and the name had no columns in the
        // order and are filled in by the check.
        const std::pair<CardField, QString> expected[] = {
            {Quantity, "12"},
            {Name, "Платье женское, цвет красный, размер 44, артикул 5011"},
            {Brand, "Без товарного знака"},
            {ItemKind, "ПЛАТЬЕ"},
            {Gender, "ЖЕНСКИЙ"},
            {SizeType, "---"},
            {Standard, "ТР ТС 017/2011 \"О безопасности продукции легкой промышленности\""},
            {Country, "US"},
            {Heading, "6104"},
            {Kind, "Техническая карточка"}};
        for (const auto &[field, value] : expected)
            QCOMPARE(cards.first()[field], value);
    }

    void whatTheCatalogueDoesNotKnowIsNamed()
    {
        // An unknown colour or country is reported but leaves the order ready, while a wrong
        // customs code or quantity stops it. The 2 in "Первая (2)" is the bad row's place among
        // the three orders, counted from one without the titles.
        const struct {
            QStringList row;
            QString message;
            bool isReady;
        } cases[] = {
            {dress("1", "серобуромалиновый"), "Цвета отсутствуют", true},
            {dress("1", "синий", "6104420000", "Шир"), "Не удалось определить страну", true},
            {dress("1", "синий", "61044"), "10 знаков ТН ВЭД. Первая (2)", false},
            {dress("1", "синий", "6104999999"), "допустимый ТН ВЭД. Первая (2)", false},
            {dress("дюжина"), "Не удалось просчитать количество", false},
        };
        for (const auto &item : cases) {
            QVector<CatalogueCard> cards = order({dress("5"), item.row, dress("7")});
            const OrderCheck done = check(cards);
            QVERIFY2(done.findings.first().message.contains(item.message),
                     qPrintable(done.findings.first().message));
            QCOMPARE(done.isReady, item.isReady);
            // Nothing is added up, and so nothing lost, unless every quantity is a number.
            QCOMPARE(cards.size(), item.isReady ? 2 : 3);
        }
    }

    void cardsOfTheCatalogueAreFoundByName()
    {
        QVector<CatalogueCard> cards(3);
        cards[0].set(Name, "Платье");
        cards[1].set(Name, "Шаль \"Зима\"");
        cards[2].set(Name, "Платье");
        ListedCard dressCard;
        dressCard.gtin = "4600000000015";
        dressCard.name = "Платье";
        dressCard.goodId = "7";
        // The coat differs from the dress only by its name, which no card has, so it must not be
        // matched.
        ListedCard coatCard = dressCard;
        coatCard.name = "Плащ";
        // Two cards are called "Платье" but the list has one such entry, which goes to the first
        // of them and leaves the other without a GoodId. The result counts the matches. The
        // 13-digit GTIN gets a leading zero to make 14.
        QCOMPARE(matchWithCatalogue(cards, {dressCard, coatCard}), 1);
        QCOMPARE(cards[0][Gtin], "04600000000015");
        QCOMPARE(cards[0][GoodId], "7");
        QCOMPARE(cards[2][GoodId], "");
    }

    void uploadsHaveTheCataloguesColumns()
    {
        using namespace ClothingFields;
        const QTemporaryDir folder;
        QVector<CatalogueCard> cards(2);
        cards[0].set(Heading, "6302");
        cards[0].set(Name, "Простыня");
        cards[0].set(Textile, "БЯЗЬ");
        cards[1].set(Heading, "6101");
        // Only cards of the asked heading are written, so the 6101 card stays out. Four title rows
        // and one card make the five rows expected below.
        QVERIFY(writeUploadWorkbook(folder.path(), "6302", cards, clothes()));
        const QString file = folder.filePath("IMPORT_TNVED_6302.xlsx");
        const QList<Xlsx::Sheet> sheets = Xlsx::read(file).value_or(QList<Xlsx::Sheet>());
        QCOMPARE(sheets.size(), 2);
        const QList<QStringList> &rows = sheets.first().rows;
        QCOMPARE(rows.size(), 5);
        QCOMPARE(rows.at(0).at(8), "Тип текстиля");
        // Attribute 13914 takes two columns, and the next row marks the first of them as its type.
        // Counting from zero, column 8 is the textile and column 13 the status.
        QCOMPARE(rows.at(1),
                 QStringList({"Tnved", "2478", "2504", "13914", "13914", "12", "36", "557", "13967",
                              "2483", "15435", "13933", "13836", "status", "result"}));
        QCOMPARE(rows.at(2).at(3), "type");
        QCOMPARE(rows.at(4).at(0), "6302");
        QCOMPARE(rows.at(4).at(8), "БЯЗЬ");
        QCOMPARE(rows.at(4).at(13), "На модерации");
        // The second sheet pairs a column's title with a value it accepts.
        QVERIFY(sheets.at(1).rows.contains(QStringList{"Тип текстиля", "БЯЗЬ"}));

        // Reading the file back must recognise the template and skip its title rows, which leaves
        // one card.
        const CardWorkbook read = readCardWorkbook(file, clothes());
        QVERIFY(read.isUploadTemplate);
        QCOMPARE(read.cards.size(), 1);
        QCOMPARE(read.cards.first()[Textile], "БЯЗЬ");
        // A missing folder isn't created, and the failure is returned as false.
        QVERIFY(!writeUploadWorkbook(folder.filePath("none"), "6302", cards, clothes()));
    }
};

REGISTER_TEST(TestOrderCheck)
#include "test_order_check.moc"
