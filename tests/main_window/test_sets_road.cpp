#include "markirovka.h"

#include "operator_form.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "whole_file.h"

#include <QAction>
#include <QPushButton>
#include <QTabWidget>
#include <QTest>

/// Sets pass through several windows and tabs, which know nothing of each other.
class TestSetsRoad : public QObject
{
    Q_OBJECT

private slots:
    void orderedSetsAreFormedAndPrinted()
    {
        PracticeCompany company;
        company.signIn();
        company.state.group.select("ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ");
        const QString goods = "04601234567893";
        const QString set = "04601234567916";
        company.stand.books.addCard({.gtin = goods, .name = "Носки"});
        company.stand.books.addCard(
            {.gtin = set, .name = "Набор", .attachments = {{.gtin = goods, .quantity = 2}}});
        const auto codeFile = [&](const QString &name, const QString &gtin, int count,
                                  const QString &packageType, const QString &status) {
            QByteArray codes;
            for (int i = 0; i < count; ++i) {
                MarkedUnit unit = company.stand.books.emitCode(gtin, company.inn, "lp");
                unit.packageType = packageType;
                unit.status = status;
                company.stand.books.enter(unit);
                codes += unit.wholeCode().toUtf8() + "\r\n";
            }
            writeWholeFile(company.folder.filePath(name), codes);
            return company.folder.filePath(name);
        };
        const QString setFile = codeFile("наборы.csv", set, 2, "SET", "APPLIED");
        const QString goodsFile = codeFile("носки.csv", goods, 4, "UNIT", "INTRODUCED");

        TMarkirovka window(company.state);
        const auto *tabs = window.findChild<QTabWidget *>("PageControl1");
        const auto press = [&](const QString &button) {
            window.findChild<QPushButton *>(button)->click();
        };
        window.findChild<QAction *>("sbChZ")->trigger();
        auto *form = window.findChild<TSUZ_Form *>();
        emit form->setCodesWanted({setFile});
        emit form->codesWanted({goodsFile});
        form->close();
        QCOMPARE(tabs->currentWidget()->objectName(), "tsNabor");
        QCOMPARE(window.findChild<StringGrid *>("sgNabor")->grid().rows(), 2);

        ScriptedDialogs dialogs({{"Файл с кодами маркировки", QStringList(goodsFile)},
                                 {"Проверить коды в таблице?", QMessageBox::Ok},
                                 {"Вы можете распечатать их позже!", QMessageBox::Ok},
                                 {"отправить документ", QMessageBox::Ok},
                                 {"успешно создан", QMessageBox::Cancel},
                                 {"распечатать этикетки?", QMessageBox::Ok}});
        press("sbNaborCode");
        press("sbCreateNabor");
        QCOMPARE(company.state.codeTable.rows(), 6);
        press("sbSaveGIS");
        QCOMPARE(tabs->currentWidget()->objectName(), "tsPrint");
    }
};

REGISTER_TEST(TestSetsRoad)
#include "test_sets_road.moc"
