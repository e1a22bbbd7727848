#include "test_registry.h"

#include "markirovka.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "xlsx.h"

#include <QAction>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTabWidget>
#include <QTest>

/// What marketplaces give to a seller, from the menu to the operator.
class TestMarketplaces : public QObject
{
    Q_OBJECT

private slots:
    void reportOfSales()
    {
        PracticeCompany company;
        company.signIn();
        QList<QStringList> rows = {QStringList(9, "x")};
        for (int i = 0; i < 3; ++i) {
            const QString code = company.stand.books.emitCode("04601234567893", company.inn).cis;
            company.stand.books.change(code, [&](MarkedUnit &unit) {
                unit.status = i == 0 ? QString("RETIRED") : "INTRODUCED";
            });
            rows << QStringList{"Вывод из оборота", "1", "77", "2026-03-05", "0001", "", code,
                                "4500.5",           ""};
        }
        const QString file = company.folder.filePath("отчет.xlsx");
        Xlsx::Sheet sheet;
        sheet.name = "Продажи";
        sheet.rows = rows;
        QVERIFY(Xlsx::write(file, {sheet}));

        TMarkirovka window(company.state);
        const auto button = [&](const QString &name) {
            return window.findChild<QPushButton *>(name);
        };
        const ScriptedDialogs dialogs({{"от Wildberries", QStringList(file)}});
        window.findChild<QAction *>("WildBerriz1")->trigger();
        QCOMPARE(window.findChild<QTabWidget *>("PageControl1")->currentWidget()->objectName(),
                 "tsReceipt");
        QVERIFY(button("sbCheckWB")->isEnabled() && !button("sbVivodWB")->isEnabled());

        button("sbCheckWB")->click();
        QVERIFY(!button("sbCheckWB")->isEnabled() && button("sbVivodWB")->isEnabled());
        QVERIFY(window.findChild<QPlainTextEdit *>("mmWB")->toPlainText().contains(
            "Осталось вывести из оборота 2 кодов"));
    }
};

REGISTER_TEST(TestMarketplaces)
#include "test_marketplaces.moc"
