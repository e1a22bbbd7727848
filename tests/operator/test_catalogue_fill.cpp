#include "test_registry.h"

#include "catalogue_fill.h"
#include "package_contents.h"
#include "practice_company.h"
#include "scripted_dialogs.h"

namespace
{
const QString summer = "04601234567893";
const QString winter = "04601234567909";
const QString package = "146012345678901234";
const QString otherPackage = "146012345678905678";

struct World : PracticeCompany {
    World() { signIn(); }
    void enterPackage(const QString &code, const QStringList &children)
    {
        MarkedUnit box;
        box.cis = code;
        box.packageType = "BOX";
        box.children = children;
        stand.books.enter(box);
    }
    void load(const QStringList &codes)
    {
        std::vector<GridModel::Row> rows;
        for (const QString &code : codes)
            rows.push_back({"", code,
                            "\x1D"
                            "91K",
                            "В ОБОРОТЕ " + code.right(1)});
        state.codeTable.load(std::move(rows), codeLayout(TableContent::Statuses), TableSource::CZ);
    }
    QStringList column(int column) const
    {
        QStringList cells;
        for (int row = 0; row < state.codeTable.rows(); ++row)
            cells << state.codeTable.text(row, column);
        return cells;
    }
};

QString codeOf(const QString &gtin, QChar last)
{
    return "01" + gtin + "21" + QString(12, 'a') + last;
}
} // namespace

class TestCatalogueFill : public QObject
{
    Q_OBJECT

private slots:
    void attributesKeepTheirColumns()
    {
        FilledColumns columns;
        const auto cells = [&](const char *attributes) {
            return columns.cellsOf({{"good_name", "Н"}, {"good_attrs", *parseJson(attributes)}})
                .join('|');
        };
        QCOMPARE(
            cells(R"([{"attr_name":"A","attr_value":"1"},{"attr_name":"B","attr_value":"2"}])"),
            "|Н|1|2");
        QCOMPARE(cells(R"([{"attr_name":"B","attr_value":"3"},{"attr_name":"C","attr_value":"4"},
                           {"attr_name":"C","attr_value":"5"}])"),
                 "|Н||3|4|5");
        QCOMPARE(columns.titles(), QStringList({"Статус в каталоге", "Наименование (Pr3)", "A (4)",
                                                "B (5)", "C (6)", "C (7)"}));
    }

    void tableIsFilledOncePerGtin()
    {
        World world;
        world.stand.books.addCard(
            {.gtin = summer, .name = "Лето", .attributes = {{"Диаметр", "R16"}}});
        world.stand.books.addCard({.gtin = winter, .name = "Зима", .ownerInn = "7700000023"});
        world.load({codeOf(winter, '3'), codeOf(summer, '1'), package, codeOf(summer, '2')});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(world.column(5), QStringList({"Лето", "Лето", "Зима", ""}));
        QCOMPARE(world.column(6), QStringList({"R16", "R16", "", ""}));
        // Each code has a status of its own.
        QCOMPARE(world.column(3),
                 QStringList({"В ОБОРОТЕ 1", "В ОБОРОТЕ 2", "В ОБОРОТЕ 3", "В ОБОРОТЕ 4"}));
        QCOMPARE(world.state.codeTable.title(6), "Диаметр (4)");
        QCOMPARE(world.stand.server.requests("/v3/feed-product").size(), 2);
        QCOMPARE(world.stand.server.requests("/v3/product").size(), 1);
    }

    void catalogueLimitsQuestions()
    {
        World world;
        world.stand.books.addCard({.gtin = summer, .name = "Лето", .ownerInn = "7700000023"});
        world.load({codeOf(summer, '1')});
        const PracticeReply limit{429, "", {"Retry-After: 1"}};
        const QString question = "требуется перерыв 1 сек.";
        world.stand.server.answerNext("/v3/product", limit, 2);
        {
            const ScriptedDialogs dialogs(
                {{question, QMessageBox::Cancel},
                 {"Не удалось получить данные для всех кодов. Всего 1 шт", QMessageBox::Ok}});
            fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        }
        const ScriptedDialogs dialogs({{question, QMessageBox::Ok}});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(world.column(5), QStringList("Лето"));

        // Without an answer what is known stays.
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::HangUp);
        const ScriptedDialogs noAnswer(
            {{"Сервер Национального каталога не доступен", QMessageBox::Ok}});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(world.column(5), QStringList("Лето"));
    }

    /// The user does not want to wait for the rest.
    void rowsThatWereNotAskedForKeepTheirData()
    {
        World world;
        world.stand.books.addCard(
            {.gtin = summer, .name = "Лето", .attributes = {{"Диаметр", "R16"}}});
        world.load({codeOf(summer, '1'), codeOf(winter, '2')});
        CodeTable &table = world.state.codeTable;
        table.setText(1, table.column(&CodeFacts::productName), "Зима");
        table.setText(1, table.column(&CodeFacts::brand), "Снегирь");
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::None);
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::HangUp);
        const ScriptedDialogs dialogs(
            {{"Сервер Национального каталога не доступен", QMessageBox::Ok}});
        fillFromCatalogue(nullptr, world.exchange, table);
        QCOMPARE(world.column(5), QStringList({"Лето", "Зима"}));
        QVERIFY(table.row(0).contains("R16"));
        QVERIFY(table.row(1).contains("Снегирь"));
        QCOMPARE(table.title(int(table.row(1).indexOf("Снегирь"))), "Брэнд (4)");
    }

    /// It does not say that there is no card.
    void faultOfTheServiceTakesNothingAway()
    {
        World world;
        world.stand.books.addCard({.gtin = summer, .name = "Лето"});
        world.load({codeOf(summer, '1'), codeOf(winter, '2')});
        CodeTable &table = world.state.codeTable;
        table.setText(1, table.column(&CodeFacts::productName), "Зима");
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::None);
        world.stand.server.answerNext("/v3", {500, "{}"});
        const ScriptedDialogs dialogs({{"Всего 1 шт", QMessageBox::Ok}});
        fillFromCatalogue(nullptr, world.exchange, table);
        QCOMPARE(world.column(5), QStringList({"Лето", "Зима"}));
    }

    void packagesGiveWayToTheirContents()
    {
        World world;
        world.enterPackage(package, {"a", "b"});
        world.enterPackage(otherPackage, {"c"});
        const QString loose = codeOf(summer, '1');
        world.load({loose, package, otherPackage, package, "Коробка"});
        openPackages(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(world.column(CodeTable::Identifier), QStringList({"a", "b", "c", loose}));
        QCOMPARE(world.column(CodeTable::Number), QStringList({"1", "2", "3", "4"}));
        QCOMPARE(factsOf(world.state.codeTable, 3).checkPart, "\x1D"
                                                              "91K");

        const ScriptedDialogs dialogs({{"смотреть нечего!", QMessageBox::Ok}});
        openPackages(nullptr, world.exchange, world.state.codeTable);
    }

    void unreadPackagesAreNotLost()
    {
        World world;
        world.enterPackage(package, {"a"});
        const QString empty = "146012345678900000";
        world.enterPackage(empty, {});
        world.load({otherPackage, package, empty});
        const ScriptedDialogs dialogs(
            {{"Упаковка (КИТУ, КИГУ, АТК) " + otherPackage + " не найдена", QMessageBox::Yes},
             {"Код " + empty + " не содержит вложенных элементов", QMessageBox::No}});
        openPackages(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(world.column(CodeTable::Identifier), QStringList({"a", otherPackage, empty}));
    }
};

REGISTER_TEST(TestCatalogueFill)
#include "test_catalogue_fill.moc"
