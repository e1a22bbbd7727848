#include "test_registry.h"

#include "catalogue_fill.h"
#include "filled_columns.h"
#include "package_contents.h"
#include "practice_company.h"
#include "saved_columns.h"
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

QString titlesOf(const FilledColumns &columns)
{
    QStringList titles;
    for (const CodeColumn &column : columns.layout().sliced(FilledColumns::First))
        titles << column.title;
    return titles.join('|');
}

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
        const auto card = [](const char *attributes) {
            return std::pair(QString(),
                             Json{{"good_name", "Н"}, {"good_attrs", *parseJson(attributes)}});
        };
        const FilledColumns::Cards cards = {
            card(R"([{"attr_name":"A","attr_value":"1"},{"attr_name":"B","attr_value":"2"}])"),
            card(R"([{"attr_name":"B","attr_value":"3"},{"attr_name":"C","attr_value":"4"},
                     {"attr_name":"C","attr_value":"5"}])")};
        const FilledColumns columns({}, {}, cards);
        QCOMPARE(columns.cellsOf(cards[0].second).join('|'), "|Н|1|2||");
        QCOMPARE(columns.cellsOf(cards[1].second).join('|'), "|Н||3|4|5");
        QCOMPARE(titlesOf(columns), "Статус в каталоге|Наименование (Pr3)|A (4)|B (5)|C (6)|C (7)");
    }

    /// A label template names the column, whatever else the card tells and in which order.
    void groupsHavePlacesForTheirAttributes()
    {
        World world;
        world.state.group.select("МОТОРНЫЕ МАСЛА");
        const auto enter = [&](const QString &gtin, const char *attributes) {
            world.stand.cards.enter(
                world.state.participant.inn(),
                {{"good_id", gtin.right(5)},
                 {"gtin", gtin},
                 {"good_name", "Масло " + gtin.right(2)},
                 {"brand_name", "Практика"},
                 {"good_status", "published"},
                 {"good_detailed_status", "published, moderation"},
                 {"identified_by", Json::array({{{"type", "gtin"}, {"value", gtin}}})},
                 {"categories", *parseJson(R"([{"cat_name":"Масла моторные"},
                                               {"cat_name":"2710"}])")},
                 {"good_attrs", *parseJson(attributes)}});
        };
        enter("4601234567893", R"([
            {"attr_id":99,"attr_name":"Плотность","attr_value":"0,9","attr_value_type":"г/см3"},
            {"attr_id":23557,"attr_name":"Декларация","attr_value":"ЕАЭС 1:::2024-03-05"},
            {"attr_id":15448,"attr_name":"Объем","attr_value":"4","attr_value_type":"л"}])");
        enter("4601234567909", R"([
            {"attr_id":15448,"attr_name":"Объем","attr_value":"500","attr_value_type":"мл"},
            {"attr_id":12,"attr_name":"Вид товара","attr_value":"МАСЛО МОТОРНОЕ"}])");
        world.load({codeOf(winter, '2'), codeOf(summer, '1')});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);

        const auto filled = [&](int row) {
            QStringList cells;
            for (int column = 4; column < world.state.codeTable.columns(); ++column) {
                if (const QString text = world.state.codeTable.text(row, column); !text.isEmpty())
                    cells << world.state.codeTable.title(column) + '=' + text;
            }
            return cells.join('|');
        };
        const QString end = "|Тип карточки=Единица товара|Статус в каталоге=Опубликована|"
                            "Детальный статус=Опубликована; На модерации|Id в каталоге=%1|"
                            "Категория=Масла моторные";
        QCOMPARE(filled(0), "ГТИН=4601234567909|Наименование [Pr3]=Масло 09|Брэнд [Pr4]=Практика|"
                            "Вид товара [Pr5]=МАСЛО МОТОРНОЕ|Объем [Pr7]=500|ЕИ [Pr8]=мл" +
                                end.arg("67909"));
        QCOMPARE(filled(1), "ГТИН=4601234567893|Наименование [Pr3]=Масло 93|Брэнд [Pr4]=Практика|"
                            "Объем [Pr7]=4|ЕИ [Pr8]=л|Декларация [Pr26]=ЕАЭС 1|"
                            "Дата ДС [Pr27]=05.03.2024|Плотность [Pr32]=0,9|Тип [Pr33]=г/см3" +
                                end.arg("67893"));
        QCOMPARE(world.stand.server.requests("/v3/feed-product").size(), 1);

        // What isn't told again stays where labels look for it.
        const QString before = filled(1);
        world.state.settings.WriteInteger(world.state.participant.inn(), "CountNK", 1);
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::None);
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::HangUp);
        const ScriptedDialogs dialogs(
            {{"Национальный каталог не доступен", QMessageBox::Ok},
             {"Не удалось получить данные для всех кодов. Всего 1 шт", QMessageBox::Ok}});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(filled(1), before);
    }

    /// Such a table has quantities where codes have their check parts.
    void goodsWithoutCodesAreListedByGtin()
    {
        World world;
        world.state.group.select("МОТОРНЫЕ МАСЛА");
        for (const QString &gtin : {summer.sliced(1), winter.sliced(1)})
            world.stand.cards.enter(
                world.state.participant.inn(),
                {{"gtin", gtin},
                 {"good_name", "Масло " + gtin.right(2)},
                 {"brand_name", "Практика"},
                 {"identified_by", Json::array({{{"type", "gtin"}, {"value", gtin}}})}});
        const QStringList titles{"№", "GTIN", "Количество"};
        CodeTable &table = world.state.codeTable;
        table.load({{"", summer.sliced(1), "5"}, {"", winter, "12"}}, layoutWithTitles(titles),
                   TableSource::CZ);
        for (int time = 0; time < 2; ++time) { // it may be filled again
            fillFromCatalogue(nullptr, world.exchange, table);
            QStringList shown;
            for (int column = 0; column < 7; ++column)
                shown << table.title(column) + '=' + world.column(column).join(',');
            QCOMPARE(shown.join('|'),
                     "№=1,2|GTIN=4601234567893,04601234567909|Количество=5,12|ИНН Владельца=,|"
                     "Фильтр=46,46|Наименование товара [Pr3]=Масло 93,Масло 09|"
                     "Брэнд [Pr4]=Практика,Практика");
            QCOMPARE(factsOf(table, 1).contentCount, "12");
        }
    }

    /// What a lost answer leaves out is asked for again when the rest has come.
    void batchesGoOnAfterAFailure()
    {
        World world;
        world.state.group.select("ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ");
        world.state.settings.WriteInteger(world.state.participant.inn(), "CountNK", 1);
        for (const QString &gtin : {summer.sliced(1), winter.sliced(1)})
            world.stand.cards.enter(
                world.state.participant.inn(),
                {{"gtin", gtin},
                 {"good_name", "Платье " + gtin.right(2)},
                 {"identified_by", Json::array({{{"type", "gtin"}, {"value", gtin}}})}});
        world.load({codeOf(summer, '1'), codeOf(winter, '2')});
        world.stand.server.disturbNext("/v3", PracticeServer::Trouble::HangUp);
        const ScriptedDialogs dialogs({{"Продолжить заполнение?", QMessageBox::Ok}});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        QCOMPARE(world.column(5), QStringList({"Платье 93", "Платье 09"}));
    }

    void tableIsFilledOncePerGtin()
    {
        World world;
        world.stand.books.addCard(
            {.gtin = summer, .name = "Лето", .attributes = {{"Диаметр", "R16"}}});
        world.stand.books.addCard({.gtin = winter, .name = "Зима", .ownerInn = "7700000023"});
        world.load({codeOf(winter, '3'), codeOf(summer, '1'), package, codeOf(summer, '2')});
        fillFromCatalogue(nullptr, world.exchange, world.state.codeTable);
        // The codes stay in the order of their file: goods are packed by it.
        QCOMPARE(world.column(5), QStringList({"Зима", "Лето", "", "Лето"}));
        QCOMPARE(world.column(6), QStringList({"", "R16", "", "R16"}));
        // Each code has a status of its own.
        QCOMPARE(world.column(3),
                 QStringList({"В ОБОРОТЕ 3", "В ОБОРОТЕ 1", "В ОБОРОТЕ 4", "В ОБОРОТЕ 2"}));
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
