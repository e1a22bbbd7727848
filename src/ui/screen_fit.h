#pragma once

#include <QObject>

/// Keeps each window on the screen when it opens: one that was drawn larger gets the room there is.
/// app/ installs one for the whole run.
class ScreenFit : public QObject
{
public:
    explicit ScreenFit(QObject *parent = nullptr);

    bool eventFilter(QObject *watched, QEvent *event) override;
};
