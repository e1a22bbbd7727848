#include "info_km.h"
#include "ui_info_km.h"

#include "colours.h"
#include "dialogs.h"
#include "ean_bars.h"
#include "info_km_print.h"
#include "print_outcome.h"
#include "text.h"
#include "whole_file.h"

#include <QDesktopServices>
#include <QPainter>
#include <QPrintPreviewDialog>
#include <QPrinter>
#include <QUrl>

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

/// A picture as large as there is room for it.
class Photo : public QWidget
{
public:
    explicit Photo(QImage picture)
        : m_picture(std::move(picture))
    {
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter painter(this);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        QSize size = m_picture.size();
        if (size.width() > width() || size.height() > height())
            size.scale(this->size(), Qt::KeepAspectRatio);
        QRect place({}, size);
        place.moveCenter(rect().center());
        painter.drawImage(place, m_picture);
    }

private:
    QImage m_picture;
};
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
    connect(ui->openPage, &QPushButton::clicked, this, &TInfoKM::openPage);
    ui->pcInfo->removeTab(ui->pcInfo->indexOf(ui->tsKatalog));
    ui->pcInfo->removeTab(ui->pcInfo->indexOf(ui->tsFoto));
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
        if (line.colour && line.colour->isValid())
            format.setForeground(readable(*line.colour, ui->reKod->palette()));
        else if (line.colour)
            format.clearForeground();
        if (!ui->reKod->document()->isEmpty())
            end.insertText("\n", format);
        end.insertText(QString(line.text).replace("\r\n", "\n"), format);
    }
    // The text pushes the cursor along, and a dialog opens where the cursor is.
    ui->reKod->moveCursor(QTextCursor::Start);
}

void TInfoKM::showPage(const QString &productName, const QString &address)
{
    m_page = address;
    ui->productName->setText(productName);
    ui->pageAddress->setText(address);
    ui->pcInfo->insertTab(1, ui->tsKatalog, "Каталог ЧЗ");
}

void TInfoKM::showPhoto(const QImage &photo)
{
    ui->photoLayout->addWidget(new Photo(photo));
    ui->pcInfo->addTab(ui->tsFoto, "Фотография");
}

void TInfoKM::showOnlyPhoto(const QImage &photo)
{
    showPhoto(photo);
    ui->pcInfo->removeTab(ui->pcInfo->indexOf(ui->tsInfo));
}

void TInfoKM::openPage()
{
    if (!QDesktopServices::openUrl(QUrl(m_page)))
        showError(this, "Не удалось открыть браузер. Адрес страницы:\r\n" + m_page);
}

void TInfoKM::printReport()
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
    if (preview.exec() != QDialog::Accepted)
        return; // nothing was printed
    tellOutcome(this, printOutcome(printer));
}

void TInfoKM::saveReport()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        this,
        {.title = "Сохранить информацию", .filters = {"Текстовые файлы (*.txt)"}, .suffix = "txt"});
    if (chosen.names.isEmpty())
        return;
    const QByteArray text =
        toWindows1251(QString(ui->reKod->toPlainText() + "\n").replace("\n", "\r\n"));
    if (!writeWholeFile(chosen.names.first(), text)) {
        showError(this, "Ошибка создания файла");
        return;
    }
    Dialogs::instance().message(
        this, {.icon = QMessageBox::Information,
               .text = "Информация успешно записана в файл  " + chosen.names.first()});
}
