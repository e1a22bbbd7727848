#include "test_registry.h"

#include "markirovka.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "xlsx.h"

#include <QAction>
#include <QCheckBox>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTabWidget>
#include <QTest>

/// What marketplaces give to a seller, from the menu to the operator.
class TestMarketplaces : public QObject
{
    Q_OBJECT

    /// An act of one tyre, as Wildberries writes them.
    static QList<QStringList> actOf(const QString &code, const QString &date = "05.03.2026")
    {
        QList<QStringList> rows(12, QStringList(9, QString()));
        rows[0][0] = "Акт приемки товара № 12";
        rows[1][0] = date;
        rows[2][0] = "ИНН 9714053621";
        rows[11] = QStringList{"№", "Наименование", "", "Баркод", "Артикул", "Размер", "КИЗ"};
        rows << QStringList{"1", "Шина", "", "460", "А-1", "R16", code, "", "1"};
        return rows;
    }

private slots:
    void acceptanceActGoesToTheShipment()
    {
        PracticeCompany company;
        company.signIn();
        const QString file = company.folder.filePath("акт.xlsx");
        Xlsx::Sheet sheet;
        sheet.name = "Акт";
        sheet.rows = actOf(company.stand.books.emitCode("04601234567893", company.inn).cis);
        QVERIFY(Xlsx::write(file, {sheet}));

        TMarkirovka window(company.state);
        const ScriptedDialogs dialogs({{"от Wildberries", QStringList(file)}});
        window.findChild<QAction *>("WildBerriz1")->trigger();
        QCOMPARE(window.findChild<QTabWidget *>("PageControl1")->currentWidget()->objectName(),
                 "tsShipment");
        QCOMPARE(window.findChild<QLineEdit *>("INN_Resiv")->text(), "9714053621");
        QVERIFY(window.findChild<QCheckBox *>("cbNameWB")->isChecked());
        QCOMPARE(company.state.codeTable.rows(), 1);
    }

    /// An invoice is based on them: today's date would be a false one.
    void undatedDocumentsStop()
    {
        PracticeCompany company;
        QList<QStringList> notice(13, QStringList(6, QString()));
        notice[0][0] = "УВЕДОМЛЕНИЕ О ВЫКУПЕ № 77 от 32.13.2026";
        notice[11] = {"№", "Артикул", "Наименование", "Кол-во", "Сумма выкупа", "НДС"};
        notice[12] = {"1", "А-1", "Шина", "3", "1220", "22%"};
        notice << QStringList{"Итого: 1"};
        TMarkirovka window(company.state);
        for (const auto &[rows, named] :
             {std::pair{actOf("0104601234567893215abcdef456789", "вчера"), QString("товара № 12")},
              std::pair{notice, QString("выкупе № 77")}}) {
            const QString file = company.folder.filePath("файл.xlsx");
            Xlsx::Sheet sheet;
            sheet.name = "Лист";
            sheet.rows = rows;
            QVERIFY(Xlsx::write(file, {sheet}));
            const ScriptedDialogs dialogs(
                {{"от Wildberries", QStringList(file)}, {named, QMessageBox::Ok}});
            window.findChild<QAction *>("WildBerriz1")->trigger();
            QVERIFY(dialogs.messages().last().text.startsWith("Не удалось прочитать дату"));
            QVERIFY(company.state.codeTable.isEmpty());
        }
    }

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
