/*
 * Drives the utilisation tab through its buttons and checks what follows in the code table, the
 * report file, the tray and the practice server's books. A test emits codes on the server, loads
 * them into the table and presses the send button. The tab then settles repeats, asks the service
 * for statuses, removes unfit codes, has the operator confirm, sends the report and can follow it
 * by timer until its receipt. The scripted dialogs supply the operator's answers, so their order
 * mirrors this path.
 */
#include "utilisation_tab.h"

#include "activity.h"
#include "company_lookup.h"
#include "dates.h"
#include "machine_settings.h"
#include "practice_company.h"
#include "scripted_dialogs.h"
#include "string_grid.h"
#include "test_registry.h"
#include "tray.h"

#include <QComboBox>
#include <QPushButton>
#include <QSignalSpy>
#include <QTimer>

namespace
{
const QString reportedGtin = "04601234567893";
const QString group = "ВЕЛОСИПЕДЫ И РАМЫ";
const QString utilisationPath = "/api/v3/utilisation";
} // namespace

/// Sends reports to the practice server, which knows every code and checks every signature.
class TestUtilisationSending : public QObject
{
    Q_OBJECT

    struct World : PracticeCompany {
        // The tab already exists when this body runs, so sign-in, station and group reach it as
        // later changes.
        World()
        {
            signIn();
            connectStation();
            state.group.select(group);
        }

        /// Codes that the operator has in these states, loaded into the table.
        void loadCodes(const QStringList &states)
        {
            std::vector<GridModel::Row> rows;
            for (const QString &code : states) {
                // The status goes into the server's books only. The row gets the code and its
                // check part, so the tab has to ask the service for the status.
                const MarkedUnit unit = stand.books.emitCode(reportedGtin, inn, "bicycle");
                stand.books.setStatus(unit.cis, code);
                rows.push_back({QString(), unit.cis, unit.checkPart});
            }
            state.codeTable.load(rows, codeLayout(TableContent::Codes), TableSource::CZ);
            tab.showAvailability({true, true, TableSource::CZ});
        }

        template <typename T = QWidget>
        T *control(const QString &name)
        {
            return tab.findChild<T *>(name);
        }
        void press(const QString &button) { control<QPushButton>(button)->click(); }
        QString status(int row) const { return factsOf(state.codeTable, row).status; }

        CompanyLookup companies{exchange.http(), state.settings};
        MachineSettings machine{QString()};
        // Declared after the objects it refers to, so that it is built after them and destroyed
        // before them; the spy on its signal has to come later still.
        UtilisationTab tab{{state, exchange, companies, machine}};
        QSignalSpy introductionWanted{&tab, &UtilisationTab::introductionWanted};
        QSignalSpy notices{&Tray::instance(), &Tray::noticed};
    };

    std::unique_ptr<World> m_world;

private slots:
    void init()
    {
        setClock([] { return QDateTime({2026, 12, 31}, {18, 30, 41}); });
        m_world = std::make_unique<World>();
    }
    void cleanup()
    {
        m_world.reset();
        // The tray is a single instance shared by the tests, so notices left by one would
        // otherwise reach the next.
        Tray::instance().hideNotices();
        setClock({});
    }

