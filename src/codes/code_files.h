#pragma once

#include "code_forms.h"
#include "code_layout.h"

#include <QList>
#include <QString>
#include <QStringList>

#include <functional>
#include <vector>

class CodeTable;

namespace Xlsx
{
struct Cell;
}

/// What kind of code file the user says that he opens, in the order of the file dialog's filters.
enum class CodeFileKind {
    Station = 1, ///< the code-order station, and three other producers told apart by content
    Kontur,
    PlatformOfd,
    Xml,           ///< documents of the marking system and УПД invoices
    Excel,         ///< codes kept from Excel
    OneCBracketed, ///< codes kept from 1С, "(01)...(21)..."
    Json,          ///< codes received through the station's API
};

struct CodeFileFilter {
    CodeFileKind kind;
    QString description; ///< as the file dialog shows it
    QStringList masks;

    QString nameFilter() const; ///< description and masks as QFileDialog reads them
};

/// The seven filters of the dialog that opens code files, the first one being preselected.
const QList<CodeFileFilter> &codeFileFilters();

/// The titles of a table of codes: number, identifier, check part.
QStringList codeTitles();

/// What came out of code files: either codes for the whole table, or nothing and why.
struct CodeImport {
    /// A row for each code, ready for CodeTable::load(), which numbers column 0. Empty when
    /// nothing could be loaded; the table then keeps what it has.
    std::vector<QStringList> rows;
    QStringList titles;       ///< one for each column
    QList<int> hiddenColumns; ///< also those that no code has filled

    QString description; ///< "Загружен файл: ", for the status bar
    QString fileName;    ///< the full path, when it was one file

    QString error;          ///< why there are no codes, for the user
    QString warning;        ///< codes were loaded, but the user should know this
    bool cancelled = false; ///< the progress callback said so

    bool ok() const { return !rows.empty(); }

    /// What the columns tell.
    CodeLayout layout() const;
    /// Shows the codes in the table. Nothing of what it held before counts.
    void loadInto(CodeTable &table) &&;

    bool isOzon = false; ///< a report of sales, which tells no more of its marketplace
};

/// Told how far the work is, from 0 to total; false stops it.
using CodeProgress = std::function<bool(int done, int total)>;

/// Reads the codes of all files, one file after the other. `forms` are those of the product
/// group.
CodeImport readCodeFiles(const QStringList &fileNames, CodeFileKind kind, CodeForms forms,
                         const CodeProgress &progress = {});

/// The sheet of a table of Ozon's sales.
inline const QString ozonSheet = "Продажи OZON";
/// The sheet of codes with the package of each.
inline const QString packageSheet = "Описания упаковок";

/// Reads the first sheet of a workbook: whole codes in its first column, or a table as this program
/// saves it.
CodeImport readCodeWorkbook(const QString &fileName);

/// Why a workbook can't be taken that has numbers in the columns of its codes: those of several
/// boxes are one and the same then. Empty when it can.
QString roundedCode(const QList<Xlsx::Cell> &longNumbers, const QList<qsizetype> &columns);

/// Reads what a data terminal has scanned, one code a line with or without further fields.
CodeImport readTerminalFile(const QString &fileName);
