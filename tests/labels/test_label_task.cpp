/*
 * Checks how a table of packages becomes a list of labels. labelTask puts the labels of packages
 * and of their contents in order, and prepareLabelTask asks the user in a dialog and then replaces
 * the table with that list. The first test compares orders written as short strings, and the
 * second answers the modal dialog from a timer.
 */
#include "agregat_form.h"
#include "code_table.h"
#include "string_grid.h"
#include "test_registry.h"

#include <QApplication>
#include <QTimer>

class TestLabelTask : public QObject
{
    Q_OBJECT

private slots:
    void labelsStandInTheOrderOfSticking_data()
    {
        QTest::addColumn<QStringList>("rows"); // content and package
        QTest::addColumn<QString>("packagesFirst");
        QTest::addColumn<QString>("contentsFirst");
        QTest::newRow("two packages") << QStringList{"1A", "2A", "3B"} << "A12B3"
                                      << "12A3B";
        QTest::newRow("one code") << QStringList{"1A"} << "A1"
                                  << "1A";
        // A package gets one label, and its contents are gathered where it first occurs: code 3
        // moves up to code 1, ahead of package B.
        QTest::newRow("package in two places") << QStringList{"1A", "2B", "3A"} << "A13B2"
                                               << "13A2B";
        // The blank package gets no label of its own, but code 2 keeps its place between the
        // groups.
        QTest::newRow("code without a package") << QStringList{"1A", "2 ", "3B"} << "A12B3"
                                                << "1A23B";
    }
    void labelsStandInTheOrderOfSticking()
    {
        QFETCH(QStringList, rows);
        CodeTable packages;
        packages.load({}, codeLayout(TableContent::Packages), TableSource::Agregat);
        for (const QString &row : std::as_const(rows))
            packages.addRow({"", row.first(1), row.last(1), "c" + row.first(1), "p"});

        const auto codes = [&](TaskOrder order) {
            QString text;
            for (const GridModel::Row &label : labelTask(packages, order)) {
                const QString code = label.value(1);
                text += code;
                // Contents are digits and packages are letters here, so the first character tells
                // which check part belongs to the label. A wrong one lengthens the text and makes
                // the comparison fail.
                if (label.value(2) != (code.front().isDigit() ? "c" + code : QString("p")))
                    text += " with the check part of another";
            }
            return text;
        };
        QTEST(codes(TaskOrder::PackagesFirst), "packagesFirst");
        QTEST(codes(TaskOrder::ContentsFirst), "contentsFirst");
    }

    void cancelledDialogLeavesThePackages()
    {
        CodeTable table;
        table.load({{"", "1", "A", "", ""}}, codeLayout(TableContent::Packages),
                   TableSource::Agregat);
        const auto answer = [&](bool accepted) {
            // prepareLabelTask doesn't return while its dialog is open, so the answer has to come
            // from the dialog's own event loop. The timer repeats, and a tick before the dialog
            // appears does nothing.
            QTimer user;
            connect(&user, &QTimer::timeout, this, [accepted] {
                if (auto *form = qobject_cast<QDialog *>(QApplication::activeModalWidget()))
                    accepted ? form->accept() : form->reject();
            });
            user.start(10);
            return prepareLabelTask(nullptr, table);
        };

        // Refusal is tested first, since acceptance turns the table into labels and the packages
        // are gone.
        QVERIFY(!answer(false));
        QCOMPARE(table.SourceKind(), TableSource::Agregat);
        QCOMPARE(table.text(0, 2), QString("A"));

        QVERIFY(answer(true));
        QCOMPARE(table.SourceKind(), TableSource::CZ);
        // The package comes first under the dialog's initial choice, and the one code makes the
        // second row.
        QCOMPARE(table.row(0), GridModel::Row({"1", "A", ""}));
        QCOMPARE(table.rows(), 2);
    }
};

REGISTER_TEST(TestLabelTask)
#include "test_label_task.moc"
