#include "dialogs.h"
#include "file_suffix.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QComboBox>
#include <QFileDialog>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTimer>

class TestDialogs : public QObject
{
    Q_OBJECT

    std::unique_ptr<Dialogs> m_scripted;

private slots:
    // The program's own boxes, not the ones that tests answer by a script.
    void initTestCase() { m_scripted = Dialogs::replace(std::make_unique<Dialogs>()); }
    void cleanupTestCase() { Dialogs::replace(std::move(m_scripted)); }

    void escIsCancelAndEnterIsHarmless_data()
    {
        QTest::addColumn<QMessageBox::StandardButtons>("buttons");
        QTest::addColumn<int>("key");
        QTest::addColumn<QMessageBox::StandardButton>("pressed");

        const QMessageBox::StandardButtons okCancel = QMessageBox::Ok | QMessageBox::Cancel;
        const QMessageBox::StandardButtons all =
            QMessageBox::Yes | QMessageBox::YesToAll | QMessageBox::No | QMessageBox::Cancel;
        QTest::newRow("Esc") << okCancel << int(Qt::Key_Escape) << QMessageBox::Cancel;
        QTest::newRow("Enter") << okCancel << int(Qt::Key_Return) << QMessageBox::Cancel;
        QTest::newRow("Esc, four buttons") << all << int(Qt::Key_Escape) << QMessageBox::Cancel;
        QTest::newRow("Esc, only Ok") << QMessageBox::StandardButtons(QMessageBox::Ok)
                                      << int(Qt::Key_Escape) << QMessageBox::Ok;
        QTest::newRow("Enter, only Ok") << QMessageBox::StandardButtons(QMessageBox::Ok)
                                        << int(Qt::Key_Return) << QMessageBox::Ok;
    }
    void escIsCancelAndEnterIsHarmless()
    {
        QFETCH(QMessageBox::StandardButtons, buttons);
        QFETCH(int, key);
        QTimer::singleShot(
            0, [&] { QTest::keyClick(QApplication::activeModalWidget(), Qt::Key(key)); });
        QTEST(MessageDlgPosition("Отправить?", QMessageBox::Warning, buttons, nullptr), "pressed");
    }

    /// A scanner types into whatever is in front, and closes its code with Enter.
    void noScanAnswers()
    {
        QTimer::singleShot(0, [] {
            auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
            QVERIFY(box);
            QTest::keyClicks(box, "0104601234567893215Yes");
            QTest::keyClick(box, Qt::Key_Return);
            QTest::keyClick(box->button(QMessageBox::Yes), Qt::Key_Return);
            QVERIFY(box->isVisible());
            box->button(QMessageBox::No)->click();
        });
        const QMessageBox::StandardButton pressed = Dialogs::instance().message(
            nullptr, {.text = "Новая упаковка или вложение?",
                      .buttons = QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel,
                      .isDeafToEnter = true});
        QCOMPARE(pressed, QMessageBox::No);
    }

    void textsArePlainAndStayOnASmallScreen_data()
    {
        QTest::addColumn<QString>("text");
        QTest::newRow("markup") << "<b>Код</b> &amp; <img src='http://127.0.0.1/'>";
        QString codes = "Отклонены:";
        for (int i = 0; i < 500; ++i)
            codes += QString("\n0104607112345678215<b>%1").arg(i);
        QTest::newRow("500 codes") << codes;
        QTest::newRow("one endless word") << QString(1500, 'x');
    }
    void textsArePlainAndStayOnASmallScreen()
    {
        QFETCH(QString, text);
        QTimer::singleShot(0, [&] {
            QWidget *box = QApplication::activeModalWidget();
            const auto *label = box->findChild<QLabel *>("qt_msgbox_label");
            const auto *field = box->findChild<QPlainTextEdit *>();
            const bool shown = field
                                   ? field->isVisible() && field->toPlainText() == text
                                   : label->textFormat() == Qt::PlainText && label->text() == text;
            const QSize size = box->size();
            box->close();
            QVERIFY(shown);
            QVERIFY(size.width() < 1000 && size.height() < 600);
        });
        showError(nullptr, text);
    }

    void savedNamesGetTheirSuffix_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("filter");
        QTest::addColumn<QString>("name");

