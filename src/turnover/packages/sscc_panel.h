#pragma once

#include "document_tab.h"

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
    explicit SsccPanel(ProgramState &state, QWidget *parent = nullptr);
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

private:
    void btnSaveSSCCClick();
    void sbGenerateClick();

    void disableUnbuilt();
    void loadNumbering();
    void participantChanged();
    bool checkGCP();
    bool reserveNumbers(int first, int count);
    void saveCodes(int count);

    std::unique_ptr<Ui::SsccPanel> ui;
    ProgramState &m_state;
    QString m_inn; // whose parameters are shown
};
