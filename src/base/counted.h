#pragma once

#include <QString>

/// A number with its noun as Russian counts: "1 код", "3 кода", "11 кодов".
QString counted(qint64 count, QStringView one, QStringView few, QStringView many);
