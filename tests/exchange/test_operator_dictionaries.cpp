#include "test_registry.h"

#include "operator_dictionaries.h"

class TestOperatorDictionaries : public QObject
{
    Q_OBJECT

private slots:
    void codesHaveTheirTexts_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("expected");
        const auto row = [](const char *name, const QString &text, const QString &expected) {
            QTest::newRow(name) << text << expected;
        };
        row("retired", StatusKM("RETIRED"), "ВЫБЫЛ");
        row("last status", StatusKM("FTS_CONTROL"), "НА КОНТРОЛЕ ФТС");
        row("case counts", StatusKM("introduced"), "introduced");
        row("extended, none", StatusExKM("EMPTY"), "");
        row("extended, unknown", StatusExKM("NEW"), "");
        row("emission", EmissionType("FOREIGN"), "Ввезен в РФ (FOREIGN)");
        row("emission, unknown", EmissionType("NEW"), "NEW");
        row("package", PackageTypeKM("LEVEL2"), "Упаковка 2-го уровня(Коробка) (LEVEL2)");
        row("package, unknown", PackageTypeKM(""), "Не определен ()");
        row("group", TovarGruppa("clothes"), "Одежда, белье");
        row("group, unknown", TovarGruppa("tyres"), "Не определена");
        row("one L", LK_Prichina("KM_CANCELATION"), "Списание при трансформации");
        row("two L", LK_Prichina("KM_CANCELLATION"),
            "Аннулирование неиспользованных КМ по инициативе УОТ");
        row("permit", CertDocType("CONFORMITY_DECLARATION"), "Декларация о соответствии");
        row("document status", StatusDocument("FAILED"), "Обработан с ошибками");
        row("document", TypeDocument("EAS_CROSSBORDER_EXPORT_CSV"),
            "Отгрузка в ЕАЭС с признанием КИ (экспорт) (csv)");
        row("without a blank", TypeDocument("LP_INTRODUCE_GOODS_CROSSBORDER_CSD_XML"),
            "Ввод в оборот. Трансграничная торговля (контракт)(xml)");
        row("no such document", TypeDocument("LP_SHIP_GOODS_CROSSBORDER_CSV"),
            "LP_SHIP_GOODS_CROSSBORDER_CSV");
        row("balance of tyres", ProductGroupIdQuery("tires"), "?productGroupId=5");
        row("balance of all", ProductGroupIdQuery("lp3v"), "/all");
    }

    void codesHaveTheirTexts()
    {
        QFETCH(QString, text);
        QFETCH(QString, expected);
        QCOMPARE(text, expected);
    }
};

REGISTER_TEST(TestOperatorDictionaries)
#include "test_operator_dictionaries.moc"
