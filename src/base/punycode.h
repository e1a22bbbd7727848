#pragma once

#include <QString>

/// A host name with Cyrillic labels in its ASCII form ("xn--..."). Labels are taken as they are
/// written, without lower-casing.
QString HostToPunycode(const QString &host);
