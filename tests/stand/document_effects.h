#pragma once

#include "json.h"
#include "operator_books.h"

#include <QStringList>

/// Does with the codes what a document says; returns what is wrong with it, and then nothing has
/// been changed. Empty for kinds of document whose effect isn't played.
QStringList applyDocument(OperatorBooks &books, const QString &type, const Json &document,
                          const QString &documentId, const QString &senderInn);
