#pragma once

#include <QDialog>

#include <memory>

class IniFile;

namespace Ui
{
class TAboutBox;
}

/// "О программе". The maker's site and support address come from the settings.
class TAboutBox : public QDialog
{
    Q_OBJECT

public:
    TAboutBox(const IniFile &settings, QWidget *parent);
    ~TAboutBox() override;

private:
    std::unique_ptr<Ui::TAboutBox> ui;
};
