/*
 * Walks through the operator's work against a practice stand: signing in, connecting to the
 * station, ordering codes, taking them and closing the order, then either introducing the goods or
 * reporting the codes as applied. Each step leaves its results in the shared World, in the form,
 * the journal and the code table, and the next step starts from them, so the order of steps
 * matters. walk() runs the steps and stops at the first failure. The steps compare statuses in the
 * journal, and the tests end by comparing those in the code table.
 */
#include "code_files.h"
#include "code_information.h"
#include "company_lookup.h"
#include "document_submission.h"
#include "group_description.h"
#include "machine_settings.h"
#include "operator_form.h"
#include "order_list.h"
#include "practice_certificate.h"
#include "practice_operator.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "test_state.h"
#include "utilisation_tab.h"

#include <QAbstractButton>
#include <QAction>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTabWidget>

namespace
{
const QString gtin = "04670000000018";
const QString otherGtin = "04670000000025";
const QString connectionId = "11111111-2222-3333-4444-555555555555";
} // namespace

/// A new participant's first day, by the buttons that he presses: from the choice of a certificate
/// to codes that may be put on sale. What each step does in detail has tests of its own.
class TestMainRoad : public QObject
{
    Q_OBJECT

    struct World {
        World()
        {
            // The body runs after all members are built, so the form and the exchange already
            // exist when the hosts are written.
            stand.server.writeHosts(state->settings);
            stand.books.addCard({.gtin = gtin, .name = "Товар летний"});
            stand.books.addCard({.gtin = otherGtin, .name = "Товар зимний"});
        }

        // The order of the members matters: the state is started from the test, the exchange needs
        // the state, and the form needs both. They are destroyed the other way round.
        PracticeOperator stand;
        TestState test;
        std::unique_ptr<ProgramState> state = test.start();
        OperatorExchange exchange{*state};
        TSUZ_Form form{*state, exchange};
    };

private slots:
    void init();
    // Without this the next init() would build its World while the old one, with its form and
    // server, still existed, since make_unique() runs before the old pointer is released.
    void cleanup() { m_world.reset(); }
    void tyresAreIntroduced();
    void bicyclesAreReported();

private:
    void press(const QString &button) const;
    void type(const QString &field, const QString &text) const;
    QString error() const { return m_world->form.findChild<QLabel *>("lbErr")->text(); }
    QStringList shownStatuses() const;

    using Step = void (TestMainRoad::*)() const;
    bool walk(const QList<Step> &steps) const; ///< false when one has failed
    void setUp() const;
    void order() const;
    void takeCodes() const;
    void closeOrder() const;

    std::unique_ptr<World> m_world;
};

void TestMainRoad::init()
{
    m_world = std::make_unique<World>();
    // The certificate goes into the World's own folder, so it can't be made earlier. The form is
    // already built by then, and setUp() expects to find the certificate in it once it is shown.
    QVERIFY(!makePracticeCertificate({m_world->test.folder.path()}).isEmpty());
}

void TestMainRoad::press(const QString &name) const
{
    auto *button = m_world->form.findChild<QAbstractButton *>(name);
    // click() would work on a hidden button and do nothing on a disabled one, so both are checked
    // first. A failure here returns from press() alone; the calling step goes on, and walk()
    // notices afterwards.
    QVERIFY2(button && button->isVisible() && button->isEnabled(), qUtf8Printable(name));
    button->click();
    QCoreApplication::processEvents();
}

void TestMainRoad::type(const QString &name, const QString &text) const
{
    auto *field = m_world->form.findChild<QWidget *>(name);
    QVERIFY2(field && field->isVisible() && field->isEnabled(), qUtf8Printable(name));
    // Keys have to go to the edit inside a combo box, so the box must be editable. Any other field
    // is taken for a QLineEdit.
    if (const auto *box = qobject_cast<QComboBox *>(field))
        field = box->lineEdit();
    // With everything selected, the typed text replaces what the field held, such as the quantity
    // of the previous product.
    static_cast<QLineEdit *>(field)->selectAll();
    QTest::keyClicks(field, text);
}

QStringList TestMainRoad::shownStatuses() const
{
    const Journal &journal = m_world->form.journal();
    QStringList texts;
    // shownRows() gives row numbers of the list, so the texts are read from the list, in the order
    // shown.
    for (const int row : journal.shownRows())
        texts << journal.list().text(row, OrderColumn::Status);
    return texts;
}

bool TestMainRoad::walk(const QList<Step> &steps) const
{
    for (const Step step : steps) {
        (this->*step)();
        // A failed check only leaves the step it stands in, so the failure has to be asked for
        // here, before a later step relies on what is missing.
        if (QTest::currentTestFailed())
            return false;
    }
    return true;
}

void TestMainRoad::setUp() const
{
    // No answers are prepared, as this step expects no questions.
    const ScriptedDialogs dialogs;
    m_world->form.show();
    QCoreApplication::processEvents();
    QVERIFY(m_world->form.findChild<QComboBox *>("cmbCertificates")
                ->currentText()
                .contains("Учебные шины"));
    press("btnGetToken");
    QCOMPARE(error(), "");
    QVERIFY(m_world->state->session.TokenValid());
    QCOMPARE(m_world->form.findChild<QLabel *>("pINN")->text(), " ИНН: " + PracticeInn);

    // press() and type() accept visible widgets only, so the page with the station's fields has to
    // be opened first.
    m_world->form.findChild<QTabWidget *>("PageControl1")->setCurrentIndex(1);
    type("edIdConnect", connectionId);
    press("btnProverka");
    QCOMPARE(error(), "");
    QCOMPARE(m_world->exchange.station().omsId(), StationService::omsId(PracticeInn));
}

