/*
 * Drives the tab that pairs previous marking codes with new ones, from keyboard input to the sent
 * document. The first tests work on the shared tab built by init() and feed its grid by typed
 * keys, the clipboard or a file, then compare whole rows as text. The sending tests build a tab of
 * their own on a practice company, because they need its server and its record of documents.
 * Message boxes and file pickers are answered by a script, which has to exist before the click
 * that opens them.
 */
#include "remark_tab.h"

#include "dates.h"
#include "program_state.h"
#include "scripted_dialogs.h"
#include "sending_company.h"
#include "string_grid.h"
#include "test_parts.h"
#include "test_registry.h"
#include "test_state.h"

#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>

class TestRemarkTab : public QObject
{
    Q_OBJECT

    static QString code(int number)
    {
        // Expects a two-digit number, which completes a serial of 13 characters: 10 gives the
        // serial 5000000000010 and a code of 31 characters in all.
        return "01046012345678932150000000000" + QString::number(number);
    }

    static QStringList codesIn(const StringGrid &grid)
    {
        QStringList codes;
        // The row number comes first, so "2 " and a code is a filled second row. A row without a
        // second cell gives "2", one whose second cell holds an empty text gives "2 " with a blank
        // at the end, and the comparisons tell the two apart.
        for (int row = 0; row < grid.grid().rows(); ++row)
            codes << grid.grid().row(row).join(' ');
        return codes;
    }

    /// Each key goes where the focus is by then.
    static void scan(const QString &keys)
    {
        // The focus is looked up anew for each key because typing opens a cell editor and ending a
        // code moves on to another cell. Characters outside Latin-1 would arrive as zero, so
        // Cyrillic text can't be typed this way.
        for (const QChar key : keys)
            QTest::keyClick(QApplication::focusWidget(), key.toLatin1());
    }

    TestState m_folder;
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<TestParts> m_parts;
    std::unique_ptr<RemarkTab> m_tab;
    StringGrid *m_grid = nullptr;

private slots:
    void init()
    {
        m_state = m_folder.start();
        m_parts = std::make_unique<TestParts>(*m_state);
        m_tab = std::make_unique<RemarkTab>(*m_parts);
        m_grid = m_tab->findChild<StringGrid *>("sgOldKod");
        // Keys go to the application's focus widget, and there is none until a window is active.
        // Hence the tab is shown, its grid focused and the activation awaited before a test
        // begins.
        m_tab->show();
        m_grid->setFocus();
        QVERIFY(QTest::qWaitForWindowActive(m_tab.get()));
    }

    void cleanup()
    {
        // The tab goes before the state, because it was built on parts that were built on that
        // state.
        m_tab.reset();
        m_state.reset();
    }

    /// The keys of one code follow those of the other without a pause, as from a scanner's memory.
    void scannerFeedsCodeAfterCode_data()
    {
        // "end" follows each of the three codes, "lastEnd" just the last one. The pair "\r\t" has
        // to count as one step, or an empty row would appear between codes. With no end at all, a
        // code has to be recognised as finished when the next one begins.
        QTest::addColumn<QString>("end");
        QTest::addColumn<QString>("lastEnd");
        QTest::newRow("Enter") << "\r"
                               << "";
        QTest::newRow("Tab") << "\t"
                             << "";
        QTest::newRow("both") << "\r\t"
                              << "";
        QTest::newRow("nothing") << ""
                                 << "\r";
    }
    void scannerFeedsCodeAfterCode()
    {
        QFETCH(QString, end);
        QFETCH(QString, lastEnd);
        // What follows the serial number must not reach the table: the rows expected below hold
        // code(i) without this tail. The final "4" is the empty row waiting for another code.
        const QString tail = "91EE0692dGVzdA==";
        for (int i = 10; i < 13; ++i)
            scan(code(i) + tail + end);
        scan(lastEnd);
        QCOMPARE(codesIn(*m_grid),
                 QStringList({"1 " + code(10), "2 " + code(11), "3 " + code(12), "4"}));
    }

    void shortTextIsNoCode()
    {
        // The text stays in its cell, but no second row is added, as it would be after a code.
        scan("12\t");
        QCOMPARE(codesIn(*m_grid), QStringList("1 12"));
    }

