#pragma once

#include "document_replies.h"
#include "grid_model.h"
#include "json.h"

#include <optional>

/// Whose documents are looked at.
struct DocumentReader {
    QString inn;
    QString productGroup; ///< `GruppKod`
};

/// A turnover document or cash receipt as its viewer shows it.
struct DocumentView {
    /// The columns that the user's commands go by.
    enum Column { Number, Code, OldCode, CheckPart = OldCode };
    enum class Transfer { Offered, Disabled, Hidden };

    QString id;
    QString type;   ///< the service's code
    QString status; ///< the service's code
    QString heading;
    QString number; ///< with the date
    QString statusLine;
    bool isAccepted = false; ///< as the colour of the status line tells
    QString remark;
    bool isRemarkOfConcern = false;
    QString packageTitle = "Серийный код транспортной упаковки (КИТУ):";
    QString package;
    QStringList particulars; ///< and errors

    bool isText = false; ///< there are no goods to list, only the JSON to read
    QStringList titles;
    std::vector<GridModel::Row> rows;
    QList<int> hiddenColumns;

    // What the user can do with it
    Transfer transfer = Transfer::Offered;
    QString transferCaption = "Перенести в главную таблицу";
    bool hasOldCodes = false;   ///< he chooses which ones to transfer
    bool hasCheckParts = false; ///< they are transferred too
    bool canBeCancelled = false;
    std::optional<Delivery> delivery; ///< he can accept it
};

/// Takes the service's answer for one document, read with body and content.
DocumentView viewDocument(const Json &document, const DocumentReader &reader);
