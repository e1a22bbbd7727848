#pragma once

#include "scanned_code.h"

#include <QDialog>

#include <memory>

class TypedCodes;
struct ProgramState;
struct ScannerState;

namespace Ui
{
class TfrmSkan;
}

/// Where the user says what a scanned code does, connects scanners, and scans or types codes.
class TfrmSkan : public QDialog
{
    Q_OBJECT

public:
    TfrmSkan(ProgramState &state, ScannerState &scanners, QWidget &tableView);
    ~TfrmSkan() override;

    void done(int result) override;

signals:
    /// A typed code.
    void scanned(const QString &text);
    /// A typed code that can't be taken.
    void refused(const QString &reason);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void FormShow();
    void showCount();
    void chooseMode(ScanMode mode);
    void setMode(ScanMode mode);
    void cbEanYesClick();

    void showPort();
    void UseCOMSkanClick();
    void bbOpenClick() { openPort(); }
    void openPort();
    void bbCloseClick() { closePort(); }
    void closePort();

    void showServer();
    void cbAndrClick();
    void bbOpenAndroClick() { connectPhone(); }
    void connectPhone();
    void bbCloseAndroClick() { stopServer(); }
    void stopServer();

    void BitBtn1Click() { takeSettings(); }
    void takeSettings();
    void sbCheckTSDClick();

    std::unique_ptr<Ui::TfrmSkan> ui;
    ProgramState &m_state;
    ScannerState &m_scanners;
    QWidget &m_tableView;
    std::unique_ptr<TypedCodes> m_typed; ///< goes before the field that it watches
};
