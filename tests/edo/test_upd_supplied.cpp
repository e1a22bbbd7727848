#include "upd_supplied.h"

#include "test_registry.h"
#include "text.h"
#include "upd_reader.h"

#include <QTest>

/// Invoices of marketplaces go out as they came, but for the file's name and the signer.
class TestUpdSupplied : public QObject
{
    Q_OBJECT

    static inline const QString declaration = "<?xml version=\"1.0\" encoding=\"windows-1251\"?>";
    // Blanks and quotes that no writer of ours would make.
    static inline const QString head = "<Файл  ВерсФорм = '5.03' ИдФайл=''>\r\n";
    static inline const QString oldHead = "<Файл ВерсФорм=\"5.01\" ИдФайл=\"x\">";
    static inline const QString goods =
        "<Документ КНД='1115131'  Функция='ДОП'><СвСчФакт НомерДок='1'/> <!-- © -->\n"
        "<ТаблСчФакт><СведТов  НомСтр='1' ><ДопСведТов><НомСредИдентТов>\n"
        "<КИЗ>0104601234567893215a&amp;b&lt;c4567890</КИЗ>\n</НомСредИдентТов>"
        "</ДопСведТов></СведТов></ТаблСчФакт>\n";
    static inline const QString transfer = "<СвПродПер><СвПер/></СвПродПер >";
    static inline const QString foreignSigner =
        "<Подписант ОблПолн='1'><ФИО Фамилия='Иванов ' Имя='ИВАН'/></Подписант></Документ></Файл>";
    static inline const QString signer = "\n<Подписант Должн=\"Кассир\" ТипПодпис=\"1\" "
                                         "СпосПодтПолном=\"6\">\n"
                                         " <ФИО Фамилия=\"Нил\" Имя=\"Анна\"/>\n</Подписант>";
    static inline const QString endTags = "\n</Документ>\n</Файл>";

    static UpdDocument own(const QString &file, const QString &surname = "Нил",
                           const QString &name = "Анна")
    {
        UpdDocument document = *readUpd(file.toUtf8());
        document.date = {2026, 3, 5};
        document.seller.edoId = "2LT-1";
        document.seller.inn = "7700000016";
        document.seller.name = "ООО \"Юг\"";
        document.buyer.edoId = "2BE-2";
        document.signer = {"Кассир", {surname, name, {}}};
        return document;
    }

    static QString with(QString text, const QString &before, const QString &after)
    {
        return text.replace(before, after);
    }

private slots:
    void wildberries()
    {
        const QString file = head + goods + transfer + foreignSigner;
        const QString id = "ON_NSCHFDOPPR_2BE-2_2LT-1_20260305_guid_0_1_0_0_0_00";
        const QString expected =
            with(head, "ИдФайл=''", "ИдФайл='" + id + "'") + goods + transfer + signer + endTags;
        const QString declared = declaration + "\r\n";
        const QByteArray files[] = {file.toUtf8(), toWindows1251(declared + file),
                                    "\xEF\xBB\xBF<?xml version='1.0'?>\r\n" + file.toUtf8()};
        for (const QByteArray &supplied : files) {
            const SuppliedUpd upd = wildberriesUpd(supplied, own(file), "guid");
            QCOMPARE(upd.fault, "");
            QCOMPARE(upd.file.name, id + ".xml");
            QCOMPARE(fromWindows1251(upd.file.xml).remove('\r'),
                     QString(declaration + '\n' + expected).remove('\r'));
        }

        const SuppliedUpd unsigned_ =
            wildberriesUpd((head + goods + foreignSigner).toUtf8(), own(file), "guid");
        QVERIFY(fromWindows1251(unsigned_.file.xml).endsWith(goods + foreignSigner));
    }

