#include "cades_signer.h"
#include "dates.h"
#include "document_tabs.h"
#include "markirovka.h"
#include "operator_form.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "program_state.h"
#include "scripted_dialogs.h"
#include "test_registry.h"

#include <QAction>
#include <QComboBox>
#include <QDateEdit>
#include <QLineEdit>
#include <QPushButton>
#include <QToolBar>

namespace
{
const QString alpha = PracticeInn;
const QString beta = "7707083893";
const QString group = "tires";

QString keysOfBoth()
{
    static const QTemporaryDir keys;
    static const bool areMade = !makePracticeCertificate({keys.path(), "Альфа", alpha}).isEmpty() &&
                                !makePracticeCertificate({keys.path(), "Бета", beta}).isEmpty();
    return areMade ? keys.path() : QString();
}

/// A program, and the operator that it talks to.
struct Office {
    Office()
    {
        stand.server.writeHosts(state.settings);
        window = std::make_unique<TMarkirovka>(state);
        window->show();
        (void)QTest::qWaitForWindowActive(window.get());
    }

    template <typename Widget>
    Widget *find(const QString &name)
    {
        return window->findChild<Widget *>(name);
    }
    void press(const QString &action)
    {
        QWidget *button =
            find<QToolBar>("CoolBar1")->widgetForAction(window->findChild<QAction *>(action));
        QTest::mouseClick(button, Qt::LeftButton);
    }
    void type(const QString &field, const QString &text)
    {
        auto *edit = find<QLineEdit>(field);
        edit->setFocus();
        edit->selectAll();
        QTest::keyClicks(edit, text);
    }

    /// The user types the INN and signs in. No certificate has to be looked for.
    void workFor(const QString &inn)
    {
        type("INN_CZ", inn);
        press("sbChZ");
        auto *form = find<TSUZ_Form>({});
        const auto *certificates = form->findChild<QComboBox *>("cmbCertificates");
        QTRY_VERIFY(
            certificates->currentText().startsWith(inn == alpha ? u"Альфа"_qs : u"Бета"_qs));
        form->findChild<QPushButton *>("btnGetToken")->click();
        form->close();
    }
    void open(const MarkedUnit &unit)
    {
        stand.books.enter(unit);
        QFile file(folder.filePath("codes.csv"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(unit.wholeCode().toUtf8() + "\r\n");
        file.close();
        window->openCodeFiles({file.fileName()}, CodeFileKind::Station);
    }
    void writeOff(const QString &number)
    {
        auto *tab = find<QWidget>("tsKill");
        find<DocumentTabs>({})->setCurrentWidget(tab);
        find<QComboBox>("cbReason")->setCurrentIndex(1);
        type("DocKill", number);
        find<QPushButton>("sbKill")->click();
    }

    PracticeOperator stand;
    QTemporaryDir folder;
    CadesSigner signer{keysOfBoth(), [](const QString &) { return std::nullopt; }};
    ProgramState state{ProgramFolder(folder.path()), signer};
    std::unique_ptr<TMarkirovka> window;
};
} // namespace

/// Companies take turns in one program.
class TestCompanyChange : public QObject
{
    Q_OBJECT

private:
    const QList<ScriptedDialogs::Answer> m_sending = {
        {"проверить статус кодов", QMessageBox::Cancel},
        {"отправить документ в ГИС МТ?", QMessageBox::Ok},
        {"успешно создан", QMessageBox::Cancel}};

private slots:
    /// What the second one sends is what a program sends that has never known the first.
    void nothingPassesToTheOther()
    {
        OperatorBooks books;
        const MarkedUnit ofAlpha = books.emitCode("04601234567893", alpha, group);
        const MarkedUnit left = books.emitCode("04601234567893", alpha, group);
        const MarkedUnit ofBeta = books.emitCode("04601234567893", beta, group);

        Office shared;
        shared.workFor(alpha);
        {
            const ScriptedDialogs dialogs(m_sending);
            shared.open(ofAlpha);
            shared.find<QDateEdit>("DateKill")->setDate(now().date().addDays(-3));
            shared.writeOff("A-1");
        }
        shared.open(left);
        shared.type("DocKill", "A-2");
        {
            const ScriptedDialogs dialogs(
                {{"заполнены при работе за «Альфа». Оставить их для ИНН 7707083893?",
                  QMessageBox::No}});
            shared.workFor(beta);
        }
        QVERIFY(shared.state.codeTable.isEmpty());

        Office alone;
        alone.workFor(beta);
        for (Office *office : {&shared, &alone}) {
            const ScriptedDialogs dialogs(m_sending);
            office->open(ofBeta);
            office->writeOff("B-1");
        }
        const KeptDocument document = shared.stand.monitoring.documents().value(1);
        const KeptDocument expected = alone.stand.monitoring.documents().value(0);
        QCOMPARE(document.content, expected.content);
        QVERIFY(!document.content.isEmpty());
        QCOMPARE(document.inn, beta);
        QCOMPARE(document.errors, expected.errors);
    }
};

REGISTER_TEST(TestCompanyChange)
#include "test_company_change.moc"