    /// Where the program can't switch it off.
    void codeTypedWithCapsLockIsRefused()
    {
        // Goes in as the native modifiers of the event, which QTest::keyClick offers no way to
        // set. The key itself is 0, so a receiver has just the text and these modifiers to go by.
        constexpr quint32 capsLock = 2;
        const auto type = [](const QString &text) {
            for (const QChar c : text) {
                QKeyEvent key(QEvent::KeyPress, 0, Qt::NoModifier, 0, 0, capsLock, c);
                QApplication::sendEvent(QApplication::focusWidget(), &key);
            }
        };
        ScriptedDialogs dialogs({{"включен Caps Lock", QMessageBox::Ok}});
        type("0104601234567893215Abcdefghijkl");
        scan("\r");
        // The message may come a turn of the event loop later, so the check waits for it. The
        // refused text is gone from the cell afterwards, and no second row has been added.
        QTRY_COMPARE(dialogs.messages().size(), 1);
        QCOMPARE(codesIn(*m_grid), QStringList("1"));

        // A beginning typed with the lock on does not spoil the cell: after three backspaces the
        // same editor accepts a proper code.
        type("01a");
        scan("\b\b\b" + code(10) + '\r');
        QCOMPARE(codesIn(*m_grid), QStringList({"1 " + code(10), "2"}));
    }

    void cyrillicLettersAreRefused()
    {
        ScriptedDialogs dialogs({{"Переключите раскладку клавиатуры", QMessageBox::Ok}});
        // The letters after Enter open the editor of the second row, which makes it the focus
        // widget fetched below. The Cyrillic text is then set directly, since scan() can pass on
        // Latin-1 alone.
        scan(code(10) + "\rabc");
        auto *editor = qobject_cast<QLineEdit *>(QApplication::focusWidget());
        QVERIFY(editor);
        editor->setText("0104601234567893215фисВ");
        QTest::keyClick(editor, Qt::Key_Return);
        QTRY_COMPARE(dialogs.messages().size(), 1);
        QCOMPARE(codesIn(*m_grid), QStringList({"1 " + code(10), "2"}));
        // Rows count from 0, so the user is still in the second row, where the refused text was,
        // and can scan again at once.
        QCOMPARE(m_grid->currentRow(), 1);
    }

