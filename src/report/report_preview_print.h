#pragma once

#include <QDialog>

#include <memory>

namespace Ui
{
class ReportPreviewPrint;
}

/// Asks for the printer, the pages and the number of copies.
class ReportPreviewPrint : public QDialog
{
    Q_OBJECT

public:
    /// The system's usual printer is chosen where there is none of this name.
    /// Pages go by the numbers that the report gives them.
    ReportPreviewPrint(int currentPage, int firstPage, int lastPage, const QString &printer,
                       QWidget *parent);
    ~ReportPreviewPrint() override;

    QString printer() const;
    int copies() const;
    /// As typed; empty for all pages.
    QString pageRange() const;

private:
    QString example() const; ///< of a range
    void choose();

    std::unique_ptr<Ui::ReportPreviewPrint> ui;
    int m_currentPage;
    int m_firstPage;
    int m_lastPage;
};
