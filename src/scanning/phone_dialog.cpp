#include "phone_dialog.h"
#include "ui_phone_dialog.h"

#include "connection_code.h"
#include "dialogs.h"
#include "hosts.h"
#include "phone_typing.h"
#include "scan_queue.h"
#include "settings.h"

#include <QPainter>

TAndroidFRM::TAndroidFRM(const QString &connectionText, const Settings &settings, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TAndroidFRM>())
{
    ui->setupUi(this);
    ScanQueue::allowWhileOpen(this);
    const QSize size = ui->pbPreview->minimumSize();
    QPixmap picture(size * devicePixelRatioF());
    picture.setDevicePixelRatio(devicePixelRatioF());
    QPainter painter(&picture);
    PaintQRMatrix(painter, QRect({}, size), MakeQR(connectionText));
    painter.end();
    ui->pbPreview->setPixmap(picture);

    const QString site = serviceUrl(settings, Service::Maker, {});
    if (!site.isEmpty())
        ui->Label2->setText("<a href=\"" + site.toHtmlEscaped() + "\">Dorvalise+</a>");
    connect(ui->cbServer, &QCheckBox::clicked, this, &TAndroidFRM::cbServerClick);
    connect(ui->BitBtn1, &QPushButton::clicked, this, &QDialog::accept);
    connect(ui->BitBtn2, &QPushButton::clicked, this, &QDialog::reject);
}

TAndroidFRM::~TAndroidFRM() = default;

bool TAndroidFRM::isKeyboardWanted() const
{
    return ui->cbServer->isChecked();
}

void TAndroidFRM::cbServerClick()
{
    if (!ui->cbServer->isChecked() || canTypeIntoPrograms())
        return;
    ui->cbServer->setChecked(false);
    showWarning(this, "Передавать коды в другие программы можно только в сеансе X11. Этот сеанс "
                      "рабочего стола такого не позволяет");
}
