#include "document_tabs.h"
#include "fields.h"
#include "print_tab.h"
#include "string_grid.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QRadioButton>
#include <QTest>

/// A field that nobody owns keeps its value for the next document, or another company's.
class TestFieldOwners : public QObject
{
    Q_OBJECT

    static bool isInput(const QWidget *widget)
    {
        // Parts of Qt's own widgets have names that begin so.
        return !widget->objectName().isEmpty() && !widget->objectName().startsWith("qt_") &&
               (qobject_cast<const QLineEdit *>(widget) ||
                qobject_cast<const QComboBox *>(widget) ||
                qobject_cast<const QCheckBox *>(widget) ||
                qobject_cast<const QRadioButton *>(widget) ||
                qobject_cast<const StringGrid *>(widget));
    }

private slots:
    void eachFieldHasAnOwner()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        const DocumentTabs tabs(parts, [](CodeTable::RowRange) { return true; });
        QStringList missing;
        for (const DocumentTab *tab : tabs.findChildren<DocumentTab *>()) {
            if (qobject_cast<const PrintTab *>(tab))
                continue; // makes no document
            for (const QWidget *widget : tab->findChildren<QWidget *>()) {
                if (isInput(widget) && !tab->hasOwner(widget))
                    missing << tab->objectName() + "." + widget->objectName();
            }
        }
        QCOMPARE(missing, QStringList());
    }

    /// After a restart, when nobody has seen the companies change.
    void onlyTheCompanysOwnBuyerIsProposed()
    {
        const auto proposedTo = [](const QString &company) {
            TestState world;
            const auto state = world.start();
            state->participant.setInn(company);
            state->settings.WriteString("Shipment", "Recipient_INN", "7721546864");
            state->settings.WriteString("Shipment", "Sender_INN", "7707083893");
            TestParts parts(*state);
            const DocumentTabs tabs(parts, [](CodeTable::RowRange) { return true; });
            return tabs.findChild<QLineEdit *>("INN_Resiv")->text();
        };
        QCOMPARE(proposedTo("7707083893"), "7721546864");
        QCOMPARE(proposedTo("7721546864"), "");
    }

    void aCorrectedCustomsCodeIsNotMarked()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        const DocumentTabs tabs(parts, [](CodeTable::RowRange) { return true; });
        for (const QString &name : {u"edTnVED"_qs, u"edTnVedRemark"_qs, u"edTnVedKorr"_qs}) {
            auto *field = tabs.findChild<QLineEdit *>(name);
            QVERIFY2(field, qPrintable(name));
            field->clear();
            const QPalette usual = field->palette();
            showValid(field, false);
            QVERIFY(field->palette() != usual);
            field->setText("4011100009");
            QVERIFY2(field->palette() == usual, qPrintable(name));
        }
    }
};

REGISTER_TEST(TestFieldOwners)
#include "test_field_owners.moc"
