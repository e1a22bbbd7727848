#include "cover_window.h"

#include <QWidget>

void coverWindow(QWidget &window, const QWidget *parent)
{
    if (!parent) {
        window.resize(1200, 700);
        return;
    }
    window.resize(parent->window()->size());
    window.move(parent->window()->pos());
}