    void reportIsFollowedToItsReceipt()
    {
        m_world->loadCodes({"EMITTED", "EMITTED"});
        // Two unfinished states make the tab ask more than once: PENDING is told in the dialog
        // after sending, IN_PROGRESS by the tray, and the final state brings the receipt.
        m_world->stand.reports.setStatesBeforeLast({"PENDING", "IN_PROGRESS"});
        const ScriptedDialogs dialogs({
            {"Вы уверены, что хотите отправить отчет о нанесении? ", QMessageBox::Ok},
            {"отправлен. Его статус: Отчет находится в ожидании\r\n", QMessageBox::Ok},
            {"Квитанция отчета о нанесении успешно получена", QMessageBox::Ok},
        });
        m_world->press("sbOtchet");

        const IniFile reports(m_world->folder.filePath("reports.ini"));
        // The key is the report's id and the value its sending time by the fixed clock; the box
        // shows the two joined by an equals sign.
        const QString id = reports.ReadSection("active report").value(0);
        QCOMPARE(id.size(), 36);
        QCOMPARE(reports.ReadString("active report", id), "31.12.2026_18:30:41");
        QCOMPARE(m_world->control<QComboBox>("cbRep")->currentText(), id + "=31.12.2026_18:30:41");

        const QStringList commands = {"cbRep", "sbOtchet", "sbStatusReport", "sbKvitance"};
        auto *timer = m_world->tab.findChild<QTimer *>("tmOtchet");
        // The first question comes after one second; an unfinished state then stretches the
        // interval to a minute.
        QCOMPARE(timer->interval(), 1000);
        QTRY_COMPARE(timer->interval(), 60000);
        QVERIFY(timer->isActive());
        QCOMPARE(m_world->notices.constLast().at(1).toString(),
                 "Cтатус отчета о нанесении " + id + ": Отчет в обработке");
        // Everything is announced as available once more, yet the four commands must stay locked
        // while a report is being followed.
        m_world->tab.showAvailability({true, true, TableSource::CZ});
        for (const QString &name : commands)
            QVERIFY2(!m_world->control(name)->isEnabled(), qPrintable(name));
        // The sent codes keep their old status until the receipt arrives.
        QCOMPARE(m_world->status(0), "ЭМИТИРОВАН");

        // While something else runs the question waits.
        std::optional<Activity::Mark> other(std::in_place);
        const qsizetype asked = m_world->stand.server.requests().size();
        // A zero interval replaces the wait of a minute. The timer can fire many times within the
        // 50 ms, and the unchanged request count shows that no firing asked the server.
        timer->start(0);
        QTest::qWait(50);
        QCOMPARE(m_world->stand.server.requests().size(), asked);
        other.reset();

        // With the mark gone, a later firing gets the final state and the receipt, stops the timer
        // and offers to introduce the codes.
        QTRY_COMPARE(m_world->introductionWanted.size(), 1);
        QVERIFY(!timer->isActive());
        for (const QString &name : commands)
            QVERIFY2(m_world->control(name)->isEnabled(), qPrintable(name));
        for (const int row : {0, 1}) {
            QCOMPARE(m_world->status(row), "НАНЕСЕН");
            QCOMPARE(factsOf(m_world->state.codeTable, row).extendedStatus, "OK");
        }
    }

    void onlyEmittedCodesAreReported()
    {
        m_world->loadCodes({"APPLIED", "EMITTED", "INTRODUCED", "EMITTED"});
        // Read before sending, because removing the unfit codes moves this row from 1 to 0.
        const QString kept = m_world->state.codeTable.text(1, CodeTable::Identifier);
        const ScriptedDialogs dialogs({
            {"Часть кодов в таблице (2) не могут находиться в отчете", QMessageBox::Yes},
            {"Вы уверены", QMessageBox::Ok},
            {"Его статус: Отчет обработан успешно", QMessageBox::Cancel},
        });
        m_world->press("sbOtchet");
        QCOMPARE(m_world->state.codeTable.rows(), 2);
        QCOMPARE(m_world->stand.books.unit(kept)->status, "APPLIED");
        // Cancel turned down the receipt, so no report is followed and the button stays usable.
        QVERIFY(m_world->control("sbOtchet")->isEnabled());
    }

    void nothingIsSentNorDeletedInVain_data()
    {
        QTest::addColumn<QStringList>("states");
        QTest::addColumn<QString>("message");
        QTest::addColumn<bool>("leadsToIntroduction");

        QTest::newRow("applied") << QStringList{"APPLIED", "APPLIED"} << "Все коды уже нанесены"
                                 << true;
        QTest::newRow("introduced")
            << QStringList{"INTRODUCED"} << "Все коды уже введены в оборот" << false;
        // Codes in different unfit statuses get the general message, and the applied one among
        // them does not lead on to introduction.
        QTest::newRow("mixed") << QStringList{"APPLIED", "INTRODUCED"}
                               << "В таблице нет кодов в статусе" << false;
    }
    void nothingIsSentNorDeletedInVain()
    {
        QFETCH(QStringList, states);
        QFETCH(QString, message);
        QFETCH(bool, leadsToIntroduction);
        m_world->loadCodes(states);
        const ScriptedDialogs dialogs({{message, QMessageBox::Ok}});
        m_world->press("sbOtchet");
        // Counted by path, since asking for the statuses is a request to the same server.
        QCOMPARE(m_world->stand.server.requests(utilisationPath).size(), 0);
        QCOMPARE(m_world->state.codeTable.rows(), int(states.size()));
        QCOMPARE(m_world->introductionWanted.size(), int(leadsToIntroduction));
    }

