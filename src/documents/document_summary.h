#pragma once

#include "turnover_document.h"

#include <QDate>
#include <QStringList>

/// What a user puts his signature to. He reads it as one line before he does.
struct DocumentSummary {
    TurnoverDocument::Type type;
    QStringList codes = {}; ///< of goods, or of packages that are broken up
    /// What happens to them, where the type alone doesn't tell: "Розничная реализация". Empty: the
    /// type's own name.
    QString title = {};
    /// What sets the document apart from others of its type for the same codes: the package that
    /// they go into, the facts that are corrected, the document that is cancelled.
    QString purpose = {};
    QDate date = {};          ///< from when; none for a document that tells none
    QStringList details = {}; ///< "цена 0,00"
    QString partnerInn = {};  ///< of who gets the goods; an invoice to him tells of the same

    /// "5 кодов, Розничная реализация, 25.12.2026, цена 0,00"
    QString text() const;
};
