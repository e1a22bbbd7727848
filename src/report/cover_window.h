#pragma once

class QWidget;

/// Gives a large window the size and place of the one that it belongs to. The place that Qt chooses
/// can lie above the screen.
void coverWindow(QWidget &window, const QWidget *parent);
