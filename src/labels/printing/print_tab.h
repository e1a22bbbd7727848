#pragma once

#include "document_tab.h"
#include "label_layouts.h"
#include "label_source.h"

#include <functional>
#include <memory>

class PreparedReport;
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
    /// `mayPrint` is asked before the whole table is printed.
    PrintTab(const DocumentParts &parts, std::function<bool()> mayPrint, QWidget *parent = nullptr);
    ~PrintTab() override;

    void showAvailability(const Availability &available) override;
    void activated() override;

    /// Labels for all codes of the table.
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
    void listTemplates();
    void cbRazmChange();
    void cbNomClick();
    void cbViewClick();
    void edFirstNMBExit();
    void tableLoaded();
    void showRange();
    void participantChanged();
    void offerEan();

    void sbPrintPdfClick();
    void sbEdTiketClick();
    void sbEANParamClick();

    bool hasEanSettings() const;
    /// For a user's template or the chosen built-in layout.
    LabelOptions options(bool isTemplate) const;
    LabelSource tableLabels() const;
    std::optional<PreparedReport> prepare(LabelSource &source);
    QString pageRange(int pageCount) const;
    /// In the preview or at once, as the fields say. Without pages named, those of the fields.
    void print(LabelSource source, const QString &pages);
    std::function<void(const PrintedReport &)> listener(const LabelSource &source,
                                                        const QString &layout);
    /// Prints have used up the numbers before this one.
    void keepEan(const std::optional<QString> &next);

    std::unique_ptr<Ui::PrintTab> ui;
    LabelLayouts m_layouts;
    std::function<bool()> m_mayPrint;
    LabelEan m_ean; // its number is the one that was offered last
    QString m_eanSection;
    int m_codeCount = 0; // that the range of pages goes by
};
