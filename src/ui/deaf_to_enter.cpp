#include "deaf_to_enter.h"

#include <QPushButton>

void makeDeafToEnter(QWidget &dialog)
{
    for (QPushButton *button : dialog.findChildren<QPushButton *>()) {
        button->setAutoDefault(false);
        button->setDefault(false);
    }
}
