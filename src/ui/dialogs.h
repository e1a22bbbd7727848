#pragma once

#include <QMessageBox>
#include <QString>
#include <QStringList>

#include <memory>
#include <optional>

/// Every message, question and file dialog of the program. Texts are shown as they are, never as
/// HTML, and boxes stand in the middle of the window that asks.
///
/// Tests put their own object in its place, which answers and records.
class Dialogs
{
public:
    struct Message {
        QMessageBox::Icon icon = QMessageBox::NoIcon;
        QString title;
        QString text;
        QMessageBox::StandardButtons buttons = QMessageBox::Ok;
        /// Captions other than the usual ones: {QMessageBox::YesToAll, "ДА для всех"}
        QList<std::pair<QMessageBox::StandardButton, QString>> captions = {};
        QMessageBox::StandardButton defaultButton = QMessageBox::NoButton;
    };

    struct FileQuestion {
        QString title;
        QString folder;
        QString fileName;    ///< preset name
        QStringList filters; ///< "Описание (*.csv *.txt)"
        QString suffix;      ///< added to a typed name without one, when saving
    };
    struct ChosenFiles {
        QStringList names; ///< empty when cancelled
        int filter = 0;    ///< index of the chosen filter
    };

    virtual ~Dialogs() = default;

    virtual QMessageBox::StandardButton message(QWidget *asking, const Message &message);
    virtual ChosenFiles openFiles(QWidget *asking, const FileQuestion &question);
    virtual ChosenFiles openFile(QWidget *asking, const FileQuestion &question);
    virtual ChosenFiles saveFile(QWidget *asking, const FileQuestion &question);
    virtual QString folder(QWidget *asking, const QString &title, const QString &start);
    virtual std::optional<QString> passPhrase(QWidget *asking, const QString &title,
                                              const QString &label);

    static Dialogs &instance();
    /// Puts another object in place and returns the one before.
    static std::unique_ptr<Dialogs> replace(std::unique_ptr<Dialogs> dialogs);
};

// The common cases.
void showMessage(QWidget *asking, const QString &text);
void showError(QWidget *asking, const QString &text);
void showWarning(QWidget *asking, const QString &text);
/// OK and Cancel under a warning; true for OK. Cancel is the default.
bool confirmed(QWidget *asking, const QString &text);

/// A message box of the type with the buttons; returns the one pressed.
QMessageBox::StandardButton MessageDlgPosition(const QString &text, QMessageBox::Icon type,
                                               QMessageBox::StandardButtons buttons,
                                               QWidget *asking);
