#include "split_dialog.h"
#include "ui_split_dialog.h"

#include "busy.h"
#include "code_file_split.h"
#include "code_files.h"
#include "dialogs.h"
#include "fields.h"
#include "short_list.h"
#include "typed_number.h"

#include <QDir>
#include <QFileInfo>

TfrmDrop::TfrmDrop(const QString &fileName, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TfrmDrop>())
{
    ui->setupUi(this);
    keepCount(ui->edKol, 6);
    ui->EditCutFile->setText(fileName);
    connect(ui->SpeedButton1, &QToolButton::clicked, this, &TfrmDrop::SpeedButton1Click);
    connect(ui->BitBtn1, &QPushButton::clicked, this, &TfrmDrop::BitBtn1Click);
    connect(ui->BitBtn2, &QPushButton::clicked, this, &QDialog::reject);
}

TfrmDrop::~TfrmDrop() = default;

void TfrmDrop::chooseFile()
{
    Dialogs::FileQuestion question;
    question.title = "Файл с кодами маркировки";
    if (const QString present = ui->EditCutFile->text(); !present.isEmpty())
        question.folder = QFileInfo(present).path();
    for (const CodeFileFilter &filter : codeFileFilters())
        question.filters << filter.nameFilter();
    const Dialogs::ChosenFiles chosen = Dialogs::instance().openFile(this, question);
    if (!chosen.names.isEmpty())
        ui->EditCutFile->setText(chosen.names.first());
}

void TfrmDrop::splitFile()
{
    const QString fileName = ui->EditCutFile->text().trimmed();
    if (fileName.isEmpty()) {
        showMessage(this, "Вы не выбрали файл, который нужно разделить.");
        ui->EditCutFile->setFocus();
        return;
    }
    const int codesPerPart = toCount(ui->edKol->text()).value_or(0);
    if (codesPerPart < 1) {
        showMessage(this, "Укажите, по сколько кодов должно быть в блоке.");
        ui->edKol->setFocus();
        return;
    }

    CodeFileSplit split;
    bool declined = false;
    {
        Busy busy(this);
        split = SplitCodeFile(
            fileName, QFileInfo(fileName).absolutePath(), codesPerPart,
            [&](const QStringList &existing) {
                declined = !mayReplace(existing);
                return !declined;
            },
            [&](int done, int total) { busy.progress("Дробление файла csv", done, total); });
    }
    if (declined)
        return;
    m_parts = split.parts;
    if (m_parts == 0)
        showError(this, "Не удалось нарезать файл\r\n\r\n" + split.error);
    accept();
}

bool TfrmDrop::mayReplace(const QStringList &existing)
{
    QStringList names;
    for (const QString &name : existing)
        names << QFileInfo(name).fileName();
    return confirmed(this, "В папке уже есть файлы с такими именами:\r\n\r\n" +
                               shortList(names, "\r\n", 10) + "\r\n\r\nЗаменить их?");
}
