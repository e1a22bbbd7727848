#pragma once

#include <QDialog>

#include <memory>

class MachineSettings;

namespace Ui
{
class TAdminForm;
}

/// Where the print journal lies, behind the administrator's password. The first time the password
/// is chosen here.
class TAdminForm : public QDialog
{
    Q_OBJECT

public:
    TAdminForm(MachineSettings &settings, QWidget *parent);
    ~TAdminForm() override;

private:
    void BitBtn1Click() { takeEntry(); }
    void takeEntry();
    void Button1Click() { chooseLogFile(); }
    void chooseLogFile();
    void checkPassword();
    void checkRepeat();
    void storePath();
    void showRow(QWidget *row, QWidget *field);
    void updateButton();

    std::unique_ptr<Ui::TAdminForm> ui;
    MachineSettings &m_settings;
    bool m_isFirstUse;
};
