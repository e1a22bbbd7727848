#include "new_version_dialog.h"
#include "ui_new_version_dialog.h"

#include "activity.h"
#include "busy.h"
#include "dialogs.h"
#include "ini_file.h"
#include "link_label.h"
#include "service_failure.h"

namespace
{
QString failureText(UpdateCheck::Download download)
{
    // Whoever gets a forged program must not be sent to the same site for it.
    if (download == UpdateCheck::Download::NotSigned)
        return "У загруженной программы нет верной подписи изготовителя. Gondavel не обновлен";
    return "He удалось обновить Gondavel автоматически. Обновите программу самостоятельно";
}
} // namespace

// No button in its title bar.
TNewVers::TNewVers(const IniFile &settings, ExchangeLog &log, QWidget *parent,
                   const QString &programFile)
    : QDialog(parent, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint)
    , ui(std::make_unique<Ui::TNewVers>())
    , m_settings(settings)
    , m_log(log)
    , m_programFile(programFile)
{
    ui->setupUi(this);
    ui->ProgressBar1->hide();
    connect(ui->BitBtn1, &QPushButton::clicked, this, &TNewVers::BitBtn1Click);
    connect(ui->BitBtn2, &QPushButton::clicked, this, &QWidget::close);
}

TNewVers::~TNewVers()
{
    m_stopped = true;
    if (m_thread)
        m_thread->wait();
}

void TNewVers::checkForUpdate()
{
    if (m_thread) {
        show();
        raise();
        return;
    }
    m_update = std::make_unique<UpdateCheck>(m_settings, m_log, m_programFile);
    if (!m_update->hasSite()) {
        showMessage(parentWidget(), "Адрес сайта с обновлениями не указан. Обратитесь к тому, кто "
                                    "устанавливал программу");
        return;
    }

    std::optional<QString> offered;
    {
        const Busy busy(parentWidget());
        offered = m_update->offeredVersion();
    }
    if (!offered) {
        showMessage(parentWidget(), unanswered(Service::Maker) + "\r\nПовторите позже");
        return;
    }
    if (*offered == FileVersionText())
        showMessage(parentWidget(), "Bы используете актуальную версию " + FileVersionText());
    else
        offer(*offered);
}

void TNewVers::offer(const QString &version)
{
    ui->lbMyVers->setText(FileVersionText());
    ui->lbNewVers->setText(version.trimmed());
    showLink(ui->Label2, "открыть в браузере", m_update->changesPage());
    ui->lbHint->setVisible(!m_update->hasKey());
    ui->lbHint->setText("Обновить программу отсюда нельзя: нечем проверить подпись изготовителя. "
                        "Обратитесь к тому, кто устанавливал программу");
    ui->BitBtn1->setEnabled(m_update->hasKey());
    adjustSize();
    show();
    raise();
}

void TNewVers::download()
{
    ui->BitBtn1->setEnabled(false);
    ui->ProgressBar1->setRange(0, 0);
    ui->ProgressBar1->show();
    m_download = UpdateCheck::Download::Failed;
    m_thread.reset(QThread::create([this] {
        m_download = m_update->download([this](qint64 received, qint64 total) {
            QMetaObject::invokeMethod(this, [=, this] { StepProgress(received, total); });
            return !m_stopped;
        });
    }));
    // An order may be under way when the program has arrived. Nothing may end it.
    connect(m_thread.get(), &QThread::finished, this,
            [this] { Activity::instance().whenIdle(this, [this] { DownloadDone(); }); });
    m_thread->start();
}

void TNewVers::StepProgress(qint64 received, qint64 total)
{
    constexpr int step = 100; // bytes
    if (total < step)
        return; // not known yet, or the signature
    ui->ProgressBar1->setRange(0, int(total / step));
    ui->ProgressBar1->setValue(int(received / step));
}

void TNewVers::DownloadDone()
{
    m_thread->wait();
    m_thread.reset();
    ui->ProgressBar1->hide();
    adjustSize();
    ui->BitBtn1->setEnabled(true);

    if (m_download == UpdateCheck::Download::Ready && !m_update->StartProgramSwap())
        m_download = UpdateCheck::Download::Failed;
    if (m_download != UpdateCheck::Download::Ready) {
        showError(this, failureText(m_download));
        return;
    }
    showMessage(this, "Программа будет закрыта. Для обновления запустите ее заново");
    emit programReplaced();
}
