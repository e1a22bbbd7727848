#include "about_box.h"
#include "ui_about_box.h"

#include "hosts.h"
#include "ini_file.h"
#include "link_label.h"

#include <QIcon>

TAboutBox::TAboutBox(const IniFile &settings, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TAboutBox>())
{
    ui->setupUi(this);
    ui->picture->setPixmap(QIcon(":/icons/app.svg").pixmap(64));

    const QString site = serviceUrl(settings, Service::Maker, "/");
    ui->Label2->setVisible(!site.isEmpty());
    showLink(ui->Label2, "Сайт программы", site);

    const QString mail = settings.ReadString("Maker", "Mail").trimmed();
    ui->lbMail->setVisible(!mail.isEmpty());
    showLink(ui->lbMail, mail, "mailto:" + mail + "?subject=Gondavel");
}

TAboutBox::~TAboutBox() = default;
