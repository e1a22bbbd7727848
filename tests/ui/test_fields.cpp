#include "fields.h"

#include "test_registry.h"

#include <QLineEdit>

class TestFields : public QObject
{
    Q_OBJECT

private slots:
    void typedNameOutlivesAFailedLookUp()
    {
        QLineEdit field;
        showFound(&field, "ООО Шина");
        showFound(&field, {}); // of the next company nothing is known
        QCOMPARE(field.text(), "");
        QTest::keyClicks(&field, "IP Ivanov");
        showFound(&field, {});
        QCOMPARE(field.text(), "IP Ivanov");
        showFound(&field, "ИП Иванов");
        QCOMPARE(field.text(), "ИП Иванов");
    }
};

REGISTER_TEST(TestFields)
#include "test_fields.moc"
