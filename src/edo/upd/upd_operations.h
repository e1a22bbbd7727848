#pragma once

#include "upd_document.h"

#include <QStringList>

/// A kind of operation that a deed of transfer can tell of.
struct UpdOperation {
    QString caption;
    QString code; ///< empty: nothing is told
};

/// Those of the format, in the order of UpdDocument::operation.
const QList<UpdOperation> &updOperations(UpdFormat format);
