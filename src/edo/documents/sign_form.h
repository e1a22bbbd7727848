#pragma once

#include "upd_document.h"

#include <QDialog>

#include <memory>

struct ProgramState;

namespace Ui
{
class TSignForm;
}

/// What the dialog of the signer asks besides his name.
struct SignQuestion {
    enum class Field { Post, Ogrn, None };

    QString title = QStringLiteral("Подписание документа ЭДО");
    QString document = {}; ///< what is signed, in one line
    Field field = Field::Post;
    QString ogrn = {}; ///< as far as known
    /// The button beside "Подписать и отправить"; none when it has no caption.
    QString draft = {};
    QString draftHint = {};
    bool isSent = true; ///< else there is only the button of the draft
};

/// What has to be asked before this document can be written.
SignQuestion::Field signerFieldOf(const UpdDocument &document);

/// Who has signed the last time.
UpdSigner storedSigner(const ProgramState &state);

/// Asks who signs. Whatever exec() returns besides Sign and Draft means that the user has
/// thought better of it.
class TSignForm : public QDialog
{
    Q_OBJECT

public:
    enum Result { Sign = QDialog::Accepted, Draft = 5 };

    TSignForm(ProgramState &state, const SignQuestion &question, QWidget *parent);
    ~TSignForm() override;

    UpdSigner signer() const;
    QString ogrn() const;

    /// Surname, name and patronymic; a single word is the name.
    static PersonName SplitFIO(const QString &fullName);

private:
    void answer(Result result);

    std::unique_ptr<Ui::TSignForm> ui;
    ProgramState &m_state;
    const SignQuestion m_question;
    QString m_post; ///< as kept in the settings
};
