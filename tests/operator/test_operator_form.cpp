#include "operator_form.h"
#include "order_entry_panel.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "test_state.h"
#include "text.h"

#include <QAbstractButton>
#include <QDialog>
#include <QFile>
#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTabWidget>
#include <QTest>

/// How the window of the operator's services keeps its tabs and the one journal together. Nobody is
/// signed in, so it asks no service.
class TestOperatorForm : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void eachTabHasItsOwnList();
    void anotherGroupBeginsAnew();
    void typedValuesOutliveDialogs();
    void ordersStayWhileAQuestionIsOpen();
    void documentsNeedASignIn();
    void missingConnectionBringsUpItsField();
    void brokenLogIsTold();
    void standsInFrontAfterAPassPhrase();

private:
    void show();
    template <typename Widget>
    Widget *child(const QString &name) const
    {
        return m_form->findChild<Widget *>(name);
    }
    QTabWidget &tabs() const { return *child<QTabWidget>("PageControl1"); }

    std::unique_ptr<TestState> m_test;
    std::unique_ptr<ProgramState> m_state;
    std::unique_ptr<OperatorExchange> m_exchange;
    std::unique_ptr<TSUZ_Form> m_form;
};

void TestOperatorForm::init()
{
    m_test = std::make_unique<TestState>();
    QFile goods(m_test->folder.filePath("Gtin_tires_7701234567.txt"));
    QVERIFY(goods.open(QIODevice::WriteOnly));
    goods.write(toWindows1251(u"№;GTIN;Наименование\r\n1;04600000000017;Шина\r\n"));
    goods.close();

    m_state = m_test->start();
    m_state->participant.setInn("7701234567");
    m_exchange = std::make_unique<OperatorExchange>(*m_state);
    m_form = std::make_unique<TSUZ_Form>(*m_state, *m_exchange);
}

void TestOperatorForm::cleanup()
{
    m_form.reset();
    m_exchange.reset();
    m_state.reset();
}

void TestOperatorForm::show()
{
    m_form->hide();
    m_form->show();
    QCoreApplication::processEvents();
}

void TestOperatorForm::eachTabHasItsOwnList()
{
    show();
    Journal &journal = m_form->journal();
    auto *orderTable = child<QWidget>("pSgNew");
    QCOMPARE(journal.listRows(), 0);

    tabs().setCurrentIndex(1);
    QCOMPARE(journal.mode(), ZakazGridMode::GTIN);
    QCOMPARE(journal.list().text(0, 1), "04600000000017");
    child<QLineEdit>("edQuantity")->setText("7");
    child<QAbstractButton>("AddGtinZakaz")->click();
    QVERIFY(orderTable->isVisible());
    QCOMPARE(journal.list().text(0, Journal::Ordered), "1");

    tabs().setCurrentIndex(0);
    QCOMPARE(journal.listRows(), 0);
    QVERIFY(!orderTable->isVisible());

    tabs().setCurrentIndex(1);
    QVERIFY(orderTable->isVisible());
    QCOMPARE(journal.list().text(0, Journal::Ordered), "1");
}

void TestOperatorForm::anotherGroupBeginsAnew()
{
    show();
    tabs().setCurrentIndex(1);
    show();
    QCOMPARE(tabs().currentIndex(), 1);
    QCOMPARE(m_form->journal().listRows(), 1);

    m_form->hide();
    m_state->group.select("ОБУВНЫЕ ТОВАРЫ");
    show();
    QCOMPARE(tabs().currentIndex(), 0);
    QCOMPARE(m_form->journal().listRows(), 0);
    QCOMPARE(child<QLabel>("pGrupp")->text(), "   ОБУВНЫЕ ТОВАРЫ");
}

void TestOperatorForm::typedValuesOutliveDialogs()
{
    show();
    tabs().setCurrentIndex(1);
    auto *connection = child<QLineEdit>("edIdConnect");
    QTest::keyClicks(connection, "1234");
    child<QLabel>("lbErr")->setText("Счет отправлен");
    {
        QDialog dialog(m_form.get());
        dialog.show();
        QCoreApplication::processEvents();
    }
    m_form->activateWindow();
    QCoreApplication::processEvents();
    QCOMPARE(connection->text(), "1234");
    QCOMPARE(child<QLabel>("lbErr")->text(), "Счет отправлен");
}

/// Otherwise the answer would close or download the orders of another list.
void TestOperatorForm::ordersStayWhileAQuestionIsOpen()
{
    show();
    tabs().setCurrentIndex(1);
    QCoreApplication::processEvents();
    QDialog question(m_form.get());
    question.open();
    {
        const ScriptedDialogs nothingIsRead;
        emit m_form->findChild<OrderEntryPanel *>()->ordersChanged();
        QCoreApplication::processEvents();
    }
    // Without a connection the attempt to read the orders ends here.
    const ScriptedDialogs dialogs({{"Необходимо заполнить идентификатор", QMessageBox::Ok}});
    question.close();
    QTRY_COMPARE(dialogs.messages().size(), 1);
}

void TestOperatorForm::documentsNeedASignIn()
{
    show();
    QVERIFY(!tabs().isTabVisible(2));
    m_state->session.accept("token");
    QVERIFY(tabs().isTabVisible(2));
    m_state->session.drop();
    QVERIFY(!tabs().isTabVisible(2));
}

void TestOperatorForm::missingConnectionBringsUpItsField()
{
    emit m_exchange->station().connectionIdWanted();
    QCoreApplication::processEvents();
    QVERIFY(m_form->isVisible());
    QCOMPARE(tabs().currentIndex(), 1);
    QCOMPARE(m_form->focusWidget(), child<QLineEdit>("edIdConnect"));
}

void TestOperatorForm::brokenLogIsTold()
{
    show();
    auto *log = child<QAbstractButton>("cb1");
    log->click();
    QVERIFY(m_state->exchangeLog.isEnabled());
    // What the operation says when it ends does not hide it.
    emit m_state->exchangeLog.failed("Протокол не записан");
    emit m_exchange->station().errorText({});
    QVERIFY(!log->isChecked());
    QCOMPARE(child<QLabel>("lbErr")->text(), "Протокол не записан");
    show();
    QCOMPARE(child<QLabel>("lbErr")->text(), "");
}

void TestOperatorForm::standsInFrontAfterAPassPhrase()
{
    // The question closes, and the desktop brings the window under it to the front.
    struct AskingSigner : Signer {
        QList<Certificate> certificates() override
        {
            QCoreApplication::processEvents(); // the form has come up
            main.activateWindow();
            QCoreApplication::processEvents();
            isInFront = QApplication::activeWindow() == &main;
            return {};
        }
        Signature sign(const QByteArray &, const QString &, Kind) override { return {}; }
        QWidget main;
        bool isInFront = false;
    } signer;
    const QTemporaryDir folder;
    ProgramState state(ProgramFolder(folder.path()), signer);
    OperatorExchange exchange(state);
    signer.main.show();
    TSUZ_Form form(state, exchange, &signer.main);
    form.setWindowFlag(Qt::Window);
    form.show();
    QTRY_VERIFY(signer.isInFront);
    QTRY_COMPARE(QApplication::activeWindow(), &form);
}

REGISTER_TEST(TestOperatorForm)
#include "test_operator_form.moc"
