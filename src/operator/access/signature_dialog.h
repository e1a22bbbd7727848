#pragma once

#include <QDialog>

#include <memory>

class IniFile;

namespace Ui
{
class TTokanCRPTForm;
}

/// Where a challenge can be signed in a browser. A page of the settings that anybody on the way
/// could have changed, or that is no page at all, gives way to the usual one; empty when none is
/// wanted.
QString signingPage(const IniFile &settings);

/// Leads through signing the challenge on another computer, one that has the certificate.
class TTokanCRPTForm : public QDialog
{
    Q_OBJECT

public:
    /// The page is where the challenge can be signed in a browser.
    TTokanCRPTForm(const QString &challenge, const QString &signingPage, QWidget *parent = nullptr);
    ~TTokanCRPTForm() override;

    /// In one line, once the dialog has been accepted.
    const QString &signature() const { return m_signature; }

private:
    void SpeedButton3Click() { paste(); }
    void paste();
    void SpeedButton4Click() { takeSignature(); }
    void takeSignature();

    std::unique_ptr<Ui::TTokanCRPTForm> ui;
    QString m_signature;
};
