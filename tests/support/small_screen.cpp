#include "small_screen.h"

#include <QAbstractButton>
#include <QApplication>
#include <QLabel>
#include <QTabWidget>

namespace
{
bool isCut(const QWidget *widget, const QString &text)
{
    return widget->isVisible() && !text.isEmpty() && widget->width() < widget->sizeHint().width();
}

void addCutCaptions(QStringList &faults, const QWidget &window)
{
    for (const auto *label : window.findChildren<QLabel *>()) {
        if (!label->wordWrap() && isCut(label, label->text()))
            faults << label->text();
    }
    for (const auto *button : window.findChildren<QAbstractButton *>()) {
        if (isCut(button, button->text()))
            faults << button->text();
    }
}
} // namespace

const QList<SmallScreen> &smallScreens()
{
    static const QList<SmallScreen> screens = {{{1366, 700}, 1.25}, {{910, 450}, 1}};
    return screens;
}

QStringList faultsOn(const SmallScreen &screen, QWidget &window)
{
    const QFont usual = QApplication::font();
    QFont larger = usual;
    larger.setPointSizeF(usual.pointSizeF() * screen.letters);
    QApplication::setFont(larger);
    window.resize(screen.room);
    window.show();
    QCoreApplication::processEvents();
    QCoreApplication::processEvents(); // the layouts follow the letters

    QStringList faults;
    if (const QSize size = window.size();
        size.width() > screen.room.width() || size.height() > screen.room.height())
        faults << QString("%1x%2").arg(size.width()).arg(size.height());
    addCutCaptions(faults, window);
    for (auto *tabs : window.findChildren<QTabWidget *>()) {
        for (int i = 0; i < tabs->count(); ++i) {
            if (!tabs->isTabVisible(i))
                continue;
            tabs->setCurrentIndex(i);
            QCoreApplication::processEvents();
            addCutCaptions(faults, window);
        }
        tabs->setCurrentIndex(0);
    }
    QApplication::setFont(usual);
    faults.removeDuplicates();
    return faults;
}
