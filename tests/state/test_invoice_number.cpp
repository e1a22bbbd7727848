#include "test_registry.h"

#include "invoice_number.h"

class TestInvoiceNumber : public QObject
{
    Q_OBJECT

private slots:
    void nextInvoiceNumber_data()
    {
        QTest::addColumn<QString>("number");
        QTest::addColumn<QString>("next");
        const QList<std::pair<QString, QString>> cases = {
            {"12", "13"},
            {"9", "10"},
            {"СФ-0009", "СФ-0010"},
            {"A99", "A100"},
            {"СФ", "СФ1"},
            {"", "1"},
            {"99999999999999999999", "100000000000000000000"},
            {"1/25-А", "1/25-А1"}};
        for (const auto &[number, next] : cases)
            QTest::newRow(qPrintable(number)) << number << next;
    }
    void nextInvoiceNumber()
    {
        QFETCH(QString, number);
        QTEST(::nextInvoiceNumber(number), "next");
    }
};

REGISTER_TEST(TestInvoiceNumber)
#include "test_invoice_number.moc"
