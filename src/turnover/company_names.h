#pragma once

#include <QString>

#include <functional>

/// Finds the name of the company with this INN; "" when nobody knows it.
using CompanyNames = std::function<QString(const QString &inn)>;
