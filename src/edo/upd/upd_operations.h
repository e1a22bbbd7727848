#pragma once

#include "upd_document.h"

#include <QStringList>

/// A kind of operation that a deed of transfer can tell of.
struct UpdOperation {
    QString caption;
    QString code; ///< empty: nothing is told
    /// The goods only lie or are sold elsewhere: documents about their sale follow.
    bool keepsOwner = false;
};

/// Those of the format, in the order of UpdDocument::operation.
const QList<UpdOperation> &updOperations(UpdFormat format);
/// The place of the one with this code; -1 when the format has none.
int operationWithCode(UpdFormat format, const QString &code);
