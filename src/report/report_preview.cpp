/*
 * Runs the preview window, which ties actions, zoom list and page box to the view that draws the
 * pages. Zoom and current page live in the view: the controls ask it for a change and are set
 * again from its zoomChanged and pageChanged signals. Printing and saving take the report that the
 * view holds, so they follow the page setup, while each new setup starts from the report as it was
 * handed over.
 */
#include "report_preview.h"
#include "ui_report_preview.h"

#include "cover_window.h"
#include "file_name.h"
#include "report_preview_pages.h"
#include "report_preview_print.h"

#include <QShowEvent>

#include <cmath>

namespace
{
constexpr int previewZooms[] = {25, 50, 75, 100, 150, 200, 300, 400, 600, 1000};
constexpr double largestFirstZoom = 2; // more would only blur the eye

using Fit = ReportPreviewPages::Fit;
} // namespace

ReportPreview::ReportPreview(const PreparedReport &report, const PdfOptions &pdf,
                             const PrintListener &printed, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::ReportPreview>())
    , m_pages(new ReportPreviewPages(report, this))
    , m_prepared(report)
    , m_pdf(pdf)
    , m_printed(printed)
{
    // Registers the icons before setupUi() builds the actions that may show them; in a static
    // library the linker can otherwise drop them.
    Q_INIT_RESOURCE(report_designer_icons);
    ui->setupUi(this);
    coverWindow(*this, parent);
    setWindowFlags(Qt::Window | Qt::WindowTitleHint | Qt::WindowSystemMenuHint |
                   Qt::WindowMinMaxButtonsHint | Qt::WindowCloseButtonHint);
    if (!pdf.title.isEmpty())
        setWindowTitle("Просмотр - " + pdf.title);
    ui->lWindow->addWidget(m_pages, 1);
    // The two fits must stay at index 0 and 1, as connectActions() and showZoom() count on it.
    // They carry no data, unlike the fixed zooms after them.
    ui->cbZoom->addItem("Вся страница");
    ui->cbZoom->addItem("По ширине");
    for (const int zoom : previewZooms)
        ui->cbZoom->addItem(QString("%1 %").arg(zoom), zoom);
    ui->cbZoom->addItem("100 %"); // any other zoom shows here
    // Keeps the range valid if the last page's number lies below the first's.
    ui->sbPage->setRange(report.firstPage(), qMax(report.firstPage(), report.lastPage()));
    ui->lbPageCount->setText(QString("из %1").arg(report.lastPage()));
    for (QAction *action : {ui->acPrint, ui->acPdf, ui->acPage})
        action->setEnabled(report.pageCount() > 0);
    // Connected after the controls are filled, so that filling them does not call into the view;
    // showPage() then sets them once by hand.
    connectActions();
    showPage();
    m_pages->setFocus();
}

// Defined here, where the type behind the unique_ptr is complete.
ReportPreview::~ReportPreview() = default;

void ReportPreview::connectActions()
{
    connect(ui->acPrint, &QAction::triggered, this, &ReportPreview::print);
    connect(ui->acPdf, &QAction::triggered, this, &ReportPreview::savePdf);
    connect(ui->acPage, &QAction::triggered, this, &ReportPreview::setUpPage);

    connect(m_pages, &ReportPreviewPages::zoomChanged, this, &ReportPreview::showZoom);
    connect(ui->acFitPage, &QAction::triggered, this, [this] { m_pages->setFit(Fit::Page); });
    connect(ui->acFitWidth, &QAction::triggered, this, [this] { m_pages->setFit(Fit::Width); });
    connect(ui->acZoomIn, &QAction::triggered, this, [this] { zoomStep(1); });
    connect(ui->acZoomOut, &QAction::triggered, this, [this] { zoomStep(-1); });
    // activated comes only from the user's choice, so showZoom() can set the index without ending
    // up here. The last entry has no data, and choosing it leaves the zoom as it is.
    connect(ui->cbZoom, &QComboBox::activated, this, [this](int index) {
        if (index < 2)
            m_pages->setFit(index == 0 ? Fit::Page : Fit::Width);
        else if (ui->cbZoom->currentData().isValid())
            m_pages->setZoom(ui->cbZoom->currentData().toInt() / 100.0);
        m_pages->setFocus();
    });

    connect(m_pages, &ReportPreviewPages::pageChanged, this, &ReportPreview::showPage);
    connect(ui->sbPage, &QSpinBox::valueChanged, m_pages, &ReportPreviewPages::showPage);
    connect(ui->acFirst, &QAction::triggered, this,
            [this] { m_pages->showPage(m_pages->report().firstPage()); });
    connect(ui->acPrevious, &QAction::triggered, this,
            [this] { m_pages->showPage(m_pages->page() - 1); });
    connect(ui->acNext, &QAction::triggered, this,
            [this] { m_pages->showPage(m_pages->page() + 1); });
    connect(ui->acLast, &QAction::triggered, this,
            [this] { m_pages->showPage(m_pages->report().lastPage()); });
}

