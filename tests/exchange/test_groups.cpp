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

    /// Nobody orders or changes cards of another group's goods.
    void headingsAreShared()
    {
        const std::pair<QString, QString> owners[] = {{"4203210000", "lp3v"},
                                                      {"4203100009", "lp"},
                                                      {"4203", "lp lp3v"},
                                                      {"3304990000", "antiseptic"},
                                                      {"3304100000", "chemistry"},
                                                      {"3304", "antiseptic chemistry"},
                                                      {"4011100003", "tires"},
                                                      {"9999", ""},
                                                      {"", ""}};
        for (const auto &[code, keys] : owners) {
            QStringList found;
            for (const GroupDescription &group : groupDescriptions()) {
                if (belongsTo(group, code))
                    found << group.key;
            }
            QCOMPARE(code + ' ' + found.join(' '), code + ' ' + keys);
        }
    }
};

REGISTER_TEST(TestGroups)
#include "test_groups.moc"
