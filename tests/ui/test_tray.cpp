#include "notice_window.h"
#include "test_registry.h"
#include "tray.h"

#include <QLabel>

namespace
{
QList<QWidget *> notices()
{
    QList<QWidget *> shown;
    for (QWidget *widget : QApplication::topLevelWidgets()) {
        if (dynamic_cast<NoticeWindow *>(widget) && widget->isVisible())
            shown.append(widget);
    }
    return shown;
}
} // namespace

class TestTray : public QObject
{
    Q_OBJECT

private slots:
    void noticesWithoutATray()
    {
        QWidget window;
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));

        Tray &tray = Tray::instance();
        tray.notice(Tray::Kind::Warning, "<b>Код</b> уже есть");
        tray.notice(Tray::Kind::Message, "Заказ готов", 1);
        QCOMPARE(notices().size(), 2);
        QVERIFY(!notices().at(0)->geometry().intersects(notices().at(1)->geometry()));
        QVERIFY(window.isActiveWindow());

        // The second goes by itself, the first by a click.
        QTRY_COMPARE(notices().size(), 1);
        QStringList texts;
        for (const QLabel *label : notices().first()->findChildren<QLabel *>())
            texts.append(label->text());
        QVERIFY(texts.contains("Gondavel предупреждение!!!"));
        QTest::mouseClick(notices().first(), Qt::LeftButton);
        QCOMPARE(notices().size(), 0);
    }

    void fullScreenLosesTheOldest()
    {
        for (int i = 0; i < 40; ++i)
            Tray::instance().notice(Tray::Kind::Information, QString::number(i));
        const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
        QTRY_VERIFY(notices().size() < 40);
        QTest::qWait(20);
        for (const QWidget *notice : notices())
            QVERIFY(screen.contains(notice->geometry()));
        Tray::instance().hideNotices();
        QCOMPARE(notices().size(), 0);
    }
};

REGISTER_TEST(TestTray)
#include "test_tray.moc"
