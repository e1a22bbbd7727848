#include "crpt_form.h"
#include "ui_crpt_form.h"

#include "busy.h"
#include "dialogs.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"

#include <QFile>
#include <QPrintDialog>
#include <QPrinter>

TCrpt_Form::TCrpt_Form(CashExport shown, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TCrpt_Form>())
    , m_export(std::move(shown))
{
    ui->setupUi(this);
    QFont font("Courier New", 10);
    font.setStyleHint(QFont::Monospace); // the report's columns stand by it
    ui->reCRPT->setFont(font);
    ui->TreeView1->setFont(font);
    ui->splitter->setStretchFactor(0, 2);
    ui->splitter->setStretchFactor(1, 3);
    if (parent)
        resize(parent->window()->size());

    ui->reCRPT->setPlainText(m_export.report());
    showTree();
    connect(ui->TreeView1, &QTreeWidget::itemExpanded, this, &TCrpt_Form::showRecords);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &TCrpt_Form::SpeedButton1Click);
    connect(ui->SpeedButton2, &QPushButton::clicked, this, &TCrpt_Form::SpeedButton2Click);
    connect(ui->SpeedButton3, &QPushButton::clicked, this, &QDialog::reject);
}

TCrpt_Form::~TCrpt_Form() = default;

void TCrpt_Form::showTree()
{
    QList<QTreeWidgetItem *> documents;
    for (const CashDocument &document : m_export.documents) {
        QString title = "Документ:  " + document.type;
        if (!document.date.isEmpty())
            title += "  " + document.date;
        auto *item = new QTreeWidgetItem({title});
        item->setChildIndicatorPolicy(QTreeWidgetItem::ShowIndicator);
        documents << item;
    }
    ui->TreeView1->addTopLevelItems(documents);
}

/// Only what is looked at gets its lines: a register keeps up to 250 000 documents.
void TCrpt_Form::showRecords(QTreeWidgetItem *item)
{
    if (item->childCount() > 0)
        return;
    const int index = ui->TreeView1->indexOfTopLevelItem(item);
    QList<QTreeWidgetItem *> lines;
    for (const QString &line : m_export.documents.at(size_t(index)).text.split('\n'))
        lines << new QTreeWidgetItem({line});
    item->addChildren(lines);
}

void TCrpt_Form::SpeedButton1Click()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        this,
        {.title = "Сохранить отчет", .filters = {"Текстовые файлы (*.txt)"}, .suffix = "txt"});
    if (chosen.names.isEmpty())
        return;
    const QByteArray text = toWindows1251(m_export.report().replace("\n", "\r\n"));
    if (!writeWholeFile(chosen.names.first(), text)) {
        showError(this, "Ошибка создания файла");
        return;
    }
    showMessage(this, "Отчет успешно записан в файл  " + chosen.names.first());
}

void TCrpt_Form::SpeedButton2Click()
{
    QPrinter printer(QPrinter::HighResolution);
    printer.setDocName("Выгрузка из ККТ");
    if (QPrintDialog(&printer, this).exec() != QDialog::Accepted)
        return;
    const Busy busy(this);
    ui->reCRPT->print(&printer);
}

bool ReadCrptFile(QWidget *asking, ProgramState &state, const QString &fileName, QString &error)
{
    std::unique_ptr<TCrpt_Form> viewer;
    {
        const Busy busy(asking);
        QFile file(fileName);
        QByteArray bytes;
        if (file.open(QIODevice::ReadOnly))
            bytes = file.readAll();
        if (file.error() != QFileDevice::NoError) {
            error = "При работе с потоком произошла ошибка " + file.errorString();
            return false;
        }
        CashExport found = readCashExport(bytes);
        if (!found.error.isEmpty()) {
            error = found.error;
            return false;
        }
        if (!found.products.empty()) {
            state.codeTable.load(std::move(found.products), codeLayout(TableContent::Receipts),
                                 TableSource::CZ, "Загружен файл: ", fileName);
        }
        viewer = std::make_unique<TCrpt_Form>(std::move(found), asking);
    }
    viewer->exec();
    return true;
}

void crpt1Click(QWidget *asking, ProgramState &state)
{
    const Dialogs::ChosenFiles chosen = askForFile(
        asking, state.settings, "PathCrpt",
        {.title = "Файл выгрузки из ККТ", .filters = {"Файлы выгруженные из ККТ (*.crpt)"}});
    if (chosen.names.isEmpty())
        return;
    if (QString error; !ReadCrptFile(asking, state, chosen.names.first(), error))
        showError(asking, error);
}