void TestMainRoad::order() const
{
    // Prepared before the button that asks is pressed: yes to the order, no to being told when it
    // is ready.
    const ScriptedDialogs dialogs({{"хотите создать заказ в СУЗ?", QMessageBox::Yes},
                                   {"получить сообщение о готовности?", QMessageBox::No}});
    type("cbGtin", gtin);
    type("edQuantity", "3");
    press("AddGtinZakaz");
    type("cbGtin", otherGtin);
    type("edQuantity", "2");
    press("AddGtinZakaz");
    press("btnZakasCreate");
    // Both products go into one order at the station, while the journal shows a row for each.
    // Their status may arrive later, so it is waited for.
    QCOMPARE(m_world->stand.station.orders().size(), 1);
    QTRY_COMPARE(shownStatuses(), QStringList({"Активен", "Активен"}));
}

void TestMainRoad::takeCodes() const
{
    // Has to be connected before the press, as the signal is emitted during it. Its first argument
    // is the list of code files.
    QSignalSpy wanted(&m_world->form, &TSUZ_Form::codesWanted);
    const ScriptedDialogs dialogs({{"Вы хотите продолжить работу с кодами?", QMessageBox::Yes}});
    press("btnGetKode");
    QCOMPARE(shownStatuses(), QStringList({"Получен", "Получен"}));
    QCOMPARE(wanted.size(), 1);
    QVERIFY(!m_world->form.isVisible());

    const CodeForms forms = descriptionOf(m_world->state->group.group()).codeForms;
    const CodeImport codes =
        readCodeFiles(wanted.at(0).at(0).toStringList(), CodeFileKind::Station, forms);
    QCOMPARE(codes.error, "");
    // 3 codes of the first product and 2 of the second.
    QCOMPARE(codes.rows.size(), size_t(5));
    // The last part of both tests works on this table, so the codes that were read have to be put
    // there.
    m_world->state->codeTable.load(codes.rows, codes.layout(), TableSource::CZ);
    // Each code must be known to the stand, which finds it by the identifier joined with cell 2.
    for (const QStringList &row : codes.rows)
        QVERIFY(m_world->stand.books.unit(row.at(CodeTable::Identifier) + row.at(2)));
}

void TestMainRoad::closeOrder() const
{
    const ScriptedDialogs dialogs({{"хотите закрыть заказ прямо сейчас?", QMessageBox::Yes}});
    // takeCodes() has left the form hidden, and the action is checked for being visible. It is put
    // away again at the end.
    m_world->form.show();
    m_world->form.journal().setCurrentRow(0);
    auto *close = m_world->form.findChild<QAction *>("pmCloseZ");
    QVERIFY(close && close->isVisible());
    close->trigger();
    // Only the product of the current row is closed; the other one in the same order keeps its
    // status.
    QCOMPARE(shownStatuses(), QStringList({"Закрыт", "Получен"}));
    m_world->form.hide();
}

void TestMainRoad::tyresAreIntroduced()
{
    // The steps fail inside their own functions, so the test itself has to return when walk() says
    // false.
    if (!walk({&TestMainRoad::setUp, &TestMainRoad::order, &TestMainRoad::takeCodes,
               &TestMainRoad::closeOrder}))
        return;

    const CodeTable &table = m_world->state->codeTable;
    Json document = {{"products_list", Json::array()}, {"trade_participant_inn", PracticeInn}};
    for (int row = 0; row < table.rows(); ++row)
        document["products_list"].push_back(Json{{"ki", table.text(row, CodeTable::Identifier)}});
    const DocumentOutcome sent =
        NewDocTrueApi(m_world->exchange, {TurnoverDocument::LP_INTRODUCE_OST, toBytes(document)});
    QCOMPARE(sent.message, "");
    QVERIFY(sent.isCreated());
    // The last row is included in the range, hence rows() - 1, which is 4 for five codes. This
    // call has to come before the comparison, which reads the statuses from the table.
    QVERIFY(InfoStatusAllCIS(m_world->exchange, m_world->state->codeTable, 0, table.rows() - 1));
    for (int row = 0; row < table.rows(); ++row)
        QCOMPARE(factsOf(table, row).status, "В ОБОРОТЕ");
}

void TestMainRoad::bicyclesAreReported()
{
    // The group is chosen before the first step, because takeCodes() reads the files by the code
    // forms of the group in the state.
    m_world->state->group.select("ВЕЛОСИПЕДЫ И РАМЫ");
    if (!walk({&TestMainRoad::setUp, &TestMainRoad::order, &TestMainRoad::takeCodes}))
        return;

    CompanyLookup companies(m_world->exchange.http(), m_world->state->settings);
    const MachineSettings machine{QString()};
    UtilisationTab tab({*m_world->state, m_world->exchange, companies, machine});
    tab.showGroup(m_world->state->group.group());
    // The table source is the same that takeCodes() loaded the codes with.
    tab.showAvailability({true, true, TableSource::CZ});
    // One question and two messages follow the click, and the script has to last until the final
    // one.
    const ScriptedDialogs dialogs({{"отправить отчет о нанесении?", QMessageBox::Ok},
                                   {"Отчет обработан успешно", QMessageBox::Ok},
                                   {"Не забудьте ввести коды в оборот", QMessageBox::Ok}});
    tab.findChild<QAbstractButton *>("sbOtchet")->click();
    const CodeTable &table = m_world->state->codeTable;
    // The report is processed after the click has returned, so each row's status is waited for
    // instead of being compared at once.
    for (int row = 0; row < table.rows(); ++row)
        QTRY_COMPARE(factsOf(table, row).status, "НАНЕСЕН");
}

REGISTER_TEST(TestMainRoad)
#include "test_main_road.moc"
