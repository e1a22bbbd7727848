#include "introduction_tab.h"

#include "customs_declaration.h"
#include "dates.h"
#include "introduction_kind.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QLineEdit>

class TestIntroductionTab : public QObject
{
    Q_OBJECT

    static QStringList shownFields(const IntroductionTab &tab)
    {
        QStringList names;
        for (const QString &name :
             QStringList{"DateVvod", "edTnVED", "edHu", "edFTS", "edKodTo", "cbTrans", "eExportInn",
                         "edPDNamber", "edNameTovar", "edSplitFile", "ACcbCountry", "edCustom",
                         "edSertSootv"}) {
            if (tab.findChild<QWidget *>(name)->isVisibleTo(&tab))
                names << name;
        }
        return names;
    }

private slots:
    void everyGroupsKindsAreKnown()
    {
        for (const ProductGroup &group : productGroups()) {
            for (const QString &kind : group.introductionKinds)
                QCOMPARE(introductionKind(kind).name, kind);
        }
    }

    void eachKindHasItsFields_data()
    {
        QTest::addColumn<QStringList>("fields");
        QTest::newRow("Производство РФ") << QStringList{"DateVvod", "edTnVED", "edSertSootv"};
        QTest::newRow("Контрактное производство РФ")
            << QStringList{"DateVvod", "edTnVED", "edHu", "edSertSootv"};
        QTest::newRow("Получение от физических лиц")
            << QStringList{"DateVvod", "edNameTovar", "edSertSootv"};
        QTest::newRow("Трансграничная торговля") << QStringList{
            "DateVvod", "edTnVED", "cbTrans", "eExportInn", "edPDNamber", "edSertSootv"};
        QTest::newRow("Импорт с ФТС") << QStringList{"edFTS"};
        QTest::newRow("Маркировка остатков") << QStringList{"edSplitFile"};
        QTest::newRow("Производство вне ЕАЭС")
            << QStringList{"edTnVED", "edFTS", "edKodTo", "edSertSootv"};
    }
    void eachKindHasItsFields()
    {
        QFETCH(QStringList, fields);
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        IntroductionTab tab(parts);
        state->group.select("ВЕЛОСИПЕДЫ И РАМЫ"); // has all kinds
        tab.showGroup(state->group.group());
        auto *kinds = tab.findChild<QComboBox *>("cbVvodVid");
        const QString kind = QString::fromUtf8(QTest::currentDataTag());
        kinds->setCurrentText(kind);
        QCOMPARE(kinds->currentText(), kind);
        QCOMPARE(shownFields(tab), fields);

        auto *papers = tab.findChild<QCheckBox *>("cbAddRD");
        if (papers->isVisibleTo(&tab)) {
            papers->setChecked(true);
            QCOMPARE(shownFields(tab),
                     fields + QStringList({"ACcbCountry", "edCustom", "edSertSootv"}));
        }
        tab.findChild<QCheckBox *>("sbSertGS")->setChecked(true);
        QVERIFY(!shownFields(tab).contains("edSertSootv"));
    }

    void noPermitWhereTheGroupHasNone()
    {
        TestState world;
        const auto state = world.start();
        TestParts parts(*state);
        IntroductionTab tab(parts);
        tab.findChild<QLineEdit *>("edSertSootv")->setText("RU D-1");
        state->group.select("БИОЛОГИЧЕСКИ АКТИВНЫЕ ДОБАВКИ");
        tab.showGroup(state->group.group());
        QCOMPARE(shownFields(tab), QStringList({"DateVvod", "edTnVED"}));
        QCOMPARE(tab.findChild<QLineEdit *>("edSertSootv")->text(), "");
    }

    void settingsComeBack()
    {
        TestState world;
        const auto state = world.start();
        const auto fill = [](IntroductionTab &tab, const QString &kind, const QString &code) {
            tab.findChild<QComboBox *>("cbVvodVid")->setCurrentText(kind);
            tab.findChild<QLineEdit *>("edTnVED")->setText(code);
            tab.findChild<QLineEdit *>("edSertSootv")->setText("RU " + code);
            tab.findChild<QDateEdit *>("DateSertSootv")->setDate(QDate(2025, 3, 12));
            tab.findChild<QComboBox *>("cbSertSootv")->setCurrentIndex(0);
            tab.SaveVvodSettings();
        };
        {
            TestParts parts(*state);
            IntroductionTab tab(parts);
            tab.findChild<QLineEdit *>("eNameInn")->setText("Белшина");
            tab.findChild<QComboBox *>("cbTrans")->setCurrentIndex(2);
            fill(tab, "Трансграничная торговля", "4011100003");
        }
        QCOMPARE(state->settings.ReadString("Entering", "Sert_D"), "12.03.2025");

        TestParts parts(*state);
        IntroductionTab tab(parts);
        tab.showGroup(state->group.group());
        QCOMPARE(tab.findChild<QComboBox *>("cbVvodVid")->currentText(), "Трансграничная торговля");
        QCOMPARE(tab.findChild<QLineEdit *>("eNameInn")->text(), "Белшина");
        QCOMPARE(tab.findChild<QComboBox *>("cbTrans")->currentText(), "Казахстан");
        QCOMPARE(tab.findChild<QLineEdit *>("edTnVED")->text(), "4011100003");
        QCOMPARE(tab.findChild<QLineEdit *>("edSertSootv")->text(), "RU 4011100003");
        QCOMPARE(tab.findChild<QDateEdit *>("DateSertSootv")->date(), QDate(2025, 3, 12));
        QCOMPARE(tab.findChild<QComboBox *>("cbSertSootv")->currentIndex(), 0);

        // What is made at home does not change what was imported.
        fill(tab, "Производство РФ", "4011200009");
        QCOMPARE(IntroductionTab(TestParts(*state)).findChild<QLineEdit *>("edTnVED")->text(),
                 "4011200009");
        state->settings.WriteString("Entering", "VidVvod", "3");
        QCOMPARE(IntroductionTab(TestParts(*state)).findChild<QLineEdit *>("edTnVED")->text(),
                 "4011100003");
    }

    void theDeclarationsDateIsInItsNumber()
    {
        QLineEdit number;
        QDateEdit date;
        date.setDate(QDate(2020, 1, 1));
        keepDeclaration(&number, &date);
        const auto type = [&](const QString &text) {
            number.clear();
            number.insert(text);
            emit number.editingFinished();
            return number.text() + " " + dateText(date.date());
        };
        QCOMPARE(type(" 10702070/250324/0001234 "), "10702070/250324/0001234 25.03.2024");
        QCOMPARE(type("10702070/310224/0001234"), "10702070/310224/0001234 25.03.2024");
        QCOMPARE(type("10702070/010124"), "10702070/010124 25.03.2024");
    }
};

REGISTER_TEST(TestIntroductionTab)

#include "test_introduction_tab.moc"