    /// Without an answer no status is known; the codes must not be taken for unfit.
    void silentServiceCostsNoCodes()
    {
        m_world->loadCodes({"EMITTED", "EMITTED"});
        m_world->stand.server.disturbNext("/api/v3/true-api/cises/info",
                                          PracticeServer::Trouble::HangUp);
        const ScriptedDialogs dialogs({{"Сервер Честного знака не доступен", QMessageBox::Ok}});
        m_world->press("sbOtchet");
        QCOMPARE(m_world->stand.server.requests(utilisationPath).size(), 0);
        QCOMPARE(m_world->state.codeTable.rows(), 2);
    }

    void keptRepeatStopsTheReport()
    {
        m_world->loadCodes({"EMITTED", "EMITTED"});
        m_world->state.codeTable.addRow(m_world->state.codeTable.row(0));
        const ScriptedDialogs dialogs({{"обнаружен идентичный", QMessageBox::No}});
        m_world->press("sbOtchet");
        QCOMPARE(m_world->state.codeTable.rows(), 3);
        // No request of any kind has gone out: a repeat is settled before the statuses are asked
        // for, and the answer No stops there.
        QCOMPARE(m_world->stand.server.requests().size(), 0);
    }

    void spoiltCodesAreReportedAndNotIntroduced()
    {
        m_world->loadCodes({"EMITTED"});
        m_world->control<QComboBox>("cbOtchet")->setCurrentText("Отбраковка");
        m_world->control<QComboBox>("cbBrak")->setCurrentText("Утрата товаров");
        const ScriptedDialogs dialogs({
            {"отправить отчет о отбраковке в Честный знак?\r\n\r\nПричина: Утрата товаров\r\n"
             "Кодов: 1",
             QMessageBox::Ok},
            {"Отчет о отбраковке ", QMessageBox::Ok},
            {"Квитанция отчета о отбраковке успешно получена", QMessageBox::Ok},
        });
        m_world->press("sbOtchet");
        // The button is locked while the report is followed, so its return marks the end of the
        // whole exchange.
        QTRY_VERIFY(m_world->control("sbOtchet")->isEnabled());
        QCOMPARE(m_world->introductionWanted.size(), 0);
        const QString code = m_world->state.codeTable.text(0, CodeTable::Identifier);
        QCOMPARE(m_world->stand.books.unit(code)->withdrawReason, "DAMAGE_LOSS");
    }

    void receiptIsLoadedOnDemand()
    {
        m_world->loadCodes({"EMITTED"});
        // Read now, because the table is emptied below and has to be filled again from the
        // receipt.
        const QString code = m_world->state.codeTable.text(0, CodeTable::Identifier);
        const ScriptedDialogs dialogs({
            {"Вы уверены", QMessageBox::Ok},
            {"Его статус", QMessageBox::Cancel},
            {"РЕЗУЛЬТАТ ОБРАБОТКИ ОТЧЕТА: \r\n(0) OK", QMessageBox::Ok},
            {"Номер отчета должен содержать 36 символов", QMessageBox::Ok},
        });
        m_world->press("sbOtchet");
        m_world->state.codeTable.clearCodes();
        m_world->press("sbKvitance");
        // The receipt brings back the code and its result; the check part in the third column
        // stays empty.
        QCOMPARE(m_world->state.codeTable.row(0), QStringList({"1", code, "", "", "OK"}));

        m_world->press("sbStatusReport");
        QCOMPARE(m_world->notices.constLast().at(1).toString(),
                 "Cтатус обработки отчета: Отчет обработан успешно");
        // Three characters break the rule of 36, which gives the last scripted message instead of
        // a receipt.
        m_world->control<QComboBox>("cbRep")->setEditText("123");
        m_world->press("sbKvitance");
    }

    void placesAreOfferedWhereTheIdIsWrong()
    {
        m_world->state.group.select("БИОЛОГИЧЕСКИ АКТИВНЫЕ ДОБАВКИ");
        m_world->loadCodes({"EMITTED"});
        const QString place = "5a1e2c9e-0c58-4c10-9a6e-2f1c7f0f2b11";
        m_world->stand.station.setPlaces(
            Json::array({Json{{"groupId", 17}, {"vetisGuid", place}}}));
        // Five characters cannot be a place id, so the tab offers to ask the station. Yes puts the
        // one place set above into the field, and the Cancel after it keeps the report from being
        // sent.
        m_world->control<QComboBox>("acbFias")->setEditText("short");
        const ScriptedDialogs dialogs({
            {"Запросить идентификатор площадки?", QMessageBox::Yes},
            {"Вы уверены", QMessageBox::Cancel},
        });
        m_world->press("sbOtchet");
        QCOMPARE(m_world->control<QComboBox>("acbFias")->currentText(), place);
    }
};

REGISTER_TEST(TestUtilisationSending)

#include "test_utilisation_sending.moc"