    void ozonKeepsItsNameAndTheSameSigner()
    {
        const QString file =
            with(head, "ИдФайл=''", "ИдФайл='ON_X_a_b_20250101_own_0_0_0_0_0_00'") + goods +
            transfer + foreignSigner;
        const QString id = "ON_X_2BE-2_2LT-1_20250101_own_0_1_0_0_0_00";
        const SuppliedUpd same = ozonUpd(file.toUtf8(), own(file, "иванов", "Иван "), "guid");
        QCOMPARE(same.file.name, id + ".xml");
        QCOMPARE(fromWindows1251(same.file.xml),
                 declaration + '\n' + with(file, "ON_X_a_b_20250101_own_0_0_0_0_0_00", id));

        const SuppliedUpd other = ozonUpd(file.toUtf8(), own(file), "guid");
        QVERIFY(fromWindows1251(other.file.xml).endsWith(goods + transfer + signer + endTags));

        const QString code = "0104601234567893215a&b<c4567890";
        const QByteArray emptied = withoutCodes(file.toUtf8(), {code});
        QVERIFY(ozonUpd(emptied, own(file), "guid").file.name.endsWith("_own_0_0_0_0_0_00.xml"));
    }

    void oldFormats()
    {
        const QString file = oldHead + goods + transfer + foreignSigner;
        const QString id = "ON_NSCHFDOPPRMARK_2BE-2_2LT-1_20260305_guid";
        const SuppliedUpd ozon = ozonUpd(file.toUtf8(), own(file), "guid");
        QCOMPARE(ozon.file.name, id + ".xml");
        const QString text = fromWindows1251(ozon.file.xml);
        QVERIFY(text.contains("ИдОтпр=\"2LT-1\" ИдПол=\"2BE-2\""));
        QVERIFY(text.contains(goods + transfer + "<Подписант ОблПолн=\"3\" Статус=\"1\""));
        QVERIFY(!text.contains("Иванов"));

        const SuppliedUpd wildberries = wildberriesUpd(file.toUtf8(), own(file), "guid");
        for (const UpdFile &upd : {ozon.file, wildberries.file}) {
            const std::optional<UpdDocument> read = readUpd(upd.xml);
            QVERIFY(read);
            QVERIFY(!read->isOwn);
            QCOMPARE(read->fileId, id);
            QCOMPARE(read->seller.edoId, "2LT-1");
            QCOMPARE(read->lines.size(), 1);
        }
    }

    void filesThatCannotBeSent()
    {
        const QString file = head + goods + transfer + foreignSigner;
        const SuppliedUpd nameless =
            ozonUpd(with(file, " ИдФайл=''", "").toUtf8(), own(file), "guid");
        QCOMPARE(nameless.fault, "В загруженном файле отсутствует обязательный реквизит "
                                 "\"ИдФайл\"\r\nПодписать его не возможно");
        QVERIFY(nameless.file.xml.isEmpty());
        for (const QByteArray &other : {QByteArray("<a/>"), file.chopped(3).toUtf8()}) {
            QVERIFY(!ozonUpd(other, own(file), "guid").fault.isEmpty());
            QVERIFY(!wildberriesUpd(other, own(file), "guid").fault.isEmpty());
        }
    }

    /// Documents may list codes with their check part, the table has them without.
    void codesAreTakenOut()
    {
        const QString first = "<К><НомСредИдентТов><КИЗ>0104601234567893215aBcDeF8901xy91EE06</КИЗ>"
                              "<НомУпак>0104601234567893217654321</НомУпак></НомСредИдентТов></К>";
        const QString text = "<a>" + first +
                             "<К><НомСредИдентТов ИдентТрансУпак='146012345678900007'/></К>"
                             "<К><НомСредИдентТов><КИЗ>1</КИЗ> </НомСредИдентТов></К></a>";
        const auto cleaned = [&](const QSet<QString> &codes) {
            return fromWindows1251(withoutCodes(text.toUtf8(), codes)).section('\n', 1);
        };
        QCOMPARE(cleaned({"нет"}), text);
        QCOMPARE(cleaned({"0104601234567893215aBcDeF8901xy", "146012345678900007", "1"}),
                 "<a><К><НомСредИдентТов><НомУпак>0104601234567893217654321</НомУпак>"
                 "</НомСредИдентТов></К><К></К><К></К></a>");
    }
};

REGISTER_TEST(TestUpdSupplied)
#include "test_upd_supplied.moc"
