#include "code_file_commands.h"
#include "code_pdf.h"
#include "marking_code.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "test_state.h"

class TestCodeFileCommands : public QObject
{
    Q_OBJECT

private slots:
    /// Nothing but the codes of a file that could be read replaces those in the table.
    void pdfFillsTheTableOrLeavesIt()
    {
        TestState test;
        const auto state = test.start();
        StringGrid grid;
        grid.setGrid(&state->codeTable);
        CodeFileCommands commands(*state, grid);
        state->codeTable.load({{"", "own code", ""}}, codeLayout(TableContent::Codes),
                              TableSource::OZ);

        const QString wrong = test.folder.filePath("wrong.pdf");
        QFile file(wrong);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.close();
        const QString empty = test.folder.filePath("empty.pdf");
        writeCodePdf(empty, {{""}, 1, 1, 20, 58, 40});
        {
            const ScriptedDialogs dialogs({{"Импорт кодов из pdf", QStringList()},
                                           {"Импорт кодов из pdf", QStringList(wrong)},
                                           {"Не удалось прочитать pdf-файл: ", QMessageBox::Ok},
                                           {"Импорт кодов из pdf", QStringList(empty)},
                                           {"не содержат кодов маркировки", QMessageBox::Ok}});
            commands.importPdf(false);
            commands.importPdf(false);
            commands.importManyPdf();
        }
        QCOMPARE(state->codeTable.text(0, 1), QString("own code"));
        QCOMPARE(state->codeTable.SourceKind(), TableSource::OZ);

        const QString good = test.folder.filePath("good.pdf");
        const QString identifier = "010460123456789021aBcDeFgHiJkLm";
        writeCodePdf(good, {{FNC1 + identifier}, 1, 1, 20, 58, 40});
        const ScriptedDialogs dialogs({{"Импорт кодов из pdf", QStringList(good)}});
        commands.importManyPdf();
        QCOMPARE(state->codeTable.row(0), QStringList({"1", identifier, ""}));
        QCOMPARE(state->codeTable.SourceKind(), TableSource::CZ);
        QCOMPARE(state->codeTable.fileName(), good);
        QCOMPARE(state->settings.ReadString("Application", "PathPDF"), test.folder.path());
    }

    /// As plain codes they would all be sent as the contents of one package.
    void savedPackagesComeBackAsPackages()
    {
        TestState test;
        const auto state = test.start();
        StringGrid grid;
        grid.setGrid(&state->codeTable);
        CodeFileCommands commands(*state, grid);
        const QString code = "010460123456789021aBcDeFgHiJkLm";
        state->codeTable.load({{"", code, "00123456789012345675"}},
                              codeLayout(TableContent::Packages), TableSource::Agregat);
        const QString file = test.folder.filePath("table.xlsx");
        const ScriptedDialogs dialogs({{"Сохранить таблицу в Excel", QStringList(file)},
                                       {"Таблица сохранена", QMessageBox::Ok},
                                       {"для печати этикеток", QStringList(file)}});
        commands.saveTable();
        state->codeTable.load({}, codeLayout(TableContent::Codes), TableSource::CZ); // a restart
        commands.importTable();
        QCOMPARE(state->codeTable.SourceKind(), TableSource::Agregat);
        QCOMPARE(factsOf(state->codeTable, 0).package, "00123456789012345675");
    }
};

REGISTER_TEST(TestCodeFileCommands)
#include "test_code_file_commands.moc"
