#pragma once

#include "grid_model.h"

#include <QString>

class Participant;
class Settings;
struct OrderGroup;

// How downloaded code files are named. Folders are given without a separator at the end.

/// A sub-order's codes that were taken for the first time: "order_ID_gtin_GTIN_quantity_12.csv".
QString downloadName(const QString &orderId, const QString &gtin, int quantity);
/// A block of codes taken again.
QString repeatedDownloadName(const GridModel::Row &subOrder, int codes);

/// What the order options say about names that tell the goods, for groups that have them.
struct CodeFileNaming {
    bool byGoods = false;
    bool name = true;
    bool colour = true;
    bool size = true;
};
CodeFileNaming codeFileNaming(const Settings &settings, const OrderGroup &group);

/// The name for so many codes of a journal row.
QString codeFileName(const GridModel::Row &subOrder, int codes, const CodeFileNaming &naming);

/// The name, or with "(1)", "(2)" and so on before its suffix when the folder has such a file.
QString freeFileName(const QString &folder, const QString &name);

/// The user opens these files on Windows too, which takes no longer path.
bool pathFits(const QString &folder, const QString &name);
QString pathTooLongText(const QString &folder, const QString &name);

/// The folder inside the chosen one that the order options ask for; empty when none.
QString codeSubfolder(const Settings &settings, const Participant &participant);
