#include "test_registry.h"

#include "goods_list.h"
#include "group_description.h"
#include "operator_dictionaries.h"
#include "product_group.h"

#include <QSet>

/// Tables that hold something of every product group know it by one key.
class TestGroups : public QObject
{
    Q_OBJECT

private slots:
    void everyGroupHasItsRows()
    {
        QSet<QString> described;
        for (const GroupDescription &group : groupDescriptions()) {
            QVERIFY2(!described.contains(group.key), qUtf8Printable(group.key));
            described << group.key;
        }
        QSet<QString> keys;
        for (const ProductGroup &group : productGroups()) {
            QVERIFY2(!keys.contains(group.key), qUtf8Printable(group.key));
            keys << group.key;
            QVERIFY2(described.contains(group.key), qUtf8Printable(group.key));
            QVERIFY2(ProductGroupIdQuery(group.code) != "/all", qUtf8Printable(group.code));
            if (!group.isInSelector)
                continue;
            const GroupDescription &description = descriptionOf(group);
            QVERIFY2(!description.orders.templateId.isEmpty(), qUtf8Printable(group.key));
            // The same for all, also where cards are printed and shown.
            QCOMPARE(description.cards.columnOf(CardRole::Name), 2);
            QCOMPARE(description.cards.columnOf(CardRole::Brand), 3);
            for (const OrderDetail &detail : description.orders.details)
                QVERIFY2(description.cards.columnOf(detail.role) > 3, qUtf8Printable(detail.title));
        }
    }
};

REGISTER_TEST(TestGroups)
#include "test_groups.moc"
