#include "auto_complete_box.h"
#include "test_registry.h"

#include <QAbstractItemView>
#include <QCompleter>
#include <QLineEdit>
#include <QSignalSpy>

class TestAutoCompleteBox : public QObject
{
    Q_OBJECT

private slots:
    void proposes_data()
    {
        QTest::addColumn<AutoCompleteBox::Match>("match");
        QTest::addColumn<QStringList>("candidates");
        QTest::addColumn<QStringList>("proposals");

        const QStringList own{"643 Россия", "156 Китай", "Россыпь"};
        QTest::newRow("beginning")
            << AutoCompleteBox::Match::Beginning << own << QStringList{"Россыпь"};
        QTest::newRow("anywhere") << AutoCompleteBox::Match::Anywhere << own
                                  << QStringList{"643 Россия", "Россыпь"};
        QTest::newRow("drop-down list")
            << AutoCompleteBox::Match::Beginning << QStringList() << QStringList{"Росава"};
    }
    void proposes()
    {
        QFETCH(QStringList, candidates);
        QFETCH(AutoCompleteBox::Match, match);
        AutoCompleteBox box;
        box.setEntries({"Росава", "Кама"});
        box.setCandidates(candidates);
        box.setMatch(match);
        box.show();
        box.setFocus();
        QVERIFY(QTest::qWaitForWindowActive(&box));
        for (const QChar letter : QString("рос")) { // QTest types Latin letters only
            QKeyEvent press(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, letter);
            QCoreApplication::sendEvent(box.lineEdit(), &press);
        }

        const QAbstractItemView *popup = box.lineEdit()->completer()->popup();
        QVERIFY(popup->isVisible());
        QStringList shown;
        for (int row = 0; row < popup->model()->rowCount(); ++row)
            shown.append(popup->model()->index(row, 0).data().toString());
        QTEST(shown, "proposals");
        QCOMPARE(box.currentText(), "рос");
    }

    void onlyTheUserReplacesTypedText()
    {
        QWidget window;
        AutoCompleteBox box(&window);
        QLineEdit next(&window);
        box.setEntries({"MICHELIN", "Кама"});
        QCOMPARE(box.currentText(), "");
        box.setCandidates({"MICHELIN", "MICHELIN X-Ice"});
        window.show();
        box.setFocus();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QSignalSpy chosen(&box, &AutoCompleteBox::chosen);
        QLineEdit *edit = box.lineEdit();
        QWidget *popup = edit->completer()->popup();

        QTest::keyClicks(edit, "michelin");
        QTest::keyClick(popup, Qt::Key_Down);
        QTest::keyClick(popup, Qt::Key_Escape);
        QCOMPARE(box.currentText(), "michelin");
        next.setFocus();
        QCOMPARE(box.currentText(), "michelin");
        QWheelEvent wheel({1, 1}, {1, 1}, {}, {0, -120}, Qt::NoButton, {}, Qt::NoScrollPhase,
                          false);
        QCoreApplication::sendEvent(&box, &wheel);
        QCOMPARE(box.currentText(), "michelin");
        box.setEntries({"Кама"});
        QCOMPARE(box.currentText(), "michelin");
        QCOMPARE(chosen.size(), 0);

        // Chosen with the keys, though the drop-down list lacks it.
        box.setFocus();
        edit->clear();
        QTest::keyClicks(edit, "mich");
        QTest::keyClick(popup, Qt::Key_Down);
        QTest::keyClick(popup, Qt::Key_Down);
        QTest::keyClick(popup, Qt::Key_Return);
        QCOMPARE(box.currentText(), "MICHELIN X-Ice");
        QCOMPARE(chosen.size(), 1);
        next.setFocus();
        QCOMPARE(box.currentText(), "MICHELIN X-Ice");
    }
};

REGISTER_TEST(TestAutoCompleteBox)
#include "test_auto_complete_box.moc"
