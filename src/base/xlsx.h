#pragma once

#include <QList>
#include <QString>
#include <QStringList>

#include <optional>

/// Excel workbooks as rows of texts.
namespace Xlsx
{
struct Sheet {
    QString name;
    QList<QStringList> rows;
    QList<double> columnWidths; ///< in characters; columns without one are fitted when written
    bool firstRowIsTitle = false; ///< written bold
};

/// The sheets of a workbook. Texts come as shown, whole numbers with all their digits, dates as
/// "yyyy-mm-dd hh:nn:ss", and the escape "_x001D_" as it is written. Rows and cells that the file
/// leaves out come as empty ones. Nothing when the file cannot be read.
std::optional<QList<Sheet>> read(const QString &fileName);

/// Writes all cells as texts, so that no GTIN loses its zeros; GS becomes "_x001D_". The old file
/// stays until the new one is complete. False when it could not be written.
bool write(const QString &fileName, const QList<Sheet> &sheets,
           const QString &application = QStringLiteral("Gondavel"));
} // namespace Xlsx
