#pragma once

#include "certificate_list.h"
#include "operator_panel.h"

#include <memory>

namespace Ui
{
class AccessPanel;
}

/// The participant's certificate, and the set-up that binds the program to it and to the company
/// that it signs for. It asks for the place where it stands with setupNeeded().
class AccessPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit AccessPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~AccessPanel() override;

    void shown() override;

    /// The operator can be asked, also while the user looks at other certificates.
    bool isSetUp() const { return m_isSetUp; }

    void btnGetTokenClick();

signals:
    void setUpChanged(bool isSetUp);

private:
    void fillCertificates();
    void cmbCertificatesChange();
    void showSetUp();
    CertificateEntry chosenCertificate() const;
    bool isCertificateGone();

    std::unique_ptr<Ui::AccessPanel> ui;
    CertificateList m_certificates;
    bool m_chosenAnew = false; // since the set-up
    bool m_isSetUp = false;
};
