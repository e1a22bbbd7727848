#pragma once

#include "batch_files.h"
#include "label_source.h"

#include <QDialog>

#include <memory>

class Busy;
struct CodeImport;
class OfferedEan;
class QFrame;
class QLineEdit;
struct ProgramState;
struct ReportTemplate;

namespace Ui
{
class TFastPdfForm;
}

/// Names the operator's code files of a folder after their goods, and makes a PDF with the labels
/// of each.
class TFastPdfForm : public QDialog
{
    Q_OBJECT

public:
    TFastPdfForm(ProgramState &state, const LabelOptions &options, OfferedEan &ean,
                 QWidget *parent);
    ~TFastPdfForm() override;

private:
    void restoreChoices();
    void spb1Click() { chooseCodeFolder(); }
    void chooseCodeFolder();
    void spb2Click() { chooseDescriptions(); }
    void chooseDescriptions();
    void spb3Click() { chooseTemplate(); }
    void chooseTemplate();
    void spb4Click() { printAll(); }
    void printAll();

    /// A file or folder that a step has, or none when the path is empty.
    void setStep(QFrame *panel, QLineEdit *field, const QString &path);
    bool loadDescriptions(const QString &workbook, bool tellsWhy);
    void listFiles();

    bool areChoicesMade();
    bool areFilesRight();
    QString printLabels(const ReportTemplate &layout, const BatchFile &file, const QString &pdf,
                        CodeImport &codes, Busy &busy);
    void tellOutcome(const QStringList &failed);

    std::unique_ptr<Ui::TFastPdfForm> ui;
    ProgramState &m_state;
    LabelOptions m_options;
    OfferedEan &m_ean;
    QList<GtinDescription> m_descriptions;
    QList<BatchFile> m_files;
    QStringList m_cut; ///< files whose labels had no room for a text, with it
};
