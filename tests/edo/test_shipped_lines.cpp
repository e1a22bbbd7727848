#include "shipped_lines.h"

#include "code_table.h"
#include "invoice_shipment.h"
#include "test_registry.h"

#include <QTest>

namespace
{
const QString summer = "0104600000000011";
const QString winter = "0104600000000028";
const QString box = "046000000000000017";
const QString pallet = "146012345678900000";

/// A line as "gtin name quantity kinds-of-codes".
QStringList told(const QVector<UpdLine> &lines)
{
    QStringList texts;
    for (const UpdLine &line : lines) {
        QString kinds;
        for (const UpdCode &code : line.codes)
            kinds += QString::number(code.kind);
        texts << QStringList{line.gtin, line.name, QString::number(*line.quantity / 1000), kinds}
                     .join(' ');
    }
    return texts;
}
} // namespace

class TestShippedLines : public QObject
{
    Q_OBJECT

private slots:
    void oneLineForEachGoods()
    {
        CodeTable table;
        table.load({{"", winter + "21AAAAAAAAAAAAA"},
                    {"", summer + "21AAAAAAAAAAAAA"},
                    {"", winter + "21BBBBBBBBBBBBB"},
                    {"", winter + "21AAAAAAAAAAAAA"}, // twice in the table, once in the invoice
                    {"", winter + "21xxxxxxxxxxxxx"},
                    {"", summer + "21CCCCCCC"},
                    {"", box},
                    {"", "00" + pallet}, // as a data terminal lists it
                    {"", pallet}},
                   codeLayout(TableContent::Codes), TableSource::CZ);
        const QVector<UpdLine> lines = linesOf(table, {.buyerInn = "7707083893"});
        QCOMPARE(told(lines), QStringList({"046000000000000017  1 1", "04600000000011  2 01",
                                           "04600000000028  2 00", "146012345678900000  1 1"}));
        QCOMPARE(lines.last().number, "4");
    }

    void linesOfAnAct()
    {
        const auto row = [](const QString &code, const QString &size,
                            const QString &quantity = {}) {
            return GridModel::Row{"", code, "", "", "", "Шина", "R16", size, quantity, "", "200"};
        };
        const InvoiceShipment shipment{
            .buyerInn = "9714053621", .act = AcceptanceAct{}, .namesFromAct = true};
        CodeTable table;
        table.load({row(winter + "21AAAAAAAAAAAAA", "0"), row(winter + "21BBBBBBBBBBBBB", " 55 "),
                    row(winter + "21CCCCCCCCCCCCC", "")},
                   codeLayout(TableContent::Act), TableSource::CZ);
        QCOMPARE(told(linesOf(table, shipment)),
                 QStringList({"04600000000028 Шина R16 2 00", "04600000000028 Шина R16 55 1 0"}));

        // Boxes of the same goods are lines of their own, each with its contents.
        table.load({row(box, "", "12"), row("046000000000000024", "", "много")},
                   codeLayout(TableContent::Act), TableSource::CZ);
        QCOMPARE(told(linesOf(table, shipment)),
                 QStringList({"200 Шина R16 12 2", "200 Шина R16 1 2"}));

        // Another buyer doesn't know the marketplace's names.
        QCOMPARE(linesOf(table, {.buyerInn = "7707083893", .namesFromAct = true}).size(), 2);
    }
};

REGISTER_TEST(TestShippedLines)
#include "test_shipped_lines.moc"
