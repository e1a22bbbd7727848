#pragma once

#include "code_layout.h"
#include "http_client.h"

#include <QDate>

#include <optional>

class OperatorExchange;

/// Which of the participant's codes are wanted. What is empty does not matter.
struct CodeFilter {
    QString status = {}; ///< the service's code, as the next one
    QString emissionType = {};
    QString gtin = {}; ///< 14 digits
    bool onlyPackages = false;
    std::optional<bool> isPacked = {}; ///< lies in a package
    struct Days {
        QDate from;
        QDate to;
    };
    std::optional<Days> emitted = {};
    QString producerInn = {};
};

/// Where a page of the search goes on from; at first from the very beginning.
struct SearchPoint {
    QString emissionDate = "2019-01-01T00:00:00.000Z";
    QString sgtin = QString(28, '0');
};

/// Up to 1000 codes; "result" of the answer has them.
HttpReply askCodes(OperatorExchange &exchange, const CodeFilter &filter,
                   const SearchPoint &from = {});

/// What an answer to askCodes() tells.
struct FoundCodes {
    std::vector<GridModel::Row> rows = {}; ///< as the code table has them
    bool isLastPage = false;
    SearchPoint next = {};
};
/// Nothing when the reply is no such answer.
std::optional<FoundCodes> foundCodes(const HttpReply &reply);
