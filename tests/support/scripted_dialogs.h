#pragma once

#include "dialogs.h"

#include <QList>

#include <source_location>

/// Answers the program's questions in a test, in the order of the script:
///
///     ScriptedDialogs dialogs({{"Удалить повторы", QMessageBox::Ok},
///                              {"Сохранить коды", QStringList(path)}});
///
/// The test fails when a box appears that the script does not expect there, and when an expected
/// one has not appeared by the end of the object's life. Without a script none may appear.
class ScriptedDialogs
{
public:
    struct Answer {
        /// To a message that contains the text.
        Answer(const QString &textPart, QMessageBox::StandardButton pressed)
            : expected(textPart)
            , button(pressed)
        {
        }
        /// To a file or folder dialog, or the question for a pass phrase, whose title contains the
        /// text. No entries: cancelled.
        Answer(const QString &titlePart, const QStringList &given, int chosenFilter = 0)
            : expected(titlePart)
            , entries(given)
            , filter(chosenFilter)
        {
        }

        QString expected;
        QMessageBox::StandardButton button = QMessageBox::NoButton;
        QStringList entries;
        int filter = 0;
    };

    explicit ScriptedDialogs(const QList<Answer> &script = {},
                             std::source_location where = std::source_location::current());
    ~ScriptedDialogs();
    ScriptedDialogs(const ScriptedDialogs &) = delete;
    ScriptedDialogs &operator=(const ScriptedDialogs &) = delete;

    /// What has been asked so far, word for word.
    const QList<Dialogs::Message> &messages() const;
    const QList<Dialogs::FileQuestion> &fileQuestions() const;

private:
    class Script;
    Script *m_script; ///< owned by Dialogs while in place
    std::unique_ptr<Dialogs> m_before;
};
