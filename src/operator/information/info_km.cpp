#include "info_km.h"
#include "ui_info_km.h"

#include "dialogs.h"
#include "ean_bars.h"
#include "info_km_print.h"
#include "text.h"

#include <QPainter>
#include <QPrintPreviewDialog>
#include <QPrinter>
#include <QSaveFile>

namespace
{
template <typename Draw>
void showPicture(QLabel *label, QSize size, Draw draw)
{
    QPixmap picture(size * label->devicePixelRatioF());
    picture.setDevicePixelRatio(label->devicePixelRatioF());
    picture.fill(Qt::white);
    QPainter painter(&picture);
    draw(painter, QRectF({}, size));
    painter.end();
    label->setPixmap(picture);
}
} // namespace

TInfoKM::TInfoKM(QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TInfoKM>())
{
    ui->setupUi(this);
    QFont font("Courier New", 12);
    font.setStyleHint(QFont::Monospace); // the report's columns stand by it
    ui->reKod->setFont(font);
    ui->reKod->addActions({ui->selectAll, ui->copy});
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TInfoKM::SpeedButton1Click);
    connect(ui->SpeedButton3, &QPushButton::clicked, this, &TInfoKM::SpeedButton3Click);
    showPictures({}, {});
}

TInfoKM::~TInfoKM() = default;

void TInfoKM::showPictures(const DataMatrix &symbol, const QString &ean)
{
    m_symbol = symbol;
    m_ean = ean;
    ui->imgBarcode->setVisible(!symbol.isEmpty());
    ui->imgEan13->setVisible(isEan13(ean));
    ui->Panel2->setVisible(!symbol.isEmpty() || isEan13(ean));
    showPicture(ui->imgBarcode, {154, 154}, [&](QPainter &painter, const QRectF &area) {
        drawDataMatrix(painter, area, symbol, 1);
    });
    showPicture(ui->imgEan13, {154, 76},
                [&](QPainter &painter, const QRectF &area) { drawEan13(painter, area, ean); });
}

void TInfoKM::addReport(const TextReport &report)
{
    QTextCursor end(ui->reKod->document());
    end.movePosition(QTextCursor::End);
    QTextCharFormat format = end.charFormat(); // colours last beyond the report
    for (const ReportLine &line : report) {
        if (line.colour)
            format.setForeground(*line.colour);
        if (!ui->reKod->document()->isEmpty())
            end.insertText("\n", format);
        end.insertText(QString(line.text).replace("\r\n", "\n"), format);
    }
}

void TInfoKM::SpeedButton1Click()
{
    QPrinter printer(QPrinter::HighResolution);
    printer.setDocName(windowTitle());
    printer.setPageLayout(QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Portrait,
                                      QMarginsF(10, 10, 10, 20), QPageLayout::Millimeter));
    QPrintPreviewDialog preview(&printer, this);
    preview.setWindowTitle(windowTitle());
    connect(&preview, &QPrintPreviewDialog::paintRequested, this, [this](QPrinter *pages) {
        printInformation(*pages, ui->reKod->toPlainText(), m_symbol, m_ean);
    });
    preview.exec();
}

void TInfoKM::SpeedButton3Click()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        this,
        {.title = "Сохранить информацию", .filters = {"Текстовые файлы (*.txt)"}, .suffix = "txt"});
    if (chosen.names.isEmpty())
        return;
    QSaveFile file(chosen.names.first());
    const QByteArray text =
        toWindows1251(QString(ui->reKod->toPlainText() + "\n").replace("\n", "\r\n"));
    if (!file.open(QIODevice::WriteOnly) || file.write(text) != text.size() || !file.commit()) {
        showError(this, "Ошибка создания файла");
        return;
    }
    Dialogs::instance().message(
        this, {.icon = QMessageBox::Information,
               .text = "Информация успешно записана в файл  " + chosen.names.first()});
}
