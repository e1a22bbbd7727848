#pragma once

#include "workbench_group.h"

#include <QDate>

class Settings;

/// What the workbench keeps for a participant; how names are built may be kept for the group.
struct WorkbenchSettings {
    QDate from; ///< of the cards' changes that are asked for
    QDate to;
    QString apiKey; ///< of the producer; "" for none
    int batch = 25; ///< cards in a request for attributes
    Naming naming;
};

inline constexpr int LargestAttributeBatch = 25;

/// As a new participant has them.
WorkbenchSettings presetSettings(const WorkbenchGroup &group);
/// As "Стандартные настройки" sets them.
WorkbenchSettings standardSettings(const WorkbenchGroup &group);

WorkbenchSettings readSettings(const Settings &settings, const QString &inn,
                               const WorkbenchGroup &group);
/// What stands in the file where a date should; "" when all is well. The usual date counts instead.
QString unreadableDate(const Settings &settings, const QString &inn);

/// The end date isn't stored: it is today the next time.
bool writeSettings(Settings &settings, const QString &inn, const WorkbenchGroup &group,
                   const WorkbenchSettings &values);

/// The participant may only make technical cards, as the catalogue said when it was last asked for
/// GTINs.
bool readTechnicalOnly(const Settings &settings, const QString &inn);
void writeTechnicalOnly(Settings &settings, const QString &inn, bool technicalOnly);