        const QString text = "Текст (*.csv *.txt)";
        QTest::newRow("none") << "коды" << text << "коды.csv";
        QTest::newRow("own") << "коды.TXT" << text << "коды.TXT";
        QTest::newRow("date") << "Отчет 01.02.2024" << text << "Отчет 01.02.2024.csv";
        QTest::newRow("words") << "ООО им. Ленина" << text << "ООО им. Ленина.csv";
        QTest::newRow("dot at the end") << "коды." << text << "коды.csv";
        QTest::newRow("filter's") << "коды"
                                  << "Книга Excel (*.xlsx)"
                                  << "коды.xlsx";
        QTest::newRow("a workbook called a text") << "коды.csv"
                                                  << "Книга Excel (*.xlsx)"
                                                  << "коды.csv.xlsx";
        QTest::newRow("a text called a workbook") << "коды.xlsx" << text << "коды.xlsx.csv";
        QTest::newRow("any file") << "коды"
                                  << "Все файлы (*.*)"
                                  << "коды.csv";
        QTest::newRow("folder with a dot") << "/a.txt/коды" << text << "/a.txt/коды.csv";
    }
    void savedNamesGetTheirSuffix()
    {
        QFETCH(QString, typed);
        QFETCH(QString, filter);
        QTEST(withSuffix(typed, suffixFor(filter, "csv")), "name");
        QCOMPARE(withSuffix(typed, suffixFor(filter, "")), typed);
    }

    void theChosenFileTypeCounts_data()
    {
        QTest::addColumn<QStringList>("filters");
        QTest::newRow("usual") << QStringList{"Текст (*.csv)", "Книга (*.xlsx)", "Все (*.csv)"};
        QTest::newRow("masks named in the text") << QStringList{
            "Текст (*.csv) (*.csv)", "Книга (*.xlsx) (*.xlsx)", "Для  других(*.csv) (*.csv)"};
    }
    void theChosenFileTypeCounts()
    {
        QFETCH(QStringList, filters);
        const QTemporaryDir folder;
        const QStringList names{"a.csv", "a.xlsx", "a.csv"};
        for (int wanted = 0; wanted < filters.size(); ++wanted) {
            QTimer::singleShot(0, [wanted] {
                QWidget *dialog = QApplication::activeModalWidget();
                auto *types = dialog->findChild<QComboBox *>("fileTypeCombo");
                for (int i = 0; i < wanted; ++i)
                    QTest::keyClick(types, Qt::Key_Down);
                dialog->findChild<QLineEdit *>()->setText("a");
                QMetaObject::invokeMethod(dialog, "accept");
            });
            Dialogs dialogs;
            const Dialogs::ChosenFiles chosen = dialogs.saveFile(
                nullptr, {.folder = folder.path(), .filters = filters, .suffix = "csv"});
            QCOMPARE(chosen.filter, wanted);
            QCOMPARE(chosen.names, QStringList(folder.filePath(names.at(wanted))));
        }
    }

    void namesInQuotesAreSavedWhole()
    {
        const QTemporaryDir folder;
        QTimer::singleShot(0, [] {
            QWidget *dialog = QApplication::activeModalWidget();
            auto *name = dialog->findChild<QLineEdit *>("fileNameEdit");
            QTest::keyClick(name, Qt::Key_Home);
            QTest::keyClicks(name, "OOO \"A\" ");
            QMetaObject::invokeMethod(dialog, "accept");
        });
        const Dialogs::ChosenFiles chosen =
            Dialogs().saveFile(nullptr, {.folder = folder.path(),
                                         .fileName = "Коды \"Ромашка\"",
                                         .filters = {"Текст (*.csv)"},
                                         .suffix = "csv"});
        QCOMPARE(chosen.names, QStringList(folder.filePath("OOO 'A' Коды 'Ромашка'.csv")));
    }

    // A date at the end of the name hides from Qt's dialog which file is going to be replaced.
    void noFileIsReplacedUnasked()
    {
        const QTemporaryDir folder;
        const QString path = folder.filePath("Отчет 01.02.2024.csv");
        QFile file(path);
        QVERIFY(file.open(QFile::WriteOnly));

        const auto saveAs = [](const QString &name) {
            auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget());
            QVERIFY(dialog);
            dialog->findChild<QLineEdit *>()->setText(name);
            QMetaObject::invokeMethod(dialog, "accept");
        };
        int questions = 0;
        // Each step sets the next one off first: a dialog may ask from inside accept().
        std::function<void()> user = [&] {
            QTimer::singleShot(50, &file, user);
            if (auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget())) {
                ++questions;
                box->button(QMessageBox::No)->click();
            } else {
                saveAs(questions == 0 ? QString("Отчет 01.02.2024") : QString("Другой"));
            }
        };
        QTimer::singleShot(50, &file, user);
        Dialogs dialogs;
        const Dialogs::ChosenFiles chosen = dialogs.saveFile(
            nullptr,
            {.folder = folder.path(), .filters = {"Текст (*.csv *.txt)"}, .suffix = "csv"});
        QCOMPARE(questions, 1);
        QCOMPARE(chosen.names, QStringList(folder.filePath("Другой.csv")));
    }

    void scriptsAnswerAndRecord()
    {
        const ScriptedDialogs dialogs({{"Удалить", QMessageBox::Ok},
                                       {"Открыть", QStringList{"a.csv", "b.csv"}, 1},
                                       {"Пароль", QStringList()}});
        QVERIFY(confirmed(nullptr, "Удалить повторы?"));
        const auto chosen = Dialogs::instance().openFiles(nullptr, {.title = "Открыть коды"});
        QCOMPARE(chosen.names.size(), 2);
        QCOMPARE(chosen.filter, 1);
        QVERIFY(!Dialogs::instance().passPhrase(nullptr, "Пароль ключа", ""));
        QCOMPARE(dialogs.messages().first().text, "Удалить повторы?");
    }
};

REGISTER_TEST(TestDialogs)
#include "test_dialogs.moc"
