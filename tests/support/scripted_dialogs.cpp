#include "scripted_dialogs.h"

#include <QTest>

class ScriptedDialogs::Script : public Dialogs
{
public:
    Script(const QList<Answer> &script, std::source_location where)
        : answers(script)
        , m_where(where)
    {
    }

    QMessageBox::StandardButton message(QWidget *, const Message &message) override
    {
        messages.append(message);
        const Answer answer = next(message.text, true);
        if (answer.button != QMessageBox::NoButton && !(message.buttons & answer.button))
            fail("No such button under: " + message.text);
        return answer.button != QMessageBox::NoButton ? answer.button : QMessageBox::Cancel;
    }
    ChosenFiles openFiles(QWidget *, const FileQuestion &question) override
    {
        return files(question);
    }
    ChosenFiles openFile(QWidget *, const FileQuestion &question) override
    {
        return files(question);
    }
    ChosenFiles saveFile(QWidget *, const FileQuestion &question) override
    {
        return files(question);
    }
    QString folder(QWidget *, const QString &title, const QString &start) override
    {
        return files({.title = title, .folder = start}).names.value(0);
    }
    std::optional<QString> passPhrase(QWidget *, const QString &title, const QString &) override
    {
        const QStringList entries = next(title, false).entries;
        return entries.isEmpty() ? std::nullopt : std::optional(entries.first());
    }

    void fail(const QString &reason) const
    {
        QTest::qFail(qUtf8Printable(reason), m_where.file_name(), int(m_where.line()));
    }

    QList<Answer> answers;
    QList<Message> messages;
    QList<FileQuestion> fileQuestions;

private:
    ChosenFiles files(const FileQuestion &question)
    {
        fileQuestions.append(question);
        const Answer answer = next(question.title, false);
        return {answer.entries, answer.filter};
    }

    Answer next(const QString &asked, bool isMessage)
    {
        const Answer cancelled("", QStringList());
        if (answers.isEmpty()) {
            fail("Unexpected: " + asked);
            return cancelled;
        }
        const Answer answer = answers.first();
        if (!asked.contains(answer.expected) ||
            isMessage != (answer.button != QMessageBox::NoButton)) {
            fail("Expected \"" + answer.expected + "\", but asked was: " + asked);
            return cancelled;
        }
        answers.removeFirst();
        return answer;
    }

    std::source_location m_where;
};

ScriptedDialogs::ScriptedDialogs(const QList<Answer> &script, std::source_location where)
    : m_script(new Script(script, where))
    , m_before(Dialogs::replace(std::unique_ptr<Dialogs>(m_script)))
{
}

ScriptedDialogs::~ScriptedDialogs()
{
    for (const Answer &answer : std::as_const(m_script->answers))
        m_script->fail("Never asked: " + answer.expected);
    Dialogs::replace(std::move(m_before));
}

const QList<Dialogs::Message> &ScriptedDialogs::messages() const
{
    return m_script->messages;
}

const QList<Dialogs::FileQuestion> &ScriptedDialogs::fileQuestions() const
{
    return m_script->fileQuestions;
}
