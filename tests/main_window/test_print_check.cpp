#include "print_check.h"
#include "scripted_dialogs.h"
#include "test_registry.h"
#include "test_state.h"

#include <QDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QTimer>

class TestPrintCheck : public QObject
{
    Q_OBJECT

private:
    static void fill(CodeTable &table, int count, const QString &fileName = {})
    {
        const QString checkPart = "\x1D"
                                  "91EE06\x1D"
                                  "92" +
                                  QString(44, 'x');
        table.load(
            std::vector<QStringList>(count, {"", "010460000000001521abcdefghijklm", checkPart}),
            codeLayout(TableContent::Codes), TableSource::CZ, {}, fileName);
    }

    static CodeTable::RowRange allRows(const CodeTable &table) { return {0, table.rows() - 1}; }

    /// Answers the next dialog, if one opens.
    static void answerDialog(const std::function<void(QDialog &)> &answer)
    {
        QTimer::singleShot(0, [answer] {
            auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            QVERIFY(dialog);
            answer(*dialog);
        });
    }

private slots:
    void asksOnlyAboutLargeTables()
    {
        TestState test;
        const auto state = test.start();
        CodeTable &table = state->codeTable;
        fill(table, 6000);
        QVERIFY(CheckKodsForPrint(nullptr, *state, allRows(table)));
        fill(table, 6001);
        {
            const ScriptedDialogs dialogs({{"Количество кодов в таблице 6001", QMessageBox::No}});
            QVERIFY(CheckKodsForPrint(nullptr, *state, allRows(table)));
        }
        const ScriptedDialogs dialogs({{"Уменьшить количество", QMessageBox::Cancel}});
        QVERIFY(!CheckKodsForPrint(nullptr, *state, allRows(table)));
        QCOMPARE(table.rows(), 6001);
        QVERIFY(CheckKodsForPrint(nullptr, *state, {0, 99})); // only these are printed
    }

    void makesTheTableSmaller()
    {
        TestState test;
        const auto state = test.start();
        CodeTable &table = state->codeTable;
        fill(table, 7000);
        table.setFirstNumber(10);
        const ScriptedDialogs dialogs({{"Уменьшить количество", QMessageBox::Yes},
                                       {"Уменьшить количество", QMessageBox::Yes},
                                       {"с номера 5010 по номер 7009?\nВсего будет удалено "
                                        "кодов: 2000",
                                        QMessageBox::Ok}});
        answerDialog([](QDialog &range) { range.reject(); });
        QVERIFY(!CheckKodsForPrint(nullptr, *state, allRows(table)));
        QCOMPARE(table.rows(), 7000);
        answerDialog([](QDialog &range) {
            QCOMPARE(range.findChild<QLineEdit *>("Edit1")->text(), "5010");
            range.findChild<QPushButton *>("BitBtn2")->click();
        });
        QVERIFY(!CheckKodsForPrint(nullptr, *state, allRows(table)));
        QCOMPARE(table.rows(), 5000);
    }

    void offersToSplitTheFile()
    {
        const QTemporaryDir folder;
        QFile file(folder.filePath("codes.csv"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(QByteArray("0104600000000015\n").repeated(6001));
        file.close();
        TestState test;
        const auto state = test.start();
        CodeTable &table = state->codeTable;
        fill(table, 6001, file.fileName());
        const ScriptedDialogs dialogs({{"Вы выбрали файл с 6001 кодами", QMessageBox::Yes},
                                       {"Файл успешно разделен на 2 частей", QMessageBox::Ok}});
        answerDialog([](QDialog &split) { split.findChild<QPushButton *>("BitBtn1")->click(); });
        QVERIFY(!CheckKodsForPrint(nullptr, *state, allRows(table)));
        QVERIFY(QFile::exists(folder.filePath("codes_N2.csv")));
    }

    void refusesFaultyCodes()
    {
        TestState test;
        const auto state = test.start();
        CodeTable &table = state->codeTable;
        fill(table, 3);
        table.setText(1, table.column(&CodeFacts::checkPart), "short");
        const ScriptedDialogs dialogs({{"В кодах  2,  обнаружены ошибки", QMessageBox::Ok}});
        QVERIFY(!CheckKodsForPrint(nullptr, *state, allRows(table)));
        QCOMPARE(factsOf(table, 1).status, "ОШИБКА ДЛИНЫ КОДА");
        QVERIFY(CheckKodsForPrint(nullptr, *state, {2, 2}));
    }
};

REGISTER_TEST(TestPrintCheck)
#include "test_print_check.moc"
