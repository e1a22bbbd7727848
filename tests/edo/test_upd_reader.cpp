#include "upd_reader.h"

#include "regions.h"
#include "test_registry.h"
#include "text.h"
#include "upd_samples.h"

#include <QTest>

/// Invoices that other programs have made.
class TestUpdReader : public QObject
{
    Q_OBJECT

    static QString invoiceWith(const QString &seller, const QString &line)
    {
        QString text = "<?xml version='1.0' encoding='utf-8'?><Файл ВерсФорм='5.02' "
                       "ИдФайл='ON_NSCHFDOPPR_2BE-1_2AE-2_20260305_guid_0_1_0_0_0_00'>"
                       "<Документ Функция='СЧФ'><СвСчФакт НомерДок='7' ДатаДок='05.03.2026'>"
                       "<СвПрод>%1</СвПрод></СвСчФакт><ТаблСчФакт>%2</ТаблСчФакт>"
                       "</Документ></Файл>";
        return text.replace("%1", seller).replace("%2", line);
    }

private slots:
    void oldFormat()
    {
        QString text = QString::fromUtf8(sample501).remove("@goods");
        const std::optional<UpdDocument> document = readUpd(toWindows1251(text));
        QVERIFY(document);
        QCOMPARE(document->format, UpdFormat::V501);
        QCOMPARE(document->function, UpdFunction::Invoice);
        QCOMPARE(document->number, "13");
        QCOMPARE(document->date, QDate(2026, 3, 5));
        QCOMPARE(document->seller.edoId, "2LT-12");
        QCOMPARE(document->buyer.edoId, "2BM-77");
        QCOMPARE(document->seller.name, "Нил Анна Павловна");
        QCOMPARE(document->buyer.inn, "7707083893");
        QCOMPARE(document->basis.number, "");
        QCOMPARE(document->basis.name, "Без документа-основания");
    }

    void foreignDocument()
    {
        const QString seller = "<СвИП ИННФЛ='500100732259'><ФИО Фамилия='Нил' Имя='Анна'/></СвИП>"
                               "<АдрРФ КодРегион='77' Индекс='101000' Улица='Ель' Дом='1' "
                               "Кварт='2'/>";
        const QString line = "<СведТов НомСтр='1' НаимТов='А &amp; &quot;Б&quot;' КолТов='3' "
                             "ЦенаТов='15.5' СтТовУчНал='x' НалСт='22%'>"
                             "<СумНал><СумНал>8.39</СумНал></СумНал>"
                             "<ИнфПолФХЖ2 Идентиф='Цвет' Значен='1'/>"
                             "<ИнфПолФХЖ2 Идентиф='ID товара' Значен='99'/>"
                             "<НомСредИдентТов ИдентТрансУпак='П'><НомУпак>У</НомУпак>"
                             "<КИЗ>1</КИЗ><КИЗ><![CDATA[2<]]></КИЗ></НомСредИдентТов></СведТов>"
                             "<ВсегоОпл СтТовУчНалВсего='999999.00'/>";
        const std::optional<UpdDocument> document = readUpd(invoiceWith(seller, line).toUtf8());
        QVERIFY(document);
        QCOMPARE(document->version, "5.02");
        QCOMPARE(document->format, UpdFormat::V503);
        QCOMPARE(document->kind, "СЧФ");
        QCOMPARE(document->number, "7");
        QCOMPARE(document->buyer.edoId, "2BE-1");
        QCOMPARE(document->seller.edoId, "2AE-2");
        QCOMPARE(document->seller.name, "Нил Анна");
        QCOMPARE(document->seller.address.text, "Москва город, 101000, ул. Ель, д.1, к.2");

        QCOMPARE(document->totals.sum, 99999900); // whatever the lines have
        QCOMPARE(document->totals.vat, 839);

        const UpdLine read = document->lines.value(0);
        QCOMPARE(read.name, "А & \"Б\"");
        QCOMPARE(read.quantity.value(), 3000);
        QCOMPARE(read.price.value(), 1550);
        QVERIFY(!read.cost);
        QCOMPARE(read.sum.value(), 0);
        QCOMPARE(read.vat.value(), 839);
        QCOMPARE(read.ozonId, "99");
        QStringList codes;
        for (const UpdCode &code : read.codes)
            codes << code.text;
        QCOMPARE(codes.join(' '), "1 2< У П");
    }

    void addressesWithoutKnownRegion()
    {
        for (const QString &code : QStringList{"80", "М"}) {
            const QString seller = "<АдрРФ КодРегион='" + code + "' Город='Ель'/>";
            QCOMPARE(readUpd(invoiceWith(seller, {}).toUtf8())->seller.address.text,
                     "Не известный регион, Ель");
        }
        QCOMPARE(NameRegion(91), "");
        QCOMPARE(KodRegion(91), "Крым республика");
    }

    void otherFiles()
    {
        for (const char *file : {"", "<a/>", "<Файл ВерсФорм='5.03'>", "текст"})
            QVERIFY(!readUpd(file));
    }
};

REGISTER_TEST(TestUpdReader)
#include "test_upd_reader.moc"
