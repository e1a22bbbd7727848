#pragma once

#include <QDialog>

#include <memory>

class Settings;

namespace Ui
{
class TAndroidFRM;
}

/// Shows the QR code by which a phone finds the program.
class TAndroidFRM : public QDialog
{
    Q_OBJECT

public:
    TAndroidFRM(const QString &connectionText, const Settings &settings, QWidget *parent);
    ~TAndroidFRM() override;

    /// The phone's codes are to be typed into other programs.
    bool isKeyboardWanted() const;

private:
    void cbServerClick();

    std::unique_ptr<Ui::TAndroidFRM> ui;
};
