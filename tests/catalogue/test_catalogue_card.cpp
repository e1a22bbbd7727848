/*
 * Checks that each card kind survives the way to text and back, that reading forgives blanks,
 * small letters and an abbreviation, and that unknown or empty text gives no kind.
 */
#include "catalogue_card.h"
#include "test_registry.h"

#include <QTest>

class TestCatalogueCard : public QObject
{
    Q_OBJECT

private slots:
    void kindsAreReadAsPeopleAndOldFilesWriteThem()
    {
        for (const CardKind kind :
             {CardKind::Unit, CardKind::Kit, CardKind::Set, CardKind::Technical})
            QVERIFY(cardKind(cardKindText(kind)) == kind);
        QVERIFY(cardKind(" техническая карточка ") == CardKind::Technical);
        QVERIFY(cardKind("Тех. карточка") == CardKind::Technical);
        QVERIFY(!cardKind("Наборы"));
        QVERIFY(!cardKind(""));
    }
};

REGISTER_TEST(TestCatalogueCard)
#include "test_catalogue_card.moc"
