#pragma once

#include <QMessageBox>
#include <QString>
#include <QStringList>

#include <memory>
#include <optional>

class Settings;

/// Every message, question and file dialog of the program. Texts are shown as they are, never as
/// HTML, and boxes stand in the middle of the window that asks; that may be null.
///
/// Tests put their own object in its place, which answers and records.
class Dialogs
{
public:
    struct Message {
        QMessageBox::Icon icon = QMessageBox::NoIcon;
        QString title = {}; ///< empty: the usual one for the icon
        QString text = {};
        QMessageBox::StandardButtons buttons = QMessageBox::Ok;
        /// Captions other than the usual ones: {QMessageBox::YesToAll, "ДА для всех"}
        QList<std::pair<QMessageBox::StandardButton, QString>> captions = {};
        /// Pressed by Enter, a scanner's Enter too. When none is named, Cancel if there is one.
        QMessageBox::StandardButton defaultButton = QMessageBox::NoButton;
        /// Pressed by Esc and by closing the box. When none is named, Cancel or else No.
        QMessageBox::StandardButton escapeButton = QMessageBox::NoButton;
        /// Enter presses nothing: the question comes while codes are scanned.
        bool isDeafToEnter = false;
    };

    struct FileQuestion {
        QString title = {};
        QString folder = {};
        QString fileName = {};    ///< preset name
        QStringList filters = {}; ///< "Описание (*.csv *.txt)"
        /// Added when saving to a name typed without one: "csv". A chosen filter's own suffix, as
        /// in "Книга Excel (*.xlsx)", goes first. Empty: names stay as typed.
        QString suffix = {};
    };
    struct ChosenFiles {
        QStringList names; ///< empty when cancelled
        int filter = 0;    ///< index of the chosen filter
    };

    virtual ~Dialogs() = default;

    /// The button pressed; Cancel when the box was closed without one.
    virtual QMessageBox::StandardButton message(QWidget *asking, const Message &message);
    virtual ChosenFiles openFiles(QWidget *asking, const FileQuestion &question);
    virtual ChosenFiles openFile(QWidget *asking, const FileQuestion &question);
    /// The user has agreed to replace the file if it exists.
    virtual ChosenFiles saveFile(QWidget *asking, const FileQuestion &question);
    /// Empty when cancelled.
    virtual QString folder(QWidget *asking, const QString &title, const QString &start);
    /// Nothing when cancelled.
    virtual std::optional<QString> passPhrase(QWidget *asking, const QString &title,
                                              const QString &label);

    static Dialogs &instance();
    /// Puts another object in place and returns the one before.
    static std::unique_ptr<Dialogs> replace(std::unique_ptr<Dialogs> dialogs);
};

/// Whether the window is one that Dialogs opens, not a window of the program's own.
bool isQuestion(const QWidget *window);

/// Asks for files in the folder of the last time, which the settings keep under the key of their
/// section "Application", and keeps the new one.
Dialogs::ChosenFiles askForFile(QWidget *asking, Settings &settings, const QString &folderKey,
                                Dialogs::FileQuestion question);
Dialogs::ChosenFiles askForFiles(QWidget *asking, Settings &settings, const QString &folderKey,
                                 Dialogs::FileQuestion question);

// The common cases.
void showMessage(QWidget *asking, const QString &text);
void showError(QWidget *asking, const QString &text);
void showWarning(QWidget *asking, const QString &text);
/// OK and Cancel under a warning; true for OK. Cancel is the default.
bool confirmed(QWidget *asking, const QString &text);

/// "Сохранить", "Не сохранять" or "Отмена" before typed work would go: Save, Discard or Cancel.
QMessageBox::StandardButton askToSave(QWidget *asking, const QString &text);

/// A message box of the type with the buttons; returns the one pressed.
QMessageBox::StandardButton MessageDlgPosition(const QString &text, QMessageBox::Icon type,
                                               QMessageBox::StandardButtons buttons,
                                               QWidget *asking);
