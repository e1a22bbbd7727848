#include "busy.h"
#include "dialogs.h"
#include "test_registry.h"
#include "wait_notice.h"

#include <QAction>
#include <QCompleter>
#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QTimer>
#include <QVBoxLayout>

namespace
{
/// What the window's frame sends when the user closes it there.
void closeByFrame(QWidget *window)
{
    QCloseEvent event;
    QCoreApplication::sendEvent(window->windowHandle(), &event);
}

struct Window : QWidget {
    Window()
    {
        auto *layout = new QVBoxLayout(this);
        layout->addWidget(&edit);
        layout->addWidget(&button);
        connect(&button, &QPushButton::clicked, [this] { ++clicks; });
        action.setShortcut(Qt::CTRL | Qt::Key_O);
        connect(&action, &QAction::triggered, [this] { ++clicks; });
        addAction(&action);
        show();
        activateWindow();
        edit.setFocus();
        [[maybe_unused]] const bool active = QTest::qWaitForWindowActive(this);
    }

    /// How much of what the user tries has an effect.
    int useEverything()
    {
        clicks = 0;
        edit.clear();
        QTest::mouseClick(&button, Qt::LeftButton);
        QTest::keyClicks(&edit, "a");
        QTest::keyClick(windowHandle(), Qt::Key_O, Qt::ControlModifier);
        closeByFrame(this);
        const int effects = clicks + int(edit.text().size()) + (isVisible() ? 0 : 1);
        show();
        return effects;
    }

    QLineEdit edit;
    QPushButton button;
    QAction action;
    int clicks = 0;
};

QProgressBar *shownProgress()
{
    for (QWidget *widget : QApplication::topLevelWidgets()) {
        auto *bar = widget->findChild<QProgressBar *>();
        if (bar && bar->isVisible())
            return bar;
    }
    return nullptr;
}
} // namespace

class TestBusy : public QObject
{
    Q_OBJECT

private slots:
    void keepsInputAway()
    {
        const InputLock lock;
        Window window;
        QCOMPARE(window.useEverything(), 4);
        {
            const Busy busy(&window);
            QCOMPARE(window.useEverything(), 0);
            InputLock::keepAlive(&window.button);
            QCOMPARE(window.useEverything(), 1);
            // The program itself closes its windows when it likes.
            QVERIFY(window.close());
            window.show();
        }
        QCOMPARE(window.useEverything(), 4);
    }

    void questionsOfTheWorkAreAnswered()
    {
        const InputLock lock;
        Window window;
        const Busy busy(&window);

        QTimer::singleShot(0, [&] {
            QWidget *box = QApplication::activeModalWidget();
            QVERIFY(box);
            QCOMPARE(QGuiApplication::overrideCursor()->shape(), Qt::ArrowCursor);
            QCOMPARE(window.useEverything(), 0);
            QTest::keyClick(box, Qt::Key_Tab);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
        });
        Dialogs dialogs;
        Dialogs::Message message;
        message.buttons = QMessageBox::Ok | QMessageBox::Cancel;
        QCOMPARE(dialogs.message(&window, message), QMessageBox::Ok);
        QCOMPARE(QGuiApplication::overrideCursor()->shape(), Qt::WaitCursor);

        // A form opened in the middle is open too, until it gets busy itself.
        QDialog form(&window);
        QPushButton button(&form);
        int clicks = 0;
        connect(&button, &QPushButton::clicked, [&] {
            ++clicks;
            const Busy inner(&form);
            QTest::mouseClick(&button, Qt::LeftButton);
            form.accept();
        });
        QTimer::singleShot(0, [&] { QTest::mouseClick(&button, Qt::LeftButton); });
        QCOMPARE(form.exec(), int(QDialog::Accepted));
        QCOMPARE(clicks, 1);
    }

    /// As in file dialogs: the list of names that begin so takes the keys from the field.
    void namesAreCompletedInQuestionsOfTheWork()
    {
        const InputLock lock;
        Window window;
        const Activity::Mark mark;
        QDialog form(&window);
        QLineEdit name(&form);
        name.setCompleter(new QCompleter(QStringList{"report.xml"}, &name));
        QTimer::singleShot(0, [&] {
            name.setFocus();
            QTest::keyClicks(&name, "r");
            QWidget *names = QApplication::activePopupWidget();
            QVERIFY(names);
            QTest::keyClicks(names, "e");
            QTest::keyClick(names, Qt::Key_Escape);
            form.accept();
        });
        form.exec();
        QCOMPARE(name.text(), "re");
    }

