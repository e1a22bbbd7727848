#include "activation.h"
#include "test_registry.h"

#include <QDialog>
#include <QMessageBox>
#include <QTimer>

class TestActivation : public QObject
{
    Q_OBJECT

private slots:
    void calledWhenTheUserComes()
    {
        QWidget window;
        int always = 0;
        int shown = 0;
        new Activation(&window, Activation::When::Shown, [&] { ++shown; });
        new Activation(&window, Activation::When::ShownOrReturnedTo, [&] {
            ++always;
            QDialog(&window).show(); // its own dialog, which closes at once, does not count
        });
        window.show();
        QTRY_COMPARE(shown, 1);
        QCOMPARE(always, 1);

        // Back from another program, and from the task bar.
        QEvent activate(QEvent::WindowActivate);
        QCoreApplication::sendEvent(&window, &activate);
        window.showMinimized();
        window.showNormal();
        QTest::qWait(20);
        QCOMPARE(always, 1);

        QDialog form(&window);
        QTimer::singleShot(0, [&] {
            QMessageBox box(&form);
            box.show();
            box.close();
            QDialog inner(&form);
            inner.show();
            inner.close();
            QCOMPARE(always, 1);
            form.accept();
        });
        form.exec();
        QCOMPARE(always, 2);

        QMessageBox box(&window);
        box.show();
        box.close();
        QTest::qWait(20);
        QCOMPARE(always, 2);
        QCOMPARE(shown, 1);
    }
};

REGISTER_TEST(TestActivation)
#include "test_activation.moc"
