#pragma once

#include "document_tab.h"
#include "label_layouts.h"
#include "label_source.h"

#include <functional>
#include <memory>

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

private:
    void restoreSettings();
    void listPrinters();
    /// Looks for templates, and chooses the layout with this key; without one, that of before.
    void listTemplates(QString key = {});
    void cbRazmChange();
    void cbNomClick();
    void cbViewClick();
    void edFirstNMBExit();

    // The range that is printed without a preview, by the numbers that the table shows.
    void connectRange();
    void tableLoaded();
    void offerRange();
    /// Nothing, after a message, when there is nothing to print.
    std::optional<CodeTable::RowRange> chosenRows();
    QString numbersOf(CodeTable::RowRange rows) const;
    void rowsPrinted();

    void participantChanged();
    void offerEan();

    void sbPrintPdfClick();
    void sbEdTiketClick();
    void sbEANParamClick();

    bool hasEanSettings() const;
    /// For a user's template or the chosen built-in layout.
    LabelOptions options(bool isTemplate = false) const;
    std::optional<PreparedReport> prepare(LabelSource &source);
    /// In the preview or at once, as the box says. `done` is told when labels went out.
    void print(LabelSource source, const QString &numbers, const std::function<void()> &done);
    std::function<void(const PrintedReport &)> listener(const LabelSource &source,
                                                        const PrintOrigin &origin,
                                                        const std::function<void()> &done);
    /// Prints have used up the numbers before this one.
    void keepEan(const std::optional<QString> &next);

    std::unique_ptr<Ui::PrintTab> ui;
    LabelLayouts m_layouts;
    MayPrint m_mayPrint;
    LabelEan m_ean; // its number is the one that was offered last
    QString m_eanSection;
    bool m_isStarting = true; // until the templates have been listed

    bool m_isOffering = false;   // and nobody types
    bool m_isRangeTyped = false; // since the codes were loaded
    bool m_wasPrinted = false;   // the same
    bool m_isRenumbered = false; // since the user printed, or typed the range
};