    void restoresTheCursorOnEveryWayOut()
    {
        try {
            const Busy outer(nullptr);
            const Busy inner(nullptr);
            throw 1;
        } catch (int) {
        }
        QVERIFY(!QGuiApplication::overrideCursor());
        QCOMPARE(Busy::depth(), 0);
    }

    void clicksWhileFrozenAreLost()
    {
        const InputLock lock;
        Window window;
        {
            const Busy busy(&window);
            QCoreApplication::postEvent(&window.edit,
                                        new QKeyEvent(QEvent::KeyPress, Qt::Key_A, {}, "a"));
        }
        QCoreApplication::processEvents();
        QCOMPARE(window.edit.text(), "");
    }

    void showsProgressAndStops()
    {
        const InputLock lock;
        Window window;
        {
            Busy busy(&window);
            busy.allowStop("ПРЕРВАТЬ");
            busy.progress("Проверка", 0, 10);
            QVERIFY(!shownProgress());
            QTRY_VERIFY(shownProgress());
            busy.progress("Проверка", 7, 10);
            QTRY_COMPARE(shownProgress()->value(), 7);

            auto *stop = shownProgress()->window()->findChild<QPushButton *>();
            QCOMPARE(stop->text(), "ПРЕРВАТЬ");
            QVERIFY(!busy.stopRequested());
            QTest::mouseClick(stop, Qt::LeftButton);
            QVERIFY(busy.stopRequested());
        }
        QVERIFY(!shownProgress());
    }

    void awaitedServiceIsNamedAndCanBeStopped_data()
    {
        QTest::addColumn<bool>("hasProgress");
        QTest::addColumn<bool>("canStop");
        QTest::addColumn<QString>("text");
        QTest::newRow("question") << false << true << "Ожидание ответа: Честный знак";
        QTest::newRow("order") << false << false
                               << "Ожидание ответа: Честный знак\n"
                                  "Ответ может идти несколько минут. Не закрывайте программу";
        QTest::newRow("in a long work") << true << true << "Проверка";
    }
    void awaitedServiceIsNamedAndCanBeStopped()
    {
        QFETCH(bool, hasProgress);
        QFETCH(bool, canStop);
        QFETCH(QString, text);
        const InputLock lock;
        const WaitNotice notice;
        Window window;
        Busy busy(&window);
        if (hasProgress)
            busy.progress("Проверка", 1, 2);
        {
            Activity::Wait wait("Честный знак", canStop);
            QVERIFY(!shownProgress());
            QTRY_VERIFY(shownProgress());
            QWidget *shown = shownProgress()->window();
            QTRY_COMPARE(shown->findChild<QLabel *>()->text(), text);
            auto *stop = shown->findChild<QPushButton *>();
            QCOMPARE(stop->isVisible(), canStop);
            QTest::mouseClick(stop, Qt::LeftButton);
            QCOMPARE(wait.isStopped(), canStop);
        }
        QCOMPARE(shownProgress() != nullptr, hasProgress);
        if (hasProgress) { // which stops as a whole
            const Activity::Wait next("Честный знак", true);
            QTRY_VERIFY(next.isStopped());
        }
    }

    void questionsDontStandUnderTheProgress()
    {
        Window window;
        Busy busy(&window);
        busy.progress("Загрузка кодов", 1, 2);
        QTRY_VERIFY(shownProgress());
        QMessageBox question(&window);
        question.open();
        QTRY_VERIFY(!shownProgress());
        question.close();
        QTRY_VERIFY(shownProgress());
    }

    void progressOfEveryRowCostsLittle()
    {
        constexpr int rows = 150000;
        int turns = 0;
        QTimer timer;
        connect(&timer, &QTimer::timeout, [&] { ++turns; });
        timer.start(0);
        Busy busy(nullptr);
        for (int row = 0; row < rows; ++row)
            busy.progress("Проверка", row, rows);
        QVERIFY2(turns > 0 && turns < rows / 100, qPrintable(QString::number(turns)));
    }
};

REGISTER_TEST(TestBusy)
#include "test_busy.moc"
