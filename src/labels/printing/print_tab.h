#pragma once

#include "document_tab.h"
#include "label_layouts.h"
#include "label_source.h"

#include <functional>
#include <memory>

class ClaimedEans;
class LabelRange;
class OfferedEan;
class PreparedReport;
struct PrintOrigin;
struct PrintedReport;

namespace Ui
{
class PrintTab;
}

/// "Печать кодов": labels for the codes of the table.
class PrintTab : public DocumentTab
{
    Q_OBJECT

public:
    using MayPrint = std::function<bool(CodeTable::RowRange rows)>;

    /// `mayPrint` is asked before rows of the table are printed.
    PrintTab(const DocumentParts &parts, MayPrint mayPrint, QWidget *parent = nullptr);
    ~PrintTab() override;

    void showAvailability(const Availability &available) override;
    void activated() override;

    /// Labels for the codes of the table.
    void sbPrintCsvClick();
    /// One label, for a row of the table.
    void printRow(int row);
    /// PDF files for a folder of code files.
    void printPdfFiles();

    enum class SsccSymbol { Gs1, Plain };
    /// Shows labels for packages, each SSCC with 18 or 20 digits.
    void showSsccLabels(const QStringList &codes, SsccSymbol symbol);

    void SavePrintSettings();

signals:
    /// Codes to print are to be opened.
    void codeFilesWanted();

private:
    void restoreSettings();
    void listPrinters();
    /// Looks for templates, and chooses the layout with this key; without one, that of before.
    void listTemplates(QString key = {});
    void cbRazmChange();
    void cbNomClick();
    void cbViewClick();

    void sbPrintPdfClick();
    void sbEdTiketClick();
    void sbEANParamClick();

    bool hasEanSettings() const;
    /// Nothing, after a message, when there is nothing that may be printed.
    std::optional<CodeTable::RowRange> rowsToPrint();
    /// For a user's template or the chosen built-in layout.
    LabelOptions options(bool isTemplate = false) const;
    std::optional<PreparedReport> prepare(LabelSource &source, const ClaimedEans &eans);
    /// In the preview or at once, as the box says. `done` is told when labels went out.
    void print(CodeTable::RowRange rows, const QString &numbers, const std::function<void()> &done);
    std::function<void(const PrintedReport &)> listener(const PrintOrigin &origin,
                                                        const std::function<void()> &done);

    std::unique_ptr<Ui::PrintTab> ui;
    LabelLayouts m_layouts;
    MayPrint m_mayPrint;
    OfferedEan *m_ean = nullptr;
    LabelRange *m_range = nullptr;
    bool m_isStarting = true; // until the templates have been listed
};
