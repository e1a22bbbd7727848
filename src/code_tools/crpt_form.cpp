/*
 * Shows, saves and prints the documents of a cash register's export. ReadCrptFile() reads the
 * file, moves its goods into the code table and the rest into a TCrpt_Form, which it runs as a
 * modal dialog. The form makes text only when needed: showDocument() when the current line
 * changes, showRecords() when a branch is opened. Top-level branches stand in the order of
 * m_export.documents, and a branch's index is used to find its document, so neither may be sorted
 * or thinned out alone.
 */
#include "crpt_form.h"
#include "ui_crpt_form.h"

#include "busy.h"
#include "dialogs.h"
#include "print_outcome.h"
#include "program_state.h"
#include "text.h"
#include "whole_file.h"

#include <QFile>
#include <QPainter>
#include <QPrintDialog>
#include <QPrinter>
#include <QSaveFile>

#include <optional>

namespace
{
/// Document by document: all of them as one text would take gigabytes.
bool writeReport(const CashExport &shown, const QString &fileName, QWidget *asking)
{
    const Busy busy(asking);
    // QSaveFile writes beside the target until it is committed: leaving early on an error keeps a
    // former report as it was.
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        return false;
    for (const CashDocument &document : shown.documents) {
        const QByteArray text = toWindows1251(CashExport::reportOf(document).replace("\n", "\r\n"));
        // A short write counts as a failure too, not only the -1 of an error.
        if (file.write(text) != text.size())
            return false;
    }
    return commitWhole(file);
}

/// Whether all was drawn; nothing when the user has stopped it. Lines that are wider than the paper
/// go on below.
std::optional<bool> printAll(const CashExport &shown, QPrinter &printer, const QFont &font,
                             QWidget *asking)
{
    Busy busy(asking);
    busy.allowStop("ПРЕРВАТЬ");
    QPainter painter;
    if (!painter.begin(&printer))
        return false;
    painter.setFont(font);
    const QFontMetricsF metrics(font, &printer);
    const QSizeF paper = printer.pageRect(QPrinter::DevicePixel).size();
    // Characters in a line, measured by one digit since the font has a fixed width: paper 4800
    // wide and digits of 60 give 80. It must be at least 1, or the loop over the pieces of a line
    // would never advance.
    const auto width = qsizetype(qMax(1.0, paper.width() / metrics.horizontalAdvance(u'0')));
    double y = 0;
    int done = 0;
    for (const CashDocument &document : shown.documents) {
        busy.progress("Отправляю на печать", ++done, int(shown.documents.size()));
        if (busy.stopRequested()) {
            // Discards the job where the system can; the empty answer then keeps printReport()
            // from showing an outcome.
            printer.abort();
            return {};
        }
        for (const QString &line : CashExport::reportOf(document).split(u'\n')) {
            // The test for 0 lets an empty line through once, so that it takes up its height. With
            // a width of 80, a line of 100 characters is drawn in two pieces, from 0 and from 80.
            for (qsizetype from = 0; from == 0 || from < line.size(); from += width) {
                if (y + metrics.height() > paper.height()) {
                    if (!printer.newPage())
                        return false;
                    y = 0;
                }
                // drawText() takes the baseline, which lies the ascent below the top of the line.
                painter.drawText(QPointF(0, y + metrics.ascent()), line.mid(from, width));
                y += metrics.height();
            }
        }
    }
    return painter.end();
}
} // namespace

TCrpt_Form::TCrpt_Form(CashExport shown, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TCrpt_Form>())
    , m_export(std::move(shown))
{
    ui->setupUi(this);
    QFont font("Courier New", 10);
    // If Courier New is missing, the hint asks for another font of fixed width.
    font.setStyleHint(QFont::Monospace); // the report's columns stand by it
    ui->reCRPT->setFont(font);
    ui->TreeView1->setFont(font);
    ui->splitter->setStretchFactor(0, 2);
    ui->splitter->setStretchFactor(1, 3);
    if (parent)
        resize(parent->window()->size());

    // Connected before showTree(), which chooses the first document and so fills the text at once.
    connect(ui->TreeView1, &QTreeWidget::currentItemChanged, this, &TCrpt_Form::showDocument);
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
        QString title = "Документ:  " + CashExport::typeOf(document);
        if (!document.date.isEmpty())
            title += "  " + document.date;
        auto *item = new QTreeWidgetItem({title});
        // The branch has no children yet; without a forced indicator the user could not open it,
        // and showRecords() would not be called.
        item->setChildIndicatorPolicy(QTreeWidgetItem::ShowIndicator);
        documents << item;
    }
    ui->TreeView1->addTopLevelItems(documents);
    if (!documents.isEmpty())
        ui->TreeView1->setCurrentItem(documents.first());
}

