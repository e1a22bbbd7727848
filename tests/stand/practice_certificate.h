#pragma once

#include <QString>
#include <QStringList>

/// Runs tools/make-certificate with these arguments, the folder among them. Returns the file that
/// holds certificate and key; empty when it failed.
QString makePracticeCertificate(const QStringList &arguments);
