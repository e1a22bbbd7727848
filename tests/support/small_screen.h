#pragma once

#include <QSize>
#include <QStringList>

#include <functional>
#include <memory>

class QWidget;

/// A screen and a size of letters that windows have to stand on.
struct SmallScreen {
    const char *name;
    QSize room; ///< without task bar and frame, in scaled pixels
    double letters = 1;
};
/// 1366x768 with letters a quarter larger, and the same screen at 150 %.
const QList<SmallScreen> &smallScreens();

/// Opens the window there, goes through its tabs, check boxes and lists, and names what doesn't
/// stand: the window itself when it needs more, captions and fields that are cut off, and pages
/// that scroll sideways. Pictures of all tabs go to the folder PICTURES, if the environment names
/// one.
QStringList faultsOn(const SmallScreen &screen,
                     const std::function<std::unique_ptr<QWidget>()> &make);
