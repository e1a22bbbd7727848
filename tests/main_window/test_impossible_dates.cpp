#include "document_tabs.h"

#include "date_field.h"
#include "dialogs.h"
#include "operator_form.h"
#include "practice_company.h"
#include "test_parts.h"
#include "test_registry.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFile>
#include <QLineEdit>
#include <QTest>

namespace
{
const QString impossible = "31.11.2026";

/// Hears what is asked, and thinks better of it.
class HeardDialogs : public Dialogs
{
public:
    explicit HeardDialogs(QStringList &heard)
        : m_heard(heard)
    {
    }
    QMessageBox::StandardButton message(QWidget *, const Message &message) override
    {
        m_heard << message.text;
        return QMessageBox::Cancel;
    }
    ChosenFiles openFiles(QWidget *, const FileQuestion &question) override
    {
        return openFile(nullptr, question);
    }
    ChosenFiles openFile(QWidget *, const FileQuestion &question) override
    {
        m_heard << question.title;
        return {};
    }
    ChosenFiles saveFile(QWidget *, const FileQuestion &question) override
    {
        return openFile(nullptr, question);
    }

private:
    QStringList &m_heard;
};

/// A company that can send whatever its tabs and the operator's window make.
struct ReadyCompany : PracticeCompany {
    ReadyCompany()
    {
        signIn();
        connectStation();
        const QString code = stand.books.emitCode("04601234567893", inn).cis;
        state.codeTable.load({{QString(), code}}, codeLayout(TableContent::Codes), TableSource::CZ);
        for (DocumentTab *tab : tabs.findChildren<DocumentTab *>())
            tab->showAvailability({.hasCodes = true, .tokenValid = true});
    }

    template <typename Control>
    Control *find(const QString &name)
    {
        if (auto *found = tabs.findChild<Control *>(name))
            return found;
        if (!m_window)
            m_window = std::make_unique<TSUZ_Form>(state, exchange);
        return m_window->findChild<Control *>(name);
    }

    /// "name=value", as somebody types, chooses or ticks it.
    void choose(const QString &choice)
    {
        const QString name = choice.section('=', 0, 0);
        const QString value = choice.section('=', 1);
        if (name == "group") {
            state.group.select(value);
            for (DocumentTab *tab : tabs.findChildren<DocumentTab *>())
                tab->showGroup(state.group.group());
        } else if (auto *list = find<QComboBox>(name)) {
            list->setCurrentText(value);
            QCOMPARE(list->currentText(), value);
        } else if (auto *line = find<QLineEdit>(name)) {
            line->selectAll();
            line->insert(value);
        } else {
            find<QAbstractButton>(name)->setChecked(!value.isEmpty());
        }
    }

    QByteArray settings() const
    {
        QFile file(state.folder.settingsFile());
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    }

