#pragma once

#include <QDialog>

#include <memory>

class QCheckBox;
class Settings;
struct OrderGroup;

namespace Ui
{
class TOptionSUZform;
}

/// "Расширенные настройки работы с заказами"
class TOptionSUZform : public QDialog
{
    Q_OBJECT

public:
    /// Whether several orders may be closed at once is remembered by nobody but the caller.
    TOptionSUZform(Settings &settings, const OrderGroup &group, bool closesAll, QWidget *parent);
    ~TOptionSUZform() override;

    bool closesAll() const;

private:
    /// A box and the key that keeps it.
    struct Option {
        QCheckBox *box;
        QString section;
        QString key;
        bool defaultValue = false;
    };

    void cbMyFolderClick();
    void cbNameClick();
    void cbNewNameTovarClick();
    void cbNameLpClick();
    void SpeedButton1Click() { storeOptions(); }
    void storeOptions();

    QList<Option> general() const;
    QList<Option> fileNames() const; ///< the parts of file names that the product group has
    void load(const QList<Option> &options);
    void store(const QList<Option> &options);

    std::unique_ptr<Ui::TOptionSUZform> ui;
    Settings &m_settings;
    const OrderGroup &m_group;
};
