#pragma once

#include "workbench_settings.h"

#include <QWidget>

#include <memory>

class QCheckBox;

namespace Ui
{
class SettingsPage;
}

/// "Настройки" of the workbench, and the search for a feed.
class SettingsPage : public QWidget
{
    Q_OBJECT

public:
    explicit SettingsPage(const WorkbenchGroup &group, QWidget *parent = nullptr);
    ~SettingsPage() override;

    WorkbenchSettings values() const;
    bool checkDates(); ///< tells the user of one that is none
    void setValues(const WorkbenchSettings &values);

    QString feedId() const;
    void setFeedId(const QString &id);

signals:
    void saveWanted();
    void feedStatusWanted();

private:
    void sbDefaultGSClick();

    std::unique_ptr<Ui::SettingsPage> ui;
    const WorkbenchGroup &m_group;
    WorkbenchSettings m_shown; ///< by the program; its dates count while others are none
    QMap<QString, QCheckBox *> m_naming;
};
