#pragma once

#include <QObject>

/// Keeps the mouse wheel from changing lists, numbers and dates that the user only scrolls past: a
/// field without the focus leaves the wheel to the page around it. app/ installs one for the run.
class WheelGuard : public QObject
{
    Q_OBJECT

public:
    explicit WheelGuard(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;
};
