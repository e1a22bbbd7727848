#pragma once

#include <QDialog>
#include <QPointF>
#include <QSizeF>

#include <memory>

namespace Ui
{
class ReportPreviewPage;
}

/// How a report lies on the paper. Lengths are millimetres.
struct PageSetup {
    QSizeF paper;
    QPointF shift; ///< of all that is printed, to the right and down
};

/// Asks for the paper's size, and for the shift that a printer needs to meet its labels.
class ReportPreviewPage : public QDialog
{
    Q_OBJECT

public:
    /// `usual` is what the template says.
    ReportPreviewPage(const PageSetup &present, const PageSetup &usual, QWidget *parent);
    ~ReportPreviewPage() override;

    PageSetup setup() const;

private:
    void fill(const PageSetup &setup);

    std::unique_ptr<Ui::ReportPreviewPage> ui;
};
