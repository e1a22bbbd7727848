#pragma once

#include "code_files.h"

#include <QDialog>

#include <memory>

namespace Ui
{
class TConvertForm;
}

/// Turns EPS files into PDF files beside them and reads their codes, and shows how far it is.
class TConvertForm : public QDialog
{
    Q_OBJECT

public:
    explicit TConvertForm(QWidget *parent);
    ~TConvertForm() override;

    /// Returns when all is done or the user has stopped it, and after having told him what became
    /// of the files. The codes that were read are for the code table.
    CodeImport convert(const QStringList &fileNames, const QString &ghostscript);

    /// Stops the conversion; convert() closes the window.
    void reject() override;

private:
    std::unique_ptr<Ui::TConvertForm> ui;
    bool m_cancelled = false;
};
