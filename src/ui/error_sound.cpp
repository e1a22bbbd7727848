#include "error_sound.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QProcess>

void playErrorSound()
{
    // A phone may send thousands of codes at once, and each sound is a process.
    static QElapsedTimer last;
    if (last.isValid() && last.elapsed() < 300)
        return;
    last.start();
    // The desktop's own sound where there is one; the plain beep is often switched off.
    if (!QProcess::startDetached("canberra-gtk-play", {"--id=dialog-error"}))
        QApplication::beep();
}
