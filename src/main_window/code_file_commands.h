#pragma once

#include "code_files.h"

#include <QObject>

class StringGrid;
struct ProgramState;

/// The commands that load the code table from files and save it to files. Each asks for the file,
/// does the work and tells what came of it.
class CodeFileCommands : public QObject
{
    Q_OBJECT

public:
    /// The grid shows the code table.
    CodeFileCommands(ProgramState &state, StringGrid &grid);

    void openFiles();
    /// Files whose names tell their kind may be of another one than was said.
    void open(const QStringList &fileNames, CodeFileKind kind);
    void importTable();      ///< "Импорт таблицы из Excel"
    void openTerminalFile(); ///< "Просмотр файла выгрузки из ТСД"

    // Codes that come as pictures. What is read from PDF files is also written to text files beside
    // them.
    void importPdf(bool withoutCheckParts); ///< "Импорт кодов из pdf"
    void importManyPdf(); ///< "Загрузить несколько файлов pdf"
    void convertEps();    ///< "Преобразовать eps в pdf и csv"

    void saveCodesAlone(bool withoutCheckParts); ///< the codes alone
    void saveTable();                            ///< the whole table

signals:
    /// The table holds the codes of other files, and its columns fit them.
    void loaded();

private:
    /// Reads under a busy mark and replaces the table, or tells why not.
    void load(const std::function<CodeImport(const CodeProgress &progress)> &read);
    void openWorkbook(const QString &fileName);
    QWidget *window() const;

    ProgramState &m_state;
    StringGrid &m_grid;
};
