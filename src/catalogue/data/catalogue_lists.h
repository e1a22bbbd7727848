#pragma once

#include <QStringList>

/// A list of the catalogue's words, by the name of its file in this folder: "tires/speeds".
const QStringList &catalogueList(const QString &name);
