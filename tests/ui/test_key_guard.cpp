#include "key_guard.h"

#include "test_registry.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QKeyEvent>
#include <QMessageBox>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalSpy>
#include <QToolButton>
#include <QVBoxLayout>

namespace
{
/// As GNOME and its relatives have it.
template <typename Button>
class PressedByEnter : public Button
{
public:
    using Button::Button;

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (event->key() == Qt::Key_Return)
            this->click();
        else
            Button::keyPressEvent(event);
    }
};
} // namespace

class TestKeyGuard : public QObject
{
    Q_OBJECT

private slots:
    void noScanAnswersAMessage_data()
    {
        QTest::addColumn<QString>("typed"); // a dot is a pause
        QTest::addColumn<QString>("pressed");

        QTest::newRow("letter of a button") << "o"
                                            << "";
        QTest::newRow("letter in Russian") << "д"
                                           << "";
        QTest::newRow("digits and Enter") << "4601234567893\r"
                                          << "";
        QTest::newRow("code, Tab and Enter") << "0104601234567893215Yes\t\r"
                                             << "";
        QTest::newRow("code and two Enters") << "0104601234567893215Yes\r\r"
                                             << "";
        QTest::newRow("Enter by hand") << "4601234567893.\r"
                                       << "&Да";
        QTest::newRow("Tab and Enter by hand") << "4601234567893.\t.\r"
                                               << "&OK";
        QTest::newRow("Space") << " "
                               << "&Да";
        QTest::newRow("Esc") << "\x1B"
                             << "Отмена";
    }
    void noScanAnswersAMessage()
    {
        QFETCH(QString, typed);
        const KeyGuard guard;
        QMessageBox box;
        QPushButton *yes = box.addButton("&Да", QMessageBox::AcceptRole);
        QPushButton *ok = box.addButton("&OK", QMessageBox::AcceptRole);
        QPushButton *cancel = box.addButton("Отмена", QMessageBox::RejectRole);
        QWidget::setTabOrder(yes, ok);
        box.setDefaultButton(yes);
        box.setEscapeButton(cancel);
        box.show();
        QVERIFY(QTest::qWaitForWindowActive(&box));

        constexpr int pause = 150; // ms, and what Qt shows of a button that its letter presses
        for (const QChar c : typed) {
            if (c == '.') {
                QTest::qWait(pause);
                continue;
            }
            const Qt::Key key = c == '\r'     ? Qt::Key_Return
                                : c == '\t'   ? Qt::Key_Tab
                                : c == '\x1B' ? Qt::Key_Escape
                                              : Qt::Key(c.toUpper().unicode());
            QTest::sendKeyEvent(QTest::Click, box.focusWidget(), key, c, Qt::NoModifier);
        }
        QTest::qWait(pause);
        QTEST(box.clickedButton() ? box.clickedButton()->text() : QString(""), "pressed");
    }

    /// Not so a letter that chooses in a list, and Tab right behind it.
    void tabGoesOnFromAList_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<bool>("goesOn");
        QTest::newRow("letter") << "1" << true;
        QTest::newRow("scan") << "0104601234567893" << false;
    }
    void tabGoesOnFromAList()
    {
        QFETCH(QString, typed);
        QFETCH(bool, goesOn);
        const KeyGuard guard;
        QDialog dialog;
        QVBoxLayout column(&dialog);
        auto *rate = new QComboBox;
        auto *next = new QComboBox;
        column.addWidget(rate);
        column.addWidget(next);
        rate->addItems({"22%", "10%"});
        rate->setFocus();
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        for (const QChar c : typed)
            QTest::keyClick(dialog.windowHandle(), c.toLatin1());
        QTest::keyClick(dialog.windowHandle(), Qt::Key_Tab);
        QCOMPARE(next->hasFocus(), goesOn);
    }

    void altWithALetterAnswers()
    {
        const KeyGuard guard;
        QMessageBox box;
        QPushButton *yes = box.addButton("&Yes", QMessageBox::AcceptRole);
        box.show();
        QVERIFY(QTest::qWaitForWindowActive(&box));
        QTest::keyClick(box.windowHandle(), Qt::Key_Y, Qt::AltModifier);
        QTRY_COMPARE(box.clickedButton(), yes);
    }

    void enterPressesDefaultButtonsAlone()
    {
        const KeyGuard guard;
        QWidget window;
        PressedByEnter<QPushButton> button(&window);
        PressedByEnter<QToolButton> tool(&window);
        PressedByEnter<QCheckBox> tick(&window);
        PressedByEnter<QRadioButton> choice(&window);
        for (QAbstractButton *outside : QList<QAbstractButton *>{&button, &tool, &tick, &choice}) {
            const QSignalSpy clicked(outside, &QAbstractButton::clicked);
            QTest::keyClick(outside, Qt::Key_Return);
            QCOMPARE(clicked.size(), 0);
            QTest::keyClick(outside, Qt::Key_Space);
            QCOMPARE(clicked.size(), 1);
        }

        QDialog dialog;
        PressedByEnter<QCheckBox> option(&dialog);
        QPushButton save(&dialog);
        save.setDefault(true);
        const QSignalSpy saved(&save, &QPushButton::clicked);
        dialog.show();
        QTest::keyClick(&option, Qt::Key_Return);
        QVERIFY(!option.isChecked());
        QCOMPARE(saved.size(), 1);
    }
};

REGISTER_TEST(TestKeyGuard)
#include "test_key_guard.moc"