/// A label is shown large enough to be read, a sheet whole.
void ReportPreview::showEvent(QShowEvent *event)
{
    QDialog::showEvent(event);
    // A spontaneous event comes from the window system, for instance after minimising, and must
    // not undo the zoom the user chose.
    if (event->spontaneous())
        return;
    // Fitting needs the real size of the view, which is not settled in the constructor. A small
    // label that would fit at 500 % is set to 200 %; this also ends the fit, so resizing keeps
    // that zoom.
    m_pages->setFit(Fit::Page);
    if (m_pages->zoom() > largestFirstZoom)
        m_pages->setZoom(largestFirstZoom);
}

void ReportPreview::showZoom()
{
    const int zoom = int(std::lround(m_pages->zoom() * 100));
    const int last = ui->cbZoom->count() - 1;
    int index = m_pages->fit() == Fit::Page ? 0 : 1;
    // A zoom outside the list, say 120 after turning the wheel, is not found. The index is then -1
    // and the last entry, renamed to "120 %", is selected.
    if (m_pages->fit() == Fit::None)
        index = ui->cbZoom->findData(zoom);
    ui->cbZoom->setItemText(last, QString("%1 %").arg(zoom));
    ui->cbZoom->setCurrentIndex(index < 0 ? last : index);
}

void ReportPreview::zoomStep(int direction)
{
    const int zoom = int(std::lround(m_pages->zoom() * 100));
    // Starts from the far end of the list and closes in on the present zoom. From 120 upwards,
    // next falls from 1000 to 150; downwards it rises from 25 to 100. At 1000 a further step up
    // stays at 1000.
    int next = direction > 0 ? *(std::end(previewZooms) - 1) : previewZooms[0];
    for (const int each : previewZooms) {
        if (direction > 0 ? each > zoom && each < next : each < zoom && each > next)
            next = each;
    }
    m_pages->setZoom(next / 100.0);
}

void ReportPreview::showPage()
{
    const int page = m_pages->page();
    // Without this the box would call the view's showPage(), and scrolling by hand would make the
    // view jump to the page just reached.
    const QSignalBlocker blocker(ui->sbPage);
    ui->sbPage->setValue(page);
    const PreparedReport &report = m_pages->report();
    // These are the report's own page numbers, which need not begin at 1.
    ui->acFirst->setEnabled(page > report.firstPage());
    ui->acPrevious->setEnabled(page > report.firstPage());
    ui->acNext->setEnabled(page < report.lastPage());
    ui->acLast->setEnabled(page < report.lastPage());
}

void ReportPreview::print()
{
    const PreparedReport &report = m_pages->report();
    ReportPreviewPrint dialog(m_pages->page(), report.firstPage(), report.lastPage(), m_pdf.printer,
                              this);
    if (dialog.exec() != QDialog::Accepted)
        return;
    // Remembered for the next print dialog of this preview, whether or not the printing succeeds.
    m_pdf.printer = dialog.printer();
    printReport(this, report, dialog.printer(), dialog.pageRange(), dialog.copies(), m_printed);
}

void ReportPreview::savePdf()
{
    // A copy, so that clearing the range leaves m_pdf as it was given.
    PdfOptions options = m_pdf;
    options.pageRange.clear(); // all that is shown
    const QString name = m_pdf.title.isEmpty() ? QString("Этикетки") : m_pdf.title;
    saveReportPdfAs(this, m_pages->report(),
                    {.title = "Сохранение в PDF", .fileName = checkedFileName(name)}, options);
}

/// Holds for what is printed and saved from here, until the preview is closed.
void ReportPreview::setUpPage()
{
    // Taken from the untouched report, so that a reset leads back to the template's paper without
    // a shift. Page 0 exists, because the action is disabled for an empty report.
    const PageSetup usual{m_prepared.pageSize(0), {}};
    // The paper of m_setup is invalid until a setup has been accepted, as a default QSizeF is
    // negative.
    ReportPreviewPage dialog(m_setup.paper.isValid() ? m_setup : usual, usual, this);
    if (dialog.exec() != QDialog::Accepted)
        return;
    m_setup = dialog.setup();
    // Applied to m_prepared and not to the report on view, or shifts would add up: 2 mm and later
    // 3 mm must give 3, not 5.
    m_pages->setReport(m_prepared.onPaper(m_setup.paper, m_setup.shift));
}

void showReportPreview(QWidget *parent, const PreparedReport &report, const PdfOptions &pdf,
                       const PrintListener &printed)
{
    ReportPreview preview(report, pdf, printed, parent);
    preview.exec();
}
