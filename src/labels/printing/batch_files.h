#pragma once

#include <QList>
#include <QString>
#include <QStringList>

/// What goods a GTIN stands for; the description names the files of its codes.
struct GtinDescription {
    QString gtin;
    QString description;
};

struct GtinDescriptions {
    QList<GtinDescription> rows;
    QString error; ///< why the workbook can't be used, for the user
};
GtinDescriptions readGtinDescriptions(const QString &workbook);

/// A csv file of a folder.
struct BatchFile {
    QString path;
    QString gtin;        ///< empty when this is no code file of the operator
    QString description; ///< empty when the workbook has none

    QString name() const; ///< without folder and ".csv"
};
QList<BatchFile> findBatchFiles(const QString &folder, const QList<GtinDescription> &descriptions);

/// Gives the codes a file named after their description and keeps the original in the subfolder
/// "old". No file is ever replaced: a second one gets the name "… (2)". Returns the new file's
/// path, or an empty one when the original stands where it was.
QString renameBatchFile(const BatchFile &file);
