#pragma once

#include "scan_queue.h"
#include "scanner_state.h"

#include <QProgressBar>

#include <optional>

struct MarkingCode;
struct ProgramState;
class StringGrid;

/// All scanners of the program: at the serial port, in phones, and those that type into the scanner
/// dialog. Their codes go into the code table.
class Scanners : public QObject
{
    Q_OBJECT

public:
    /// The widget shows the code table.
    Scanners(ProgramState &state, StringGrid &tableView);

    /// Opens the port and the phone server if the settings say so. What can't be opened stays off.
    void start();

    /// "Сканировать этикетки": the dialog where scanners are set up and typed codes are taken.
    void chooseScanner();

    /// The user has looked for this row: a code that is scanned next goes into its package.
    void rowFound(int row);

    /// How far the phone's task is; hidden while there is none. The window gives it a place.
    QProgressBar *ProgressBar1() { return m_progress; }

signals:
    /// The user wants to know about the code that he has scanned.
    void informationWanted(QWidget *window, const MarkingCode &code);
    /// A scan has brought the user to this row.
    void rowScanned(int row);

private:
    void OnRead(const QByteArray &code);
    void ServerSocket1ClientRead(QByteArray text, bool lineEnd);
    void ReadNewDM(const QString &text);
    void taskMessage(const QString &text);
    void typeOrKeep(const QString &text, bool enterAfterwards);
    void takeCode(const QString &text, ScanRules rules);
    std::optional<ScanRules::NewPackage> askWhatPackageMeans(const QString &text);
    void tell(const ScanNotice &notice);
    QWidget *window() const;

    ProgramState &m_state;
    StringGrid &m_tableView;
    ScannerState m_scanners;
    ScanQueue m_queue;
    FilledPackage m_package;
    QProgressBar *m_progress;
};
