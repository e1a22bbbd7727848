/*
 * Puts each heading of each workbench group through the tables that must know the group, and names
 * the first gap found. everyGroupStandsInAllTables hands faultOf the first four characters of a
 * heading; faultOf makes a minimal card from them and uses it to ask the group for its columns,
 * attributes, fields and goods line. The checks stop at the first fault, whose text becomes the
 * test's message, and an empty string means that none was found.
 */
#include "card_rows.h"
#include "customs_codes.h"
#include "goods_line.h"
#include "goods_list.h"
#include "group_description.h"
#include "product_group.h"
#include "test_registry.h"

#include <QTest>

#include <algorithm>

using namespace CardFields;

/// Whoever adds a group learns here what he forgot.
class TestWorkbenchGroups : public QObject
{
    Q_OBJECT

    /// Their ids aren't known: cards go without.
    const static inline QStringList WithoutId{
        "Лосьоны для волос",
        "Санитарно-гигиенические и косметические изделия медицинского назначения"};

    /// Tells what is wrong with the tables for cards of the heading.
    static QString faultOf(const WorkbenchGroup &group, const QString &heading)
    {
        // The catalogue's JSON has members of their own for these.
        static const QList<CardField> heads{Heading, Name,     Brand,  Gtin,
                                            Kind,    Category, GoodId, Status};
        CatalogueCard card;
        card.set(Heading, heading);
        // The card gets the first entry of the field's list that contains the heading, cut to the
        // length of a code. It stays without one when no entry matches, as value(0) then gives an
        // empty string. This comes before the columns and conditions are asked for, since they
        // take the card.
        for (const EditorField &field : group.fields) {
            if (field.field == TariffCode)
                card.set(TariffCode,
                         field.list(card).filter(heading).value(0).left(CustomsCodeLength));
        }
        const QVector<TableColumn> columns = group.columns(card);
        QVector<CardAttribute> attributes = group.attributes;
        // An attribute whose condition this card fails needs no column here, so it leaves the
        // copy; group.attributes stays whole for the check of what is sent.
        attributes.removeIf([&](const CardAttribute &attribute) {
            return attribute.when && !attribute.when(card);
        });
        for (const CardAttribute &attribute : attributes) {
            for (const CardField field : {attribute.field, attribute.type}) {
                if (!field.isEmpty() && columnOf(field, columns) < 0)
                    return QString("no column for ") + field;
            }
        }
        for (const TableColumn &column : columns) {
            // Looks through the group's whole list, so an attribute that this card does without
            // still counts as sent.
            const bool isSent = std::any_of(group.attributes.begin(), group.attributes.end(),
                                            [&](const CardAttribute &attribute) {
                                                return attribute.field == column.field ||
                                                       attribute.type == column.field;
                                            });
            const bool isOffered = std::any_of(
                group.fields.begin(), group.fields.end(), [&](const EditorField &field) {
                    return field.field == column.field && !field.onlyInTable;
                });
            if (isOffered && !heads.contains(column.field) && !isSent)
                return "never sent: " + column.title;
        }
        for (const EditorField &field : group.fields) {
            if (field.when && !field.when(card))
                continue;
            if (!field.isAid && columnOf(field.field, columns) < 0)
                return "the table forgets " + field.objectName;
            // An empty entry, or one named in WithoutId, may go without an id.
            if (field.field == Category && group.sendsCategories) {
                for (const QString &category : field.list(card)) {
                    if (!category.isEmpty() && !WithoutId.contains(category) &&
                        group.categoryId(category).isEmpty())
                        return "the catalogue has no category " + category;
                }
            }
            if (field.control == FieldControl::Choice && !field.list)
                return "nothing to choose in " + field.objectName;
        }
        const ProductGroup &productGroup = productGroupOf(group);
        // goodsLine must give one cell fewer than there are titles: six titles need a line of five
        // cells.
        if (goodsLine(group, card, "").size() + 1 != goodsTitles(productGroup).size())
            return "the list of goods has other columns";
        return isMarkedCustomsCode(productGroup, heading) ? QString()
                                                          : "no customs codes in the tree";
    }

private slots:
    void everyGroupStandsInAllTables()
    {
        for (const WorkbenchGroup &group : workbenchGroups()) {
            QVERIFY(!group.headings.isEmpty() && !group.kinds.isEmpty());
            for (const QString &heading : group.headings) {
                const QString code = heading.left(4);
                QVERIFY(belongsTo(descriptionOf(group.key), code));
                QVERIFY2(faultOf(group, code).isEmpty(),
                         qPrintable(group.key + ' ' + code + ": " + faultOf(group, code)));
            }
        }
    }
};

REGISTER_TEST(TestWorkbenchGroups)
#include "test_workbench_groups.moc"
