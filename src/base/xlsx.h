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
    QList<QStringList> rows;         ///< each as long as its last filled cell
    QList<double> columnWidths = {}; ///< in characters, 0 hides; columns without one are fitted
    QList<qsizetype> hiddenColumns = {};
    bool firstRowIsTitle = false; ///< written bold and centred
    int numberColumn = -1;        ///< whose whole numbers are written as such, not as texts
    QStringList merged = {};      ///< cells that are one, "D1:E1"
};

/// What one sheet can hold.
inline constexpr qsizetype MostRows = 1'048'576;
inline constexpr qsizetype MostColumns = 16'384;

/// What the document says of where it comes from.
struct Origin {
    QString company = "Gondavel";
    QString application = "Gondavel";
};

/// The sheets of a workbook, in the order of their tabs. Texts come as shown, whole numbers with
/// all their digits, dates as "yyyy-mm-dd hh:nn:ss", and the escape "_x001D_" as it is written.
/// Rows and cells that the file leaves out come as empty ones. Nothing when the file is damaged, no
/// workbook, or bigger than any honest one.
std::optional<QList<Sheet>> read(const QString &fileName);

/// Writes all cells as texts, so that no GTIN loses its zeros; GS becomes "_x001D_". Every page is
/// A4 in landscape. The old file stays until the new one is complete. False when it could not be
/// written or a cell or sheet is longer than a workbook can hold.
bool write(const QString &fileName, const QList<Sheet> &sheets, const Origin &origin = {});
} // namespace Xlsx
