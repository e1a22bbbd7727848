/*
 * Declares the preview window, which keeps the report it was given apart from the one on view, so
 * that each page setup starts afresh.
 */
#pragma once

#include "report_output.h"
#include "report_preview_page.h"

#include <QDialog>

#include <memory>

class ReportPreviewPages;

namespace Ui
{
class ReportPreview;
}

class ReportPreview : public QDialog
{
    Q_OBJECT

public:
    ReportPreview(const PreparedReport &report, const PdfOptions &pdf, const PrintListener &printed,
                  QWidget *parent = nullptr);
    ~ReportPreview() override;

protected:
    void showEvent(QShowEvent *event) override;

private:
    void connectActions();
    void showZoom();
    void showPage();
    void zoomStep(int direction);

    void print();
    void savePdf();
    void setUpPage();

    std::unique_ptr<Ui::ReportPreview> ui;
    // Deleted by Qt as a child of this window.
    ReportPreviewPages *m_pages;
    PreparedReport m_prepared; ///< as the template lays it out
    // Its paper is invalid until a setup is accepted.
    PageSetup m_setup;
    // The printer changes with each accepted print dialog.
    PdfOptions m_pdf;
    PrintListener m_printed;
};
