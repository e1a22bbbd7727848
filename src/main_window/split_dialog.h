#pragma once

#include <QDialog>

#include <memory>

namespace Ui
{
class TfrmDrop;
}

/// Cuts a large code file into several.
class TfrmDrop : public QDialog
{
    Q_OBJECT

public:
    /// The file that is offered, such as the one whose codes are in the table; may be empty.
    TfrmDrop(const QString &fileName, QWidget *parent);
    ~TfrmDrop() override;

    /// How many files have been written; 0 when none were.
    int SplitPartCount() const { return m_parts; }

private:
    void SpeedButton1Click() { chooseFile(); }
    void chooseFile();
    void BitBtn1Click() { splitFile(); }
    void splitFile();
    bool mayReplace(const QStringList &existing);

    std::unique_ptr<Ui::TfrmDrop> ui;
    int m_parts = 0;
};
