#include "activity.h"
#include "test_registry.h"

#include <QSignalSpy>
#include <QTimer>

class TestActivity : public QObject
{
    Q_OBJECT

private slots:
    void atOnceWhenNothingRuns()
    {
        bool called = false;
        Activity::instance().whenIdle(this, [&] { called = true; });
        QVERIFY(called);
    }

    void tellsWhenTheFirstStartsAndTheLastEnds()
    {
        QSignalSpy spy(&Activity::instance(), &Activity::runningChanged);
        {
            const Activity::Mark outer;
            const Activity::Mark inner;
            QVERIFY(Activity::instance().isRunning());
        }
        QVERIFY(!Activity::instance().isRunning());
        QCOMPARE(spy, (QList<QVariantList>{{true}, {false}}));
    }

    void waitsUntilTheCommandIsOver()
    {
        QStringList calls;
        {
            const Activity::Mark mark;
            Activity::instance().whenIdle(this, [&] { calls << "first"; });
            QCoreApplication::processEvents();
        }
        // The command that held the mark may still be at work here.
        QCOMPARE(calls, QStringList());
        Activity::instance().whenIdle(this, [&] { calls << "second"; });
        QTRY_COMPARE(calls, (QStringList{"first", "second"}));
    }

    void oneThatStartsSomethingHoldsUpTheNext()
    {
        QStringList calls;
        auto context = std::make_unique<QObject>();
        {
            const Activity::Mark mark;
            Activity::instance().whenIdle(this, [&] {
                const Activity::Mark own;
                calls << "first";
                QCoreApplication::processEvents();
                calls << "end of first";
            });
            Activity::instance().whenIdle(context.get(), [&] { calls << "gone"; });
            Activity::instance().whenIdle(this, [&] { calls << "last"; });
        }
        context.reset();
        QTRY_COMPARE(calls, (QStringList{"first", "end of first", "last"}));
    }

    void aDialogOfOneDoesNotHoldUpTheNext()
    {
        QStringList calls;
        {
            const Activity::Mark mark;
            Activity::instance().whenIdle(this, [&] {
                QEventLoop dialog;
                Activity::instance().whenIdle(this, [&] { dialog.quit(); });
                QTimer::singleShot(5000, &dialog, [&] { dialog.exit(1); });
                const bool closed = dialog.exec() == 0;
                calls << QString::fromLatin1(closed ? "closed" : "stuck");
            });
            Activity::instance().whenIdle(this, [&] { calls << "next"; });
        }
        QTRY_COMPARE_WITH_TIMEOUT(calls, (QStringList{"next", "closed"}), 10000);
    }
};

REGISTER_TEST(TestActivity)
#include "test_activity.moc"
