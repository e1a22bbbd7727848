#include "markirovka.h"

#include "operator_form.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "whole_file.h"

#include <QAction>
#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>

/// From loose goods to packages that the operator knows, in the windows that a clerk uses.
class TestPackagesRoad : public QObject
{
    Q_OBJECT

private slots:
    void goodsArePackedReportedAndFoundInTheJournal()
    {
        PracticeCompany company;
        company.signIn();
        QByteArray codes;
        for (int i = 0; i < 100; ++i) {
            const MarkedUnit unit = company.stand.books.emitCode("04601234567893", company.inn);
            company.stand.books.setStatus(unit.cis, "INTRODUCED");
            codes += unit.wholeCode().toUtf8() + "\r\n";
        }
        const QString file = company.folder.filePath("codes.csv");
        QVERIFY(writeWholeFile(file, codes));

        TMarkirovka window(company.state);
        const auto click = [&](const QString &button) {
            window.findChild<QAbstractButton *>(button)->click();
        };
        {
            ScriptedDialogs dialogs({{"Файл с кодами", QStringList(file)},
                                     {"хотите создать 10шт. документов", QMessageBox::Ok},
                                     {"Все документы агрегации", QMessageBox::Cancel}});
            window.findChild<QAction *>("OpenFile")->trigger();
            click("cbClearSSCC");
            window.findChild<QLineEdit *>("edGCP")->setText("460123456");
            window.findChild<QLineEdit *>("edDivSScc")->setText("10");
            click("bDivSScc");
            click("btnAgregat");
        }
        const QString package = factsOf(company.state.codeTable, 99).package;
        QCOMPARE(company.stand.books.unit(package)->children.size(), 10);

        window.findChild<QAction *>("sbChZ")->trigger();
        auto *form = window.findChild<TSUZ_Form *>();
        form->findChild<QPushButton *>("sbAllDok")->click();
        const QAbstractItemModel *journal = form->findChild<StringGrid *>("sgZakaz")->model();
        QCOMPARE(journal->rowCount(), 10);
        QCOMPARE(journal->match(journal->index(0, 3), Qt::DisplayRole, "Агрегация", -1).size(), 10);
        form->close();

        // One package is broken up again.
        window.findChild<QComboBox *>("cbAgregat")->setCurrentIndex(2);
        window.findChild<QComboBox *>("cbATK")->setEditText(package);
        ScriptedDialogs dialogs(
            {{"1 код, Расформирование", QMessageBox::Ok}, {"успешно создан", QMessageBox::Cancel}});
        click("btnAgregat");
        QVERIFY(company.stand.books.unit(package)->children.isEmpty());
    }

    void refusedPackageIsNotLostWithTheProgram()
    {
        PracticeCompany company;
        company.signIn();
        const QString box = "00146000000000000012";
        const MarkedUnit unit = company.stand.books.emitCode("04601234567893", company.inn);
        company.state.codeTable.load({{"", unit.cis, box}}, codeLayout(TableContent::Packages),
                                     TableSource::Agregat);
        company.state.codeTable.markPacked();
        company.stand.monitoring.findErrorsInNext({"Код не найден"});

        TMarkirovka window(company.state);
        ScriptedDialogs dialogs({{"хотите создать 1шт.", QMessageBox::Ok},
                                 {"Все документы агрегации", QMessageBox::Cancel},
                                 {"отклонены ГИС МТ: " + box, QMessageBox::Ok},
                                 {"в какой упаковке лежат коды: 1 шт.", QMessageBox::Cancel}});
        window.findChild<QAbstractButton *>("btnAgregat")->click();
        QVERIFY(!window.close());
    }
};

REGISTER_TEST(TestPackagesRoad)
#include "test_packages_road.moc"