    TestParts parts{state};
    DocumentTabs tabs{parts, [](CodeTable::RowRange) { return true; }};

private:
    std::unique_ptr<TSUZ_Form> m_window;
};

struct Command {
    QString date;
    QString button;
    QStringList choices = {};
};

void addCommands(const QList<Command> &commands)
{
    QTest::addColumn<QString>("date");
    QTest::addColumn<QString>("button");
    QTest::addColumn<QStringList>("choices");
    for (const Command &command : commands)
        QTest::addRow("%s, %s, %s", qPrintable(command.button), qPrintable(command.date),
                      qPrintable(command.choices.join(' ')))
            << command.date << command.button << command.choices;
}

const QString introduced = "cbVvodVid=Производство РФ";
const QString toys = "group=ИГРЫ И ИГРУШКИ ДЛЯ ДЕТЕЙ";
const QString remains = "cbVvodVid=Маркировка остатков";
const QString supplements = "group=БИОЛОГИЧЕСКИ АКТИВНЫЕ ДОБАВКИ";
const QString retail = "cbPrichina=Розничная реализация";

const QList<Command> takenDates = {
    {"DateVvod", "btnGisSendVvod", {introduced}},
    {"DateVvod", "btnVvodOborotXML", {introduced}},
    {"DateSertSootv", "btnGisSendVvod", {introduced, "edSertSootv=RU 1"}},
    {"dtFTS", "btnGisSendVvod", {"cbVvodVid=Импорт с ФТС"}},
    {"PDDate", "btnGisSendVvod", {"cbVvodVid=Трансграничная торговля"}},
    {"dtCustom", "btnGisSendVvod", {toys, remains, "cbAddRD=1", "edCustom=1"}},
    {"DateDoc", "btnSheepGoods"},
    {"DateDoc", "btnSheepGoods", {"ckbEaES=1"}},
    {"DateOtgr", "btnSheepGoods", {"ckbEaES=1"}},
    {"DateReceipt", "sbVivod", {retail}},
    {"DateReceipt", "sbVivodXml", {retail}},
    {"DateSpisan", "sbVivod", {retail}},
    {"DateSpisan", "sbVivodXml", {retail}},
    {"DateKill", "sbKill"},
    {"DateReturn", "sbReturn", {"cbCostRet=1"}},
    {"DateReturn", "sbReturnXML", {"cbCostRet=1"}},
    {"DateRemark", "cbRemark"},
    {"DateRemark", "sbRemarkXML"},
    {"dtpSgrRemark", "cbRemark", {"cbSertDoc=1", "edSgrRemark=RU 1"}},
    {"dtpDatePrKor", "cbCisChange", {"cbDatePrKor=1"}},
    {"dtpSrokGodnKor", "cbCisChange", {supplements, "cbSrokGodnKor=1"}},
    {"dtpDateSertKorr", "cbCisChange", {"edNameDokKorr=RU 1"}},
    {"dtpDateSertKorr", "sbAddSert", {"edNameDokKorr=RU 1"}},
    {"dtpProduce", "sbOtchet", {supplements}},
    {"dtpSrokGodn", "sbOtchet", {supplements, "cbVidSrok=Дата"}},
    {"dtDokN", "sbAllDok"},
    {"dtDokE", "sbAllDok"},
    {"dtEDO_N", "cbInput"},
    {"dtEDO_E", "sbOutput"},
    {"dtEmisN", "btnGetMyCIS", {"cbDateEmis=1"}},
    {"dtEmisEnd", "btnGetMyCIS", {"cbDateEmis=1"}},
};

/// Beside numbers that aren't given, and where the document has no place for them.
const QList<Command> otherDates = {
    {"DateSertSootv", "btnGisSendVvod", {introduced, "edSertSootv="}},
    {"DateSertSootv",
     "btnGisSendVvod",
     {"cbVvodVid=Получение от физических лиц", "edSertSootv=RU 1"}},
    {"dtCustom", "btnGisSendVvod", {toys, remains, "cbAddRD=1", "edCustom="}},
    {"DateOtgr", "btnSheepGoods"},
    {"DateSpisan", "sbVivod", {"cbPrichina=Дистанционная продажа"}},
    {"DateSpisan", "sbVivodXml", {supplements, "cbPrichina=Истечение срока годности"}},
    {"DateReturn", "sbReturn", {"cbTipDokReturn=Возврат при дистанционной продаже", "cbCostRet="}},
    {"dtpSgrRemark", "cbRemark", {"cbSertDoc=1", "edSgrRemark="}},
    {"dtpDatePrKor", "cbCisChange", {"cbDatePrKor="}},
    {"dtpDateSertKorr", "cbCisChange", {"edNameDokKorr="}},
    {"dtpSrokGodn", "sbOtchet", {supplements, "cbOtchet=Отбраковка"}},
    {"dtEmisN", "btnGetMyCIS", {"cbDateEmis="}},
};
} // namespace

/// What is no date ends every command that takes it, before it has done anything.
class TestImpossibleDates : public QObject
{
    Q_OBJECT

    /// All that the program says when the button is pressed.
    static QStringList pressed(ReadyCompany &world)
    {
        QFETCH(QString, date);
        QFETCH(QString, button);
        QFETCH(QStringList, choices);
        for (const QString &choice : choices)
            world.choose(choice);
        world.choose(date + '=' + impossible);
        QStringList heard;
        auto before = Dialogs::replace(std::make_unique<HeardDialogs>(heard));
        world.find<QAbstractButton>(button)->click();
        Dialogs::replace(std::move(before));
        return heard;
    }

private slots:
    void nothingIsDone_data() { addCommands(takenDates); }
    void nothingIsDone()
    {
        QFETCH(QString, date);
        ReadyCompany world;
        const QByteArray settings = world.settings();
        QCOMPARE(pressed(world), QStringList("Нет такой даты: " + impossible));
        QVERIFY(world.stand.server.requests().isEmpty());
        QCOMPARE(world.settings(), settings);
        QCOMPARE(world.find<DateField>(date)->text(), impossible);
    }

    void datesThatAreNotTakenRefuseNothing_data() { addCommands(otherDates); }
    void datesThatAreNotTakenRefuseNothing()
    {
        ReadyCompany world;
        QVERIFY(!pressed(world).join(' ').contains(impossible));
    }

    void eachDateIsTried()
    {
        PracticeCompany company;
        TestParts parts(company.state);
        const DocumentTabs tabs(parts, [](CodeTable::RowRange) { return true; });
        const TSUZ_Form window(company.state, company.exchange);
        QStringList missing;
        for (const DateField *date :
             tabs.findChildren<DateField *>() + window.findChildren<DateField *>()) {
            const QString name = date->objectName();
            if (std::none_of(takenDates.begin(), takenDates.end(),
                             [&](const Command &command) { return command.date == name; }))
                missing << name;
        }
        QCOMPARE(missing, QStringList());
    }
};

REGISTER_TEST(TestImpossibleDates)
#include "test_impossible_dates.moc"
