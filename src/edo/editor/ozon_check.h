#pragma once

#include "upd_document.h"

#include <optional>

class OperatorExchange;
class QWidget;

// Files that Ozon supplies may list codes that were sold or written off since.

/// Whether the user wants to have the codes of such a file checked before he signs it.
bool wantsOzonCheck(QWidget *asking);

struct OzonCheck {
    enum Result {
        GoesOn,
        Ends,       ///< nothing is sent
        ShowsCodes, ///< nor is the document of use any more: the user looks at the codes himself
    };
    Result result = GoesOn;
    QByteArray file = {}; ///< without the codes that the user wanted out; empty: as it was
    std::optional<UpdDocument> document = {}; ///< what the new file says
};
/// Asks the operator about the codes of the file, which stand in the code table by now.
OzonCheck checkOzonCodes(QWidget *asking, OperatorExchange &exchange, const QByteArray &file);
