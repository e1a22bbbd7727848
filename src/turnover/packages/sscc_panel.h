#pragma once

#include "document_tab.h"
#include "sscc.h"

#include <memory>
#include <optional>

namespace Ui
{
class SsccPanel;
}

/// Numbers transport packages: the company's parameters, and many SSCC codes at once for the code
/// table.
class SsccPanel : public QWidget
{
    Q_OBJECT

public:
    explicit SsccPanel(const DocumentParts &parts, QWidget *parent = nullptr);
    ~SsccPanel() override;

    void showAvailability(const Availability &available);

    /// Shows everything, with the parameters that the company has stored.
    void open();
    bool showsParameters() const;

    /// The company's next code. When its parameters are missing the panel opens to ask for them.
    std::optional<QString> nextCode();

signals:
    void generated(const QString &lastCode);
    void divided(); ///< the code table holds packages with their contents now
    void labelsWanted(const QStringList &codes); ///< one for each SSCC
    void labelTaskWanted(); ///< labels for the packages and for what is in them

private:
    void btnSaveSSCCClick();
    void sbGenerateClick();
    void sbCheckSSCCClick();
    void sbPrintAllSSCCClick();
    void bDivSSccClick();
    void sbSaveSsccExcelClick();

    void loadNumbering();
    void showNumbering(const SsccNumbering &numbering);
    void offerNumber(int next);
    void companyChanged(const QString &before);
    bool checkGCP();
    bool checkNumbering();
    SsccNumbering typedNumbering() const;
    std::optional<int> takeNumbers(const SsccNumbering &wanted, int count);
    void saveCodes();
    void showPrintCaption(bool asTask);

    std::unique_ptr<Ui::SsccPanel> ui;
    const DocumentParts m_parts;
    ProgramState &m_state;
    bool m_printsTask = false; ///< the packages have been saved: the button prepares all labels
    int m_offered = 1;         ///< the number that was shown last as the next one
    QHash<QString, SsccNumbering> m_aside; ///< what companies have typed that come back, by INN
};
