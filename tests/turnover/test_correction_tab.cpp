#include "correction_tab.h"

#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QComboBox>
#include <QDateEdit>
#include <QLineEdit>
#include <QToolButton>

class TestCorrectionTab : public QObject
{
    Q_OBJECT

private slots:
    void permitDocuments()
    {
        TestState world;
        auto state = world.start();
        state->participant.setInn("7700000016");
        {
            TestParts parts(*state);
            CorrectionTab tab(parts);
            auto *number = tab.findChild<QLineEdit *>("edNameDokKorr");
            auto *add = tab.findChild<QToolButton *>("sbAddSert");
            auto *remove = tab.findChild<QToolButton *>("sbDelSgr");
            auto *table = tab.findChild<QWidget *>("pTabSert");
            const GridModel &permits = tab.findChild<StringGrid *>("sgSert")->grid();
            QVERIFY(!table->isVisibleTo(&tab));

            ScriptedDialogs dialogs(
                {{"Вы не указали номер", QMessageBox::Ok}, {"уже присутствует", QMessageBox::Ok}});
            number->setText("  ");
            add->click();
            tab.findChild<QDateEdit *>("dtpDateSertKorr")->setDate({2025, 3, 4});
            number->setText("A1");
            add->click();
            QCOMPARE(number->text(), "");
            number->setText(" A1 ");
            add->click();
            tab.findChild<QComboBox *>("cbVidDocKorr")->setCurrentIndex(0);
            number->setText("B2");
            add->click();
            QCOMPARE(permits.rows(), 2);
            QCOMPARE(permits.row(0),
                     QStringList({"1", "Декларация о соответствии", "A1", "04.03.2025"}));
            QVERIFY(table->isVisibleTo(&tab));

            remove->click();
            QCOMPARE(permits.rows(), 1);
            QCOMPARE(permits.cell(0, 0), "1");
            remove->click();
            QVERIFY(!table->isVisibleTo(&tab));
        }

        // After a restart the last document stands in the fields again.
        state->settings.WriteString("Ovner", "INN", "7700000016");
        state = world.start();
        TestParts parts(*state);
        CorrectionTab tab(parts);
        tab.showGroup(state->group.group());
        QCOMPARE(tab.findChild<QLineEdit *>("edNameDokKorr")->text(), "B2");
        QCOMPARE(tab.findChild<QComboBox *>("cbVidDocKorr")->currentIndex(), 0);
        QCOMPARE(tab.findChild<QDateEdit *>("dtpDateSertKorr")->date(), QDate(2025, 3, 4));
        QCOMPARE(state->settings.ReadString("7700000016", "SertK_D"), "04.03.2025");
    }
};

REGISTER_TEST(TestCorrectionTab)
#include "test_correction_tab.moc"
