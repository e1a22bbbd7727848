#pragma once

#include <QStringList>

/// The countries of the world by name, each with its codes: "643: РОССИЯ (RU|RUS)".
const QStringList &countries();
