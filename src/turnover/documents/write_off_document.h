#pragma once

#include "document_summary.h"
#include "primary_document.h"

#include <QStringList>

/// Codes that are written off. Each kind is a document of its own.
struct WriteOff {
    enum class Kind {
        Codes,         ///< not yet on goods
        AppliedCodes,  ///< whose goods get new ones
        BeforeMarking, ///< whose goods had left before they had to be marked
    };

    Kind kind = Kind::Codes;
    QString inn;         ///< of the participant
    QString reason = {}; ///< "Испорчен"; goods that had left need none
    PrimaryDocument document = {};
    QStringList codes = {};
};

TurnoverDocument turnoverDocument(const WriteOff &writeOff);
DocumentSummary summary(const WriteOff &writeOff);