    /// As they stand in a sheet or on a label. Where a tyre has no previous code, none may move up.
    void codesArePasted_data()
    {
        QTest::addColumn<QString>("copied");
        QTest::addColumn<QStringList>("rows");
        QTest::newRow("with its row's number") << "12\t" + code(10) << QStringList{"1 " + code(10)};
        QTest::newRow("of a label")
            << "(01)04601234567893(21)5000000000010" << QStringList{"1 " + code(10)};
        // A quote at the start is dropped, and the blank line keeps its place as row 2, so that
        // code(12) stays in row 3. The line end after the last code adds no row.
        QTest::newRow("a column") << '"' + code(10) + "\r\n\r\n" + code(12) + "\r\n"
                                  << QStringList{"1 " + code(10), "2", "3 " + code(12)};
        // A word or a dash in place of a code gives an empty row instead of an error, and the code
        // after it keeps its position.
        QTest::newRow("the first one is lost") << "утерян\r\n" + code(11) + "\r\n-\r\n"
                                               << QStringList{"1", "2 " + code(11), "3"};
    }
    void codesArePasted()
    {
        QFETCH(QString, copied);
        QFETCH(QStringList, rows);
        QGuiApplication::clipboard()->setText(copied);
        QTest::keyClick(m_grid, Qt::Key_V, Qt::ControlModifier);
        // Scanning must continue in the row under the pasted ones. After three pasted rows
        // code(20) lands in row 4, and row 5 is the new empty one.
        scan(code(20) + '\r'); // goes on below
        const QStringList next = {QString::number(rows.size() + 1) + ' ' + code(20),
                                  QString::number(rows.size() + 2)};
        QCOMPARE(codesIn(*m_grid), rows + next);

        // The same into a cell that is being typed in.
        m_grid->grid().replaceRows({{"1"}}, 2);
        m_grid->edit(m_grid->model()->index(0, 1));
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_V, Qt::ControlModifier);
        // A single pasted value waits in the editor until Enter. Several rows are entered by the
        // paste itself, so an Enter here would be one too many.
        if (rows.size() == 1)
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        scan(code(20) + '\r');
        QCOMPARE(codesIn(*m_grid), rows + next);
    }

    void codesFromFile()
    {
        const QString path = m_folder.folder.filePath("old.csv");
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly));
        // The second one has a quote in its serial number; the third is a package.
        const QByteArray tail = "\x1D"
                                "91EE06\x1D"
                                "92" +
                                QByteArray(44, 'x');
        // The literals are split after each \x escape, because the escape would swallow the
        // hexadecimal digits that follow. The file starts with a byte order mark, and its second
        // line is quoted as in CSV, where a doubled quote stands for one. The two marking codes
        // are loaded without mark, quoting or tail, and the package line is left out.
        file.write("\xEF\xBB\xBF"
                   "0104601234567893215000000000010" +
                   tail + "\n\"" + "01046012345678932150000000\"\"0001" + tail + "\"\n" +
                   "00046012345678932150\n");
        file.close();

        auto *open = m_tab->findChild<QToolButton *>("sbOpenRem");
        const QStringList loaded = {"1 0104601234567893215000000000010",
                                    "2 01046012345678932150000000\"0001"};
        {
            ScriptedDialogs dialogs({{"Файл с кодами маркировки", QStringList(path)}});
            open->click();
            QCOMPARE(codesIn(*m_grid), loaded);
        }
        // A file that can't be opened leaves the loaded rows as they were. The picker starts in
        // the folder that holds old.csv.
        ScriptedDialogs dialogs({{"Файл с кодами маркировки", QStringList(path + ".lost")},
                                 {"Не удалось открыть файл", QMessageBox::Ok}});
        open->click();
        QCOMPARE(codesIn(*m_grid), loaded);
        QCOMPARE(dialogs.fileQuestions().first().folder, m_folder.folder.path());
    }

    void goodsGetNewCodes()
    {
        SendingCompany company;
        // The second load replaces the first in the code table, so the tab sees two new codes, and
        // "old" keeps the identifiers for the grid of previous ones.
        const QStringList old = company.loadCodes({"INTRODUCED", "INTRODUCED"});
        const QStringList fresh = company.loadCodes({"APPLIED", "EMITTED"}, "REMARK");
        RemarkTab tab(company);
        tab.showAvailability(CanSend);
        tab.findChild<QComboBox *>("cbReasonRemark")->setCurrentText("Ошибки описания");
        tab.findChild<QLineEdit *>("edTnVedRemark")->setText("4011100009");
        GridModel &previous = tab.findChild<StringGrid *>("sgOldKod")->grid();
        auto *send = tab.findChild<QPushButton *>("cbRemark");

        // Enough codes, but one of the goods has none of them.
        previous.replaceRows({{"1", old.at(0)}, {"2", ""}, {"3", old.at(1)}}, 2);
        {
            ScriptedDialogs dialogs({{"на каждый новый код", QMessageBox::Ok}});
            send->click();
        }
        // Now three rows are filled against two new codes. Sending and writing the file both ask
        // about the surplus, and Cancel stops either of them.
        previous.setText(1, 1, old.at(1));
        {
            ScriptedDialogs dialogs(
                {{"Прежних кодов (3) больше, чем новых (2)", QMessageBox::Cancel},
                 {"Прежних кодов (3) больше, чем новых (2)", QMessageBox::Cancel}});
            send->click();
            tab.findChild<QPushButton *>("sbRemarkXML")->click();
        }
        // Rows are matched by position: the first new code stands beside an empty cell, the second
        // beside old.at(0), and the third row lies beyond the new codes. That makes 1 of 2. With
        // this reason a gap is a question that can be cancelled, not a refusal.
        previous.replaceRows({{"1", ""}, {"2", old.at(0)}, {"3", old.at(1)}}, 2);
        tab.findChild<QComboBox *>("cbReasonRemark")->setCurrentIndex(0);
        {
            ScriptedDialogs dialogs({{"есть не у всех новых: у 1 из 2", QMessageBox::Cancel}});
            send->click();
        }
        QCOMPARE(company.documentsSent(), 0);
        // Removing the empty row moves both previous codes up beside the two new ones, so the
        // question about sending comes without a warning.
        previous.deleteRow(0);
        {
            ScriptedDialogs dialogs({{"отправить документ в ГИС МТ?", QMessageBox::Ok},
                                     {"успешно создан", QMessageBox::Cancel}});
            send->click();
            QVERIFY(!dialogs.messages().first().text.contains("ВНИМАНИЕ"));
        }
        for (const int i : {0, 1}) {
            QCOMPARE(company.status(fresh.at(i)), "INTRODUCED");
            QCOMPARE(company.status(old.at(i)), "REMARK_RETIRED");
        }
    }

    void previousCodesStayBesideTheNewOnes()
    {
        CodeTable &codes = m_state->codeTable;
        // The new codes are loaded as 33, 11, 22, and each previous text names the code it belongs
        // to. Sorting and deleting must move these pairs together, while "spare" has no partner
        // and stays last.
        codes.load({{"", code(33)}, {"", code(11)}, {"", code(22)}},
                   codeLayout(TableContent::Codes), TableSource::CZ);
        m_grid->grid().replaceRows({{"1", "of 33"}, {"2", "of 11"}, {"3", "of 22"}, {"4", "spare"}},
                                   2);
        QVERIFY(codes.sortBy(CodeTable::Identifier));
        QCOMPARE(codesIn(*m_grid), QStringList({"1 of 11", "2 of 22", "3 of 33", "4 spare"}));
        codes.deleteRow(0);
        QCOMPARE(codesIn(*m_grid), QStringList({"1 of 22", "2 of 33", "3 spare"}));
        codes.deleteRow(1); // the next new one must not get what 33 has replaced
        QCOMPARE(codesIn(*m_grid), QStringList({"1 of 22", "2 spare"}));
        // A fresh load is matched by code, not by position: 22 was in row 1 and takes its previous
        // code along to row 2. The unknown 44 gets an empty cell.
        codes.load({{"", code(44)}, {"", code(22)}}, codeLayout(TableContent::Codes),
                   TableSource::CZ);
        QCOMPARE(codesIn(*m_grid), QStringList({"1 ", "2 of 22", "3 spare"}));
    }

    void customsCodesFromCards_data()
    {
        QTest::addColumn<QString>("status");
        QTest::addColumn<QString>("emissionType");
        QTest::addColumn<bool>("isAnswered");
        QTest::addColumn<QStringList>("messages");
        // Asked in each case, because the test ticks the box for codes from the cards and types
        // none itself. The other messages show how far the check of the new codes got.
        const QStringList question = {"хотите заполнить ТН ВЭД из карточек?"};

        QTest::newRow("good") << "APPLIED"
                              << "REMARK" << true
                              << question + QStringList{"отправить документ в ГИС МТ?"};
        QTest::newRow("other goods")
            << "APPLIED"
            << "LOCAL" << true
            << question + QStringList{"тип эмиссии \"Перемаркировка\" (первая ошибка в строке 1)"};
        QTest::newRow("not applied")
            << "EMITTED"
            << "REAPPLY" << true
            << question + QStringList{"\"НАНЕСЕН\" (первая ошибка в строке 1)"};
        QTest::newRow("no answer")
            << "APPLIED"
            << "REMARK" << false
            << question + QStringList{"Сервер Честного знака не доступен",
                                      "Не удалось проверить статус кодов в таблице"};
    }
    void customsCodesFromCards()
    {
        QFETCH(QString, status);
        QFETCH(QString, emissionType);
        QFETCH(bool, isAnswered);
        QFETCH(QStringList, messages);
        SendingCompany company;
        company.loadCodes({status}, emissionType);
        RemarkTab tab(company);
        tab.showAvailability(CanSend);
        tab.findChild<QCheckBox *>("cbTnTab")->setChecked(true);
        if (!isAnswered)
            company.stand.server.disturbNext("/api/v3/true-api/cises/info",
                                             PracticeServer::Trouble::HangUp);
        QList<ScriptedDialogs::Answer> script;
        for (const QString &message : messages)
            script.push_back({message, QMessageBox::Ok});
        // Just the good case reaches the final message, so the script grows by one entry there.
        // The difference in length, 3 - 2 = 1 or 2 - 2 = 0, is then the number of documents
        // expected.
        if (status == "APPLIED" && emissionType == "REMARK" && isAnswered)
            script.push_back({"успешно создан", QMessageBox::Cancel});
        ScriptedDialogs dialogs(script);
        tab.findChild<QPushButton *>("cbRemark")->click();
        const QList<KeptDocument> sent = company.stand.monitoring.documents();
        QCOMPARE(sent.size(), script.size() - messages.size());
        if (!sent.isEmpty())
            QVERIFY(sent.first().content.contains(R"("tnved_10":"4011100009")"));
    }

    void uploadFileIsNamedByTheDay()
    {
        SendingCompany company;
        company.loadCodes({"APPLIED"});
        RemarkTab tab(company);
        // Having codes is enough for writing the file: neither a token nor the right to send is
        // passed.
        tab.showAvailability({.hasCodes = true});
        tab.findChild<QLineEdit *>("edTnVedRemark")->setText("4011100009");
        const QString path = company.folder.filePath("remark.xml");
        ScriptedDialogs dialogs({{"документа \"перемаркировка\"", QStringList(path)},
                                 {"успешно записан в файл  " + path, QMessageBox::Ok}});
        tab.findChild<QPushButton *>("sbRemarkXML")->click();
        // The proposed name carries the INN and today's date, although the scripted picker then
        // chooses another path.
        QCOMPARE(dialogs.fileQuestions().first().fileName,
                 "Перемаркировка ИНН 7700000016_" + dateText(now().date()) + ".xml");
        QFile file(path);
        QVERIFY(file.open(QIODevice::ReadOnly));
        QVERIFY(file.readAll().contains("<tnved_code_10>4011100009</tnved_code_10>"));
    }
};

REGISTER_TEST(TestRemarkTab)
#include "test_remark_tab.moc"