int TCrpt_Form::chosenDocument() const
{
    QTreeWidgetItem *item = ui->TreeView1->currentItem();
    // Lines of records hang directly under their document, so one step up is enough. Without a
    // current item the index is -1.
    if (item && item->parent())
        item = item->parent();
    return ui->TreeView1->indexOfTopLevelItem(item);
}

void TCrpt_Form::showDocument()
{
    const int index = chosenDocument();
    // Trimming drops the line breaks that set documents apart in the whole report.
    ui->reCRPT->setPlainText(
        index < 0 ? QString()
                  : CashExport::reportOf(m_export.documents.at(size_t(index))).trimmed());
}

/// Only what is looked at gets its lines: a register keeps up to 250 000 documents.
void TCrpt_Form::showRecords(QTreeWidgetItem *item)
{
    // Opened before: its lines are there and must not be added a second time.
    if (item->childCount() > 0)
        return;
    const int index = ui->TreeView1->indexOfTopLevelItem(item);
    QList<QTreeWidgetItem *> lines;
    for (const QString &line : CashExport::textOf(m_export.documents.at(size_t(index))).split('\n'))
        lines << new QTreeWidgetItem({line});
    item->addChildren(lines);
}

void TCrpt_Form::saveReport()
{
    const Dialogs::ChosenFiles chosen = Dialogs::instance().saveFile(
        this,
        {.title = "Сохранить отчет", .filters = {"Текстовые файлы (*.txt)"}, .suffix = "txt"});
    if (chosen.names.isEmpty())
        return;
    const QString &fileName = chosen.names.first();
    if (!writeReport(m_export, fileName, this)) {
        showError(this, "Ошибка создания файла");
        return;
    }
    showMessage(this, "Отчет успешно записан в файл  " + fileName);
}

void TCrpt_Form::printReport()
{
    QPrinter printer(QPrinter::HighResolution);
    printer.setDocName("Выгрузка из ККТ");
    QPrintDialog dialog(&printer, this);
    dialog.setOption(QAbstractPrintDialog::PrintSelection); // the document that is shown
    if (dialog.exec() != QDialog::Accepted)
        return;
    // Stays true for the selection, as print() of the text field returns nothing to judge by.
    std::optional<bool> isSent = true;
    if (printer.printRange() == QPrinter::Selection) {
        const Busy busy(this);
        // The text field holds just the shown document and breaks it into pages itself.
        ui->reCRPT->print(&printer);
    } else {
        isSent = printAll(m_export, printer, ui->reCRPT->font(), this);
    }
    // After a stop there is nothing to tell. Otherwise the state of the printer and the success of
    // drawing both go into the outcome.
    if (isSent)
        tellOutcome(this, printOutcome(printer, *isSent));
}

bool ReadCrptFile(QWidget *asking, ProgramState &state, const QString &fileName, QString &error)
{
    // Declared outside the block so that Busy ends before the viewer opens.
    std::unique_ptr<TCrpt_Form> viewer;
    {
        const Busy busy(asking);
        QFile file(fileName);
        QByteArray bytes;
        if (file.open(QIODevice::ReadOnly))
            bytes = file.readAll();
        // Covers a failed open as well as a failed read, which is why open() needs no branch of
        // its own.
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
            // The rows can be moved out, because the viewer uses only the documents.
            state.codeTable.load(std::move(found.products), codeLayout(TableContent::Receipts),
                                 TableSource::CZ, "Загружен файл: ", fileName);
        }
        // Moving hands over the buffer of the file itself, so the views of the documents stay
        // valid.
        viewer = std::make_unique<TCrpt_Form>(std::move(found), asking);
    }
    viewer->exec();
    return true;
}

void openCashExport(QWidget *asking, ProgramState &state)
{
    const Dialogs::ChosenFiles chosen = askForFile(
        asking, state.settings, "PathCrpt",
        {.title = "Файл выгрузки из ККТ", .filters = {"Файлы выгруженные из ККТ (*.crpt)"}});
    if (chosen.names.isEmpty())
        return;
    if (QString error; !ReadCrptFile(asking, state, chosen.names.first(), error))
        showError(asking, error);
}
