#pragma once

#include "report_template.h"

class QWidget;

/// For file dialogs.
inline const QString templateFilter = "Файлы макетов этикеток (*.fr3)";

/// The file as a template; nothing, after a message that names it, when it is none.
std::optional<ReportTemplate> loadLabelTemplate(QWidget *asking, const QString &fileName);

/// Asks for a template file. Empty when cancelled.
QString askForLabelTemplate(QWidget *asking, const QString &folder);
