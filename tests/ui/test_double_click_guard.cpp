#include "double_click_guard.h"

#include "test_registry.h"

#include <QMouseEvent>
#include <QPushButton>
#include <QTest>

class TestDoubleClickGuard : public QObject
{
    Q_OBJECT

private slots:
    void aCommandIsGivenOnce();
};

void TestDoubleClickGuard::aCommandIsGivenOnce()
{
    const DoubleClickGuard guard;
    const auto clicksOf = [](const QString &caption) {
        QPushButton button(caption);
        int clicks = 0;
        connect(&button, &QPushButton::clicked, [&clicks] { ++clicks; });
        for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease,
                                        QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease}) {
            const QPointF place = button.rect().center();
            QMouseEvent event(type, place, button.mapToGlobal(place), Qt::LeftButton,
                              Qt::LeftButton, Qt::NoModifier);
            QCoreApplication::sendEvent(&button, &event);
        }
        return clicks;
    };
    QCOMPARE(clicksOf("Добавить ГТИН в заказ (F2)"), 1);
    QCOMPARE(clicksOf({}), 2);
}

REGISTER_TEST(TestDoubleClickGuard)
#include "test_double_click_guard.moc"
