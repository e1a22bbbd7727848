#pragma once

#include "turnover_document.h"

#include <QString>

/// A way in which goods come into circulation, and what has to be told about it.
struct IntroductionKind {
    enum Permits { NoPermits, WithPermits, PermitsOnDemand };

    QString name;
    TurnoverDocument::Type documentType;
    QString dateCaption = {}; ///< empty: no date
    bool customsCode = false; ///< TN VED
    Permits permits = WithPermits;
    bool contract = false; ///< the other party of a contract production
    bool goodsName = false;
    bool exporter = false; ///< with country and primary document
    bool declaration = false;
    bool customsDecision = false;
    bool split = false; ///< into documents of so many codes
    bool asFile = true; ///< can be uploaded by hand
};

/// The kind with that name; the first one when there is none.
const IntroductionKind &introductionKind(const QString &name);
