#pragma once

#include "edo_lite.h"
#include "grid_model.h"

#include <QDate>

// The documents in EDO Lite, as the journal lists them.

struct EdoListQuery {
    QDate from;
    QDate to;
    int most = 100;
};
/// How many documents may be asked for by what the user has typed.
int edoLimit(const QString &typed);

struct EdoList {
    std::vector<GridModel::Row> rows = {};
    QString remark = {};    ///< why there are none, not all, or others than were asked for
    bool isAnswered = true; ///< by the service, whatever it says
};
EdoList askEdoList(OperatorExchange &exchange, EdoDirection direction, const EdoListQuery &query);

/// Columns that have the same place in both lists.
enum EdoColumn { EdoTypeName = 5, EdoStatus = 6, EdoId = 9, EdoType = 10 };
QStringList edoTitles(EdoDirection direction);

/// A document of the list, and what can be done with it.
struct ListedEdoDocument {
    EdoDirection direction = EdoDirection::Incoming;
    QString id = {};
    QString type = {}; ///< the service's code; incoming documents only
    QString typeName = {};
    QString status = {};
    QString summary = {}; ///< in one line, for whoever is about to sign it

    bool canBeAccepted() const;
    bool canBeViewed() const;
};
ListedEdoDocument listedEdoDocument(const GridModel::Row &row, EdoDirection direction);

/// What a user can want done with it.
enum class EdoCommand {
    Accept,
    View,
    ViewPdf,
    SaveXml,
    SavePdf,
    SaveZip,
    ViewCodes, ///< in the code table
};
