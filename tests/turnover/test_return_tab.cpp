/*
 * Checks which fields of the return tab are on view as the type of return, the kind of document
 * and the paid box change. The steps build on each other, so each comparison also depends on the
 * choices left by earlier ones.
 */
#include "return_tab.h"

#include "program_state.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>

class TestReturnTab : public QObject
{
    Q_OBJECT

private slots:
    void unpaidGoodsHaveNoDocument()
    {
        TestState folder;
        const auto state = folder.start();
        TestParts parts(*state);
        ReturnTab tab(parts);
        auto *type = tab.findChild<QComboBox *>("cbTipDokReturn");
        auto *kind = tab.findChild<QComboBox *>("cbVidDokReturn");
        auto *paid = tab.findChild<QCheckBox *>("cbCostRet");
        // The tab is never shown, so isVisible() would be false throughout; isVisibleTo() tells
        // what showing it would reveal. Names come in the order of this list, which the expected
        // lists have to follow.
        const auto shown = [&tab] {
            QStringList names;
            for (const QString &name :
                 QStringList{"cbCostRet", "cbVidDokReturn", "edDokNumberReturn", "edNameDokRet"}) {
                if (tab.findChild<QWidget *>(name)->isVisibleTo(&tab))
                    names << name;
            }
            return names;
        };
        const QStringList document = {"cbVidDokReturn", "edDokNumberReturn"};
        QCOMPARE(shown(), document);
        kind->setCurrentText("Прочее");
        QCOMPARE(shown(), document + QStringList{"edNameDokRet"});

        type->setCurrentText("Возврат при дистанционной продаже");
        QCOMPARE(shown(), QStringList{"cbCostRet"} + document + QStringList{"edNameDokRet"});
        paid->setChecked(false);
        QCOMPARE(shown(), QStringList{"cbCostRet"});
        // The box is still unticked, but it has no say in a retail return, so the document fields
        // are back, with the name that "Прочее" needs.
        type->setCurrentText("Возврат при розничной реализации");
        QCOMPARE(shown(), document + QStringList{"edNameDokRet"});
    }
};

REGISTER_TEST(TestReturnTab)
#include "test_return_tab.moc"
