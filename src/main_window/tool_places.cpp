#include "tool_places.h"

#include <QAction>
#include <QHBoxLayout>
#include <QToolBar>
#include <QToolButton>

void keepPlaces(QToolBar &bar)
{
    for (QAction *action : bar.actions()) {
        if (action->isSeparator())
            continue;
        // The bar itself would close up around a hidden button.
        auto *place = new QWidget;
        auto *layout = new QHBoxLayout(place);
        layout->setContentsMargins({});
        auto *button = new QToolButton;
        button->setDefaultAction(action);
        button->setIconSize(bar.iconSize());
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus);
        QSizePolicy policy = button->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        button->setSizePolicy(policy);
        layout->addWidget(button);

        const auto follow = [button, action] { button->setVisible(action->isVisible()); };
        QObject::connect(action, &QAction::changed, button, follow);
        follow();
        bar.insertWidget(action, place);
        bar.removeAction(action);
    }
}
