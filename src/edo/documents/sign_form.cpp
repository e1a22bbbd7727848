/*
 * Asks for the signer's name and, as the question demands, for his post, an entrepreneur's ОГРН or
 * nothing more. A single input field serves both post and ОГРН, and the question's field decides
 * its label, its check and how it is read. Both answer buttons lead to answer(), which closes the
 * dialog only when the input is complete and otherwise puts the focus where something is lacking.
 * Callers read signer() and ogrn() after exec().
 */
#include "sign_form.h"
#include "ui_sign_form.h"

#include "deaf_to_enter.h"
#include "dialogs.h"
#include "fields.h"
#include "person_name.h"
#include "program_state.h"
#include "text.h"

namespace
{
constexpr int ogrnDigits = 15; // of an entrepreneur

// The INN of an organisation has ten digits and that of a person twelve. Any other length counts
// as a person too, even an empty INN.
bool isPerson(const QString &inn)
{
    return inn.size() != 10;
}
} // namespace

SignQuestion::Field signerFieldOf(const UpdDocument &document)
{
    if (!document.is501() || !isPerson(document.seller.inn))
        return SignQuestion::Field::Post;
    // A seller with a 12-digit INN and an ОГРН of 15 characters is asked nothing more; with an
    // empty ОГРН he is asked for it.
    return document.seller.ogrn.size() == ogrnDigits ? SignQuestion::Field::None
                                                     : SignQuestion::Field::Ogrn;
}

UpdSigner storedSigner(const ProgramState &state)
{
    // The post is kept under the participant's INN, so each participant has his own; without an
    // INN there is no place to look it up.
    const QString &inn = state.participant.inn();
    return {inn.isEmpty() ? QString() : state.settings.ReadString(inn, "Post"),
            TSignForm::SplitFIO(state.participant.person())};
}

TSignForm::TSignForm(ProgramState &state, const SignQuestion &question, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TSignForm>())
    , m_state(state)
    , m_question(question)
{
    ui->setupUi(this);
    setWindowTitle(question.title);
    QStringList told = {question.document, state.participant.signedFor()};
    // An empty part would leave a blank line in the label.
    told.removeAll(QString());
    ui->lbDocument->setText(told.join("\r\n"));
    ui->lbDocument->setVisible(!told.isEmpty());
    const auto [post, person] = storedSigner(state);
    // Kept even when the field is hidden or asks for the ОГРН, because signer() returns it in
    // those cases too.
    m_post = post;
    ui->edFam->setText(person.surname);
    ui->edName->setText(person.name);
    ui->edOtch->setText(person.patronymic);

    const bool asksOgrn = question.field == SignQuestion::Field::Ogrn;
    ui->lbPost_OGRN->setText(asksOgrn ? u"&ОГРН ИП:"_qs : u"&Должность:"_qs);
    ui->edPost->setText(asksOgrn ? question.ogrn : m_post);
    if (asksOgrn)
        keepDigits(ui->edPost, ogrnDigits);
    ui->lbPost_OGRN->setVisible(question.field != SignQuestion::Field::None);
    ui->edPost->setVisible(question.field != SignQuestion::Field::None);

    ui->bbSave->setText(question.draft);
    ui->bbSave->setToolTip(question.draftHint);
    ui->bbSave->setVisible(!question.draft.isEmpty());
    connect(ui->bbSign, &QPushButton::clicked, this, [this] { answer(Sign); });
    connect(ui->bbSave, &QPushButton::clicked, this, [this] { answer(Draft); });
    connect(ui->BitBtn3, &QPushButton::clicked, this, &QDialog::reject);
    // A question with isSent false has to bring a draft caption, or neither answer has a button.
    ui->bbSign->setVisible(question.isSent);
    makeDeafToEnter(*this);
    (question.isSent ? ui->bbSign : ui->bbSave)->setFocus();
}

TSignForm::~TSignForm() = default;

void TSignForm::answer(Result result)
{
    if (const PersonName person = signer().person; !isWholeName(person)) {
        showMessage(this, "Укажите фамилию и имя подписанта");
        (trimmedText(person.surname).isEmpty() ? ui->edFam : ui->edName)->setFocus();
        return;
    }
    const QString typed = trimmedText(ui->edPost->text());
    if (m_question.field == SignQuestion::Field::Ogrn && typed.size() != ogrnDigits) {
        showMessage(this, "Необходимо указать ОГРН ИП (15 цифр)");
        ui->edPost->setFocus();
        return;
    }
    if (m_question.field == SignQuestion::Field::Post) {
        if (typed.isEmpty()) {
            showMessage(this, "Необходимо указать должность подписанта");
            ui->edPost->setFocus();
            return;
        }
        // Remembered for a draft as well as for a signature, since both answers pass here.
        m_post = typed;
        if (const QString inn = m_state.participant.inn(); !inn.isEmpty())
            m_state.settings.WriteString(inn, "Post", m_post);
    }
    done(result);
}

UpdSigner TSignForm::signer() const
{
    // The post comes from m_post, not from the field, which may hold an ОГРН. What was typed gets
    // there only through answer().
    return {m_post,
            {trimmedText(ui->edFam->text()), trimmedText(ui->edName->text()),
             trimmedText(ui->edOtch->text())}};
}

QString TSignForm::ogrn() const
{
    return m_question.field == SignQuestion::Field::Ogrn ? trimmedText(ui->edPost->text())
                                                         : m_question.ogrn;
}

PersonName TSignForm::SplitFIO(const QString &fullName)
{
    return splitFullName(fullName);
}
