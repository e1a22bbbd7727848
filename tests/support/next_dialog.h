#pragma once

#include <QApplication>
#include <QDialog>
#include <QTimer>

/// Does something with the dialog that is about to open, and closes it if that didn't:
///
///     inNextDialog<TInfoKM>([&](TInfoKM &dialog) { ... });
template <typename Dialog, typename Look>
void inNextDialog(Look look)
{
    QTimer::singleShot(0, qApp, [look] {
        auto *dialog = qobject_cast<Dialog *>(QApplication::activeModalWidget());
        if (!dialog) {
            inNextDialog<Dialog>(look); // a request is still on its way
            return;
        }
        look(*dialog);
        if (dialog->isVisible())
            dialog->reject();
    });
}
