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

/// Whether a batch has renamed the file before.
bool isNamedByBatch(const BatchFile &file, const QList<GtinDescription> &descriptions);

/// The path, without a suffix, under which the codes and their labels stand from now on: the
/// description, or "… (2)" when there are such files already. None is ever replaced.
QString newBatchName(const BatchFile &file);

/// Gives the codes the file "NAME.csv" and keeps the original in the subfolder "old". Returns false
/// when the original stands where it was.
bool renameBatchFile(const BatchFile &file, const QString &name);
