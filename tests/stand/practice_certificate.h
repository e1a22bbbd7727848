#pragma once

#include <QString>
#include <QStringList>

/// Of the company that the practice certificate names.
inline const QString PracticeInn = "7700000016";

/// Runs tools/make-certificate with these arguments, the folder among them. Returns the file that
/// holds certificate and key; empty when it failed.
QString makePracticeCertificate(const QStringList &arguments);
