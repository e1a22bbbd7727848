#pragma once

#include "update_check.h"

#include <QDialog>
#include <QThread>

#include <atomic>
#include <memory>

namespace Ui
{
class TNewVers;
}

/// Offers another version of the program and installs it while the user works on.
class TNewVers : public QDialog
{
    Q_OBJECT

public:
    TNewVers(const IniFile &settings, ExchangeLog &log, QWidget *parent,
             const QString &programFile = QCoreApplication::applicationFilePath());
    ~TNewVers() override;

    /// "Проверить обновления": asks the maker's site and shows itself when there is another
    /// version.
    void checkForUpdate();

signals:
    /// The new program is in place, and the user has been told that this one ends now.
    void programReplaced();

private:
    void offer(const QString &version);
    void BitBtn1Click() { download(); }
    void download();
    void StepProgress(qint64 received, qint64 total);
    void DownloadDone();

    std::unique_ptr<Ui::TNewVers> ui;
    const IniFile &m_settings;
    ExchangeLog &m_log;
    QString m_programFile;
    std::unique_ptr<UpdateCheck> m_update;
    UpdateCheck::Download m_download = UpdateCheck::Download::Failed;
    std::atomic<bool> m_stopped = false;
    std::unique_ptr<QThread> m_thread; ///< while a download runs or its outcome is to be told
};
