#include "logout.h"

#include "activity.h"
#include "dialogs.h"
#include "tray.h"

#include <QApplication>

bool closeForLogout(QWidget &mainWindow)
{
    const auto refuse = [](const QString &reason) {
        Tray::instance().notice(Tray::Kind::Warning,
                                "Сеанс не завершён: " + reason + " и выйдите ещё раз", 30);
        return false;
    };
    // Neither can go on before this function has returned, and the desktop waits for that.
    if (Activity::instance().isRunning())
        return refuse("программа ещё работает. Подождите, пока она закончит,");
    if (isQuestion(QApplication::activeModalWidget()))
        return refuse("программа ждёт ответа на вопрос. Ответьте");

    while (QWidget *dialog = QApplication::activeModalWidget()) {
        if (!dialog->close() || QApplication::activeModalWidget() == dialog)
            return false;
    }
    return mainWindow.close();
}
