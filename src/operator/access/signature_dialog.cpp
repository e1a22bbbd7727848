/*
 * Helps to get a challenge signed elsewhere: the user copies it out, signs it, on the signing page
 * if there is one, and pastes the signature back. signingPage() chooses the address that the
 * caller hands to the dialog.
 */
#include "signature_dialog.h"
#include "ui_signature_dialog.h"

#include "colours.h"
#include "ini_file.h"

#include <QClipboard>
#include <QDesktopServices>
#include <QUrl>

QString signingPage(const IniFile &settings)
{
    // Of the maker of the signing software.
    const QString usual = "https://www.cryptopro.ru/sites/default/files/products/cades/demopage/"
                          "cades_bes_sample.html";
    const QString page = settings.ReadString("Hosts", "SigningPage", usual).trimmed();
    const QUrl url(page, QUrl::StrictMode);
    const bool isSafe = (url.scheme() == "https" && !url.host().isEmpty()) ||
                        (url.scheme() == "http" && url.host() == "127.0.0.1");
    return page.isEmpty() || isSafe ? page : usual;
}

TTokanCRPTForm::TTokanCRPTForm(const QString &challenge, const QString &signingPage,
                               QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TTokanCRPTForm>())
{
    ui->setupUi(this);
    setTone(ui->lbWhere, Tone::Bad);
    ui->edStr->setText(challenge);
    // setText() leaves the cursor at the end, and a long challenge would show its tail.
    ui->edStr->setCursorPosition(0);
    // The label shows the host alone, the tooltip the full address. Both values go into one arg()
    // call, so a "%2" inside the address isn't taken for a placeholder.
    ui->Label3->setText(
        QString("<a href=\"%1\">%2</a>")
            .arg(signingPage.toHtmlEscaped(), QUrl(signingPage).host().toHtmlEscaped()));
    ui->Label3->setToolTip(signingPage);
    ui->Label3->setHidden(signingPage.isEmpty());
    ui->SpeedButton2->setHidden(signingPage.isEmpty());
    ui->SpeedButton4->setEnabled(false);

    connect(ui->SpeedButton1, &QPushButton::clicked, this,
            [this] { QGuiApplication::clipboard()->setText(ui->edStr->text()); });
    // The address is captured by value, as the constructor's parameter may be gone by the time of
    // the click.
    connect(ui->SpeedButton2, &QPushButton::clicked, this,
            [signingPage] { QDesktopServices::openUrl(QUrl(signingPage)); });
    connect(ui->SpeedButton3, &QPushButton::clicked, this, &TTokanCRPTForm::SpeedButton3Click);
    connect(ui->SpeedButton4, &QPushButton::clicked, this, &TTokanCRPTForm::SpeedButton4Click);
    // Keeps a blank text from being taken as a signature.
    connect(ui->Memo1, &QPlainTextEdit::textChanged, this, [this] {
        ui->SpeedButton4->setEnabled(!ui->Memo1->toPlainText().trimmed().isEmpty());
    });
}

TTokanCRPTForm::~TTokanCRPTForm() = default;

void TTokanCRPTForm::paste()
{
    const QString text = QGuiApplication::clipboard()->text();
    // A clipboard without text, such as a picture, leaves what was pasted before.
    if (!text.isEmpty())
        ui->Memo1->setPlainText(text);
}

void TTokanCRPTForm::takeSignature()
{
    // A signature broken into lines is joined without blanks: "AB", line break, "CD" becomes
    // "ABCD".
    m_signature = ui->Memo1->toPlainText().remove(u'\r').remove(u'\n').trimmed();
    accept();
}
