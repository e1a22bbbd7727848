#pragma once

#include <QObject>

/// While one lives, a command finds what stands on the screen in a cell that is still being typed
/// into. Tool buttons and shortcuts take no focus, so that a table would keep its old value and the
/// command send that.
class CellTyping : public QObject
{
    Q_OBJECT

public:
    CellTyping();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
};
