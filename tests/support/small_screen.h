#pragma once

#include <QSize>
#include <QStringList>

class QWidget;

/// A screen and a size of letters that windows have to stand on.
struct SmallScreen {
    QSize room; ///< without task bar and frame, in scaled pixels
    double letters = 1;
};
/// 1366x768 with letters a quarter larger, and the same screen at 150 %.
const QList<SmallScreen> &smallScreens();

/// Lays the window out in that room and names what doesn't stand there: the window itself when it
/// needs more, and captions that are cut off.
QStringList faultsOn(const SmallScreen &screen, QWidget &window);
