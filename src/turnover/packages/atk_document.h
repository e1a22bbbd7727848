#pragma once

#include "document_summary.h"

#include <QStringList>

/// What is done to an aggregated customs code, an ATK. Each is a document of its own.
struct AtkChange {
    enum class Kind { Forming, Adding, Removing, Dissolution };

    Kind kind = Kind::Forming;
    QString inn;            ///< of the participant
    QString atk = {};       ///< the operator makes that of a new one
    QStringList codes = {}; ///< not of a dissolution, which takes them all
};

/// An ATK has the INN of its owner in it.
inline constexpr qsizetype AtkLength = 25;

TurnoverDocument turnoverDocument(const AtkChange &change);
DocumentSummary summary(const AtkChange &change);
/// The file for the operator's upload page; only forming has one.
QByteArray uploadFile(const AtkChange &forming);
