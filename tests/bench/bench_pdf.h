#pragma once

#include <QString>

/// Reading codes from PDF files; returns how many limits were broken.
int benchPdf(const QString &folder);
