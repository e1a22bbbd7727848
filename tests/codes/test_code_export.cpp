#include "code_export.h"
#include "code_files.h"
#include "file_faults.h"
#include "sample_codes.h"
#include "test_registry.h"

class TestCodeExport : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void writesText_data();
    void writesText();
    void aFaultOfTheDiskIsNoSuccess_data();
    void aFaultOfTheDiskIsNoSuccess();
    void workbooksComeBack();
    void keepsTheOldFileOnFailure();

private:
    std::unique_ptr<QTemporaryDir> m_folder;
    CodeTable m_table;
};

void TestCodeExport::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    m_table.load({{"", kIdentifier, kCheckPart, "В ОБОРОТЕ"}, {""}, {"", identifier(3)}},
                 codeLayout(TableContent::Statuses).first(4), TableSource::CZ);
}

void TestCodeExport::writesText_data()
{
    QTest::addColumn<CodeExportFormat>("format");
    QTest::addColumn<bool>("withoutCheckParts");
    QTest::addColumn<QString>("firstLine");

    QTest::newRow("csv") << CodeExportFormat::Csv << false << kCode;
    QTest::newRow("txt, identifiers") << CodeExportFormat::Txt << true << kIdentifier;
    QTest::newRow("escaped") << CodeExportFormat::EscapedCsv << false
                             << "\"" + QString(kCode).replace("\"", "\"\"") + "\"";
}

void TestCodeExport::writesText()
{
    QFETCH(CodeExportFormat, format);
    QFETCH(bool, withoutCheckParts);
    QFETCH(QString, firstLine);
    const QString fileName = m_folder->filePath("codes.csv");
    const ExportOutcome outcome = exportCodes(m_table, fileName, format, withoutCheckParts);
    QVERIFY(outcome.ok);
    QCOMPARE(outcome.message, "Коды маркировки сохранены в файл  " + fileName);

    QFile file(fileName);
    QVERIFY(file.open(QIODevice::ReadOnly));
    QCOMPARE(file.readAll(), (firstLine + "\r\n\r\n" + identifier(3) + "\r\n").toLatin1());
}

void TestCodeExport::workbooksComeBack()
{
    const QString codes = m_folder->filePath("codes.xlsx");
    QVERIFY(exportCodes(m_table, codes, CodeExportFormat::Xlsx, false).ok);
    const CodeImport codeImport = readCodeWorkbook(codes);
    QCOMPARE(codeImport.rows.size(), 2u);
    QCOMPARE(codeImport.rows[0].mid(1), (QStringList{kIdentifier, kCheckPart}));

    const QString table = m_folder->filePath("table.xlsx");
    const ExportOutcome outcome = exportTable(m_table, table, {50, 300, -1, 100});
    QVERIFY(outcome.ok);
    QCOMPARE(outcome.message, "Таблица сохранена в файл  " + table);
    const CodeImport tableImport = readCodeWorkbook(table);
    QCOMPARE(tableImport.titles,
             (QStringList{"№", "КИ (код идентификации)", "Ключ и код проверки", "Статус"}));
    QCOMPARE(tableImport.rows.size(), 3u);
    QCOMPARE(tableImport.rows[0], m_table.row(0));
}

void TestCodeExport::keepsTheOldFileOnFailure()
{
    const QString folder = m_folder->filePath("none/");
    QCOMPARE(exportCodes(m_table, folder + "a.csv", CodeExportFormat::Csv, false).message,
             "Ошибка создания файла");
    QVERIFY(!exportCodes(m_table, folder + "a.xlsx", CodeExportFormat::Xlsx, false).ok);
    QCOMPARE(exportTable(m_table, folder + "a.xlsx", {}).message,
             "Не удалось сохранить таблицу в файл " + folder + "a.xlsx");

    // Such a file couldn't be opened again.
    m_table.setText(2, CodeTable::Identifier, identifier(3) + QChar(0));
    const ExportOutcome outcome =
        exportCodes(m_table, m_folder->filePath("a.csv"), CodeExportFormat::Csv, false);
    QVERIFY(!outcome.ok && outcome.message.contains("№ 3 "));
}

void TestCodeExport::aFaultOfTheDiskIsNoSuccess_data()
{
    QTest::addColumn<CodeExportFormat>("format");
    QTest::newRow("text") << CodeExportFormat::Csv;
    QTest::newRow("workbook") << CodeExportFormat::Xlsx;
}

void TestCodeExport::aFaultOfTheDiskIsNoSuccess()
{
    QFETCH(CodeExportFormat, format);
    const auto save = [&] {
        return exportCodes(m_table, m_folder->filePath("codes"), format, false).ok;
    };
    QCOMPARE(FileFaults::whatGetsLost(m_folder->filePath("codes"), save), "");
}

REGISTER_TEST(TestCodeExport)
#include "test_code_export.moc"
