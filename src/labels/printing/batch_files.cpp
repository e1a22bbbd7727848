#include "batch_files.h"

#include "text.h"
#include "whole_file.h"
#include "xlsx.h"

#include <QDir>

#include <algorithm>

namespace
{
bool fitsFileName(const QString &description)
{
    return description != "." && description != ".." &&
           std::none_of(description.begin(), description.end(), [](QChar c) {
               return c < u' ' || c == u'\x7F' || QStringView(u"\\/:*\"?<>|").contains(c);
           });
}

/// The name or, when a file of this name exists already, the first free one of "name (2)",
/// "name (3)" and so on.
QString freeName(const QDir &folder, const QString &name, const QStringList &suffixes)
{
    // Leaves room for the number and the suffix.
    constexpr int mostBytes = 240;
    QString stem = name;
    while (stem.toUtf8().size() > mostBytes)
        stem.chop(1);
    QString free = stem;
    const auto isTaken = [&](const QString &suffix) { return folder.exists(free + suffix); };
    for (int number = 2; std::any_of(suffixes.begin(), suffixes.end(), isTaken); ++number)
        free = stem + " (" + QString::number(number) + ")";
    return free;
}

bool copyWhole(const QString &from, const QString &to)
{
    const std::optional<QByteArray> bytes = readWholeFile(from);
    return bytes && writeWholeFile(to, *bytes);
}
} // namespace

GtinDescriptions readGtinDescriptions(const QString &workbook)
{
    const std::optional<QList<Xlsx::Sheet>> sheets = Xlsx::read(workbook);
    if (!sheets || sheets->isEmpty())
        return {{}, "Не удалось прочитать xlsx-файл"};

    GtinDescriptions result;
    QStringList unfit;
    enum Column { Gtin, Name };
    for (const QStringList &row : sheets->first().rows) {
        if (!fitsFileName(row.value(Name)))
            unfit << QString::number(result.rows.size());
        result.rows << GtinDescription{trimmedText(row.value(Gtin)), trimmedText(row.value(Name))};
    }
    if (!unfit.isEmpty())
        return {{},
                "В названиях товаров (" + QString::number(unfit.size()) +
                    ") присутствуют не допустимые символы \\ / : \" * ? < > |\r\nСтрока " +
                    unfit.join(", ") + "\r\nЗамените эти символы и попробуйте открыть файл снова"};
    return result;
}

QString BatchFile::name() const
{
    return QFileInfo(path).completeBaseName();
}

QList<BatchFile> findBatchFiles(const QString &folder, const QList<GtinDescription> &descriptions)
{
    const QString marker = "_gtin_";
    QList<BatchFile> files;
    for (const QFileInfo &found :
         QDir(folder).entryInfoList({"*.csv"}, QDir::Files, QDir::Name | QDir::IgnoreCase)) {
        BatchFile file{.path = found.filePath(), .gtin = {}, .description = {}};
        if (const qsizetype at = file.name().indexOf(marker); at >= 0)
            file.gtin = file.name().mid(at + marker.size(), 14);
        // Excel takes GTINs for numbers and drops their leading zeros.
        const auto row = std::find_if(descriptions.begin(), descriptions.end(),
                                      [&](const GtinDescription &known) {
                                          return known.gtin.rightJustified(14, u'0') == file.gtin;
                                      });
        if (!file.gtin.isEmpty() && row != descriptions.end())
            file.description = row->description;
        files << file;
    }
    return files;
}

bool isNamedByBatch(const BatchFile &file, const QList<GtinDescription> &descriptions)
{
    return std::any_of(descriptions.begin(), descriptions.end(), [&](const GtinDescription &known) {
        const QString &name = known.description;
        return !name.isEmpty() && (file.name() == name || file.name().startsWith(name + " ("));
    });
}

QString newBatchName(const BatchFile &file)
{
    const QDir here = QFileInfo(file.path).dir();
    return here.filePath(freeName(here, file.description, {".csv", ".pdf"}));
}

bool renameBatchFile(const BatchFile &file, const QString &name)
{
    const QString renamed = name + ".csv";
    if (!copyWhole(file.path, renamed))
        return false;
    // Moving keeps the original whole whatever happens.
    const QDir old(QFileInfo(file.path).dir().filePath("old"));
    if (QFile::rename(file.path, old.filePath(freeName(old, file.name(), {".csv"}) + ".csv")))
        return true;
    QFile::remove(renamed);
    return false;
}
