#pragma once

#include "cash_export.h"

#include <QDialog>

#include <memory>

class QTreeWidgetItem;
class StringGrid;
struct ProgramState;

namespace Ui
{
class TCrpt_Form;
}

/// Shows the documents of a cash register: each as a branch of a tree, and the chosen one as text.
class TCrpt_Form : public QDialog
{
    Q_OBJECT

public:
    TCrpt_Form(CashExport shown, QWidget *parent);
    ~TCrpt_Form() override;

private:
    void showTree();
    void showRecords(QTreeWidgetItem *document);
    /// That of the chosen line too; -1 when there is none.
    int chosenDocument() const;
    void showDocument();
    void SpeedButton1Click() { saveReport(); }
    void saveReport();
    void SpeedButton2Click() { printReport(); }
    void printReport();

    std::unique_ptr<Ui::TCrpt_Form> ui;
    CashExport m_export;
};

/// Reads the file, puts the goods that it names into the code table and shows what it holds. The
/// table stays when there are none. False, and why, when the file can't be read.
bool ReadCrptFile(QWidget *asking, ProgramState &state, const QString &fileName, QString &error);

/// "Просмотр файла выгрузки из ККТ *.crpt": asks for the file first.
void openCashExport(QWidget *asking, ProgramState &state);
