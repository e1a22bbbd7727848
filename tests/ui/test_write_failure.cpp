/*
 * Checks that failed writes are told by dialog once per folder, not per file: four calls meet two
 * scripted answers.
 */
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "tray.h"
#include "write_failure.h"

#include <QSignalSpy>

class TestWriteFailure : public QObject
{
    Q_OBJECT

private slots:
    /// The program writes its settings many times a minute.
    void aFolderIsToldOnce()
    {
        const QTemporaryDir folder;
        const QSignalSpy notices(&Tray::instance(), &Tray::noticed);
        const ScriptedDialogs dialogs(
            {{"Не удалось записать файл " + folder.filePath("Gondavel.ini"), QMessageBox::Ok},
             {"Такой папки нет", QMessageBox::Ok}});
        tellWriteFailure(nullptr, folder.filePath("Gondavel.ini"));
        tellWriteFailure(nullptr, folder.filePath("Gondavel.ini"));
        // A different file in the folder already told about, so no further dialog is scripted.
        tellWriteFailure(nullptr, folder.filePath("Gondavel.key"));
        // stick/KIZ was never created, so this new folder gets the second text.
        tellWriteFailure(nullptr, folder.filePath("stick/KIZ/a.csv"));
        QCOMPARE(notices.size(), 0);
    }
};

REGISTER_TEST(TestWriteFailure)
#include "test_write_failure.moc"
