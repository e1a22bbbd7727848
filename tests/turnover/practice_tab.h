#pragma once

#include "scripted_dialogs.h"
#include "sending_company.h"

#include <QPushButton>

/// A company with one of its document tabs, which tests use like a person.
template <typename Tab>
struct PracticeTab : SendingCompany {
    void loadCodes(const QStringList &statuses)
    {
        m_codes = SendingCompany::loadCodes(statuses);
        tab.showAvailability(CanSend);
    }
    /// What the operator has of the loaded codes by now.
    QStringList statuses() const
    {
        QStringList found;
        for (const QString &code : m_codes)
            found << status(code);
        return found;
    }
    /// The last document that came in; empty when there is none.
    KeptDocument lastDocument() const
    {
        const QList<KeptDocument> all = stand.monitoring.documents();
        return all.isEmpty() ? KeptDocument{} : all.last();
    }

    template <typename T = QWidget>
    T *control(const QString &name)
    {
        return tab.template findChild<T *>(name);
    }
    void press(const QString &button) { control<QPushButton>(button)->click(); }

    Tab tab{*this};

private:
    QStringList m_codes;
};

// The questions before and after a document that goes well.
inline const ScriptedDialogs::Answer Sends = {"Вы уверены, что хотите отправить документ",
                                              QMessageBox::Ok};
inline const ScriptedDialogs::Answer Created = {"успешно создан", QMessageBox::Cancel};
