#include "card_workbooks.h"
#include "test_registry.h"
#include "third_wave_fields.h"
#include "workbench_world.h"
#include "xlsx.h"

#include <QComboBox>
#include <QLabel>
#include <QPlainTextEdit>
#include <QTemporaryDir>
#include <QTest>

using namespace CardFields;
using namespace ClothingFields;
using ThirdWaveFields::OwnKind;

/// Children's clothing and its sets.
class TestThirdWave : public QObject
{
    Q_OBJECT

    static constexpr auto Yes = QMessageBox::Ok;
    const QStringList m_setTitles{
        "ГТИН набора",   "Название набора",       "Товарный знак",       "ТН ВЭД",
        "Состав набора", "ГТИН в составе набора", "Количество в наборе",
    };
    const QTemporaryDir m_folder;

    QString writeSheet(const QList<QStringList> &rows)
    {
        const QString fileName = m_folder.filePath("sheet.xlsx");
        Xlsx::write(fileName, {{.name = "1", .rows = rows}});
        return fileName;
    }

private slots:
    void theCodeDecidesCategoryAndKinds()
    {
        const struct {
            QString code;
            QString category;
            QString kind;
        } cases[] = {
            {"6111209000", "Одежда для детей от 0 до 3 лет", "БЛУЗКА"},
            {"6111201000", "Предметы одежды для детей от 0 до 3 лет", "БАШМАКИ"},
            {"6112311000", "Купальные костюмы", "БАНДИНИ"},
            {"6406909000", "Чулочно-носочные изделия", "БРИДЖИ"},
        };
        CardEditor editor(*workbenchOf("lp3v"));
        for (const auto &[code, category, kind] : cases) {
            editor.setCustomsCode(code);
            QCOMPARE(editor.card()[Category], category);
            QCOMPARE(editor.card()[ItemKind], kind);
        }
        editor.setValue(Heading, "6114");
        QCOMPARE(editor.card()[Category], "Одежда второго и третьего слоя");
        QVERIFY(workbenchOf("lp3v")->checkedValues.first().list({}).size() == 320);
    }

    void ownKindsNameTheCard()
    {
        CardEditor editor(*workbenchOf("lp3v"));
        editor.setValue(ItemKind, "НЕТ В СПРАВОЧНИКЕ");
        QCOMPARE(editor.card()[Name], "");
        editor.setValue(OwnKind, "ФУТБОЛКА ДЕТСКАЯ");
        QVERIFY(editor.card()[Name].startsWith("Футболка детская женская, цвет белый"));
        editor.setValue(ItemKind, "ТРУСЫ БЕСШОВНЫЕ");
        QVERIFY(editor.card()[Name].startsWith("Трусы бесшовные женские"));
        QCOMPARE(editor.card()[OwnKind], "");
    }

    void setsWithFaultsAreNamedAndStay()
    {
        const QStringList socks{"", "Носки", "Сон", "6115950000", "Носки (3 шт.)", "4600000000015",
                                "1"};
        const QStringList piece{"", "", "", "", "", "4600000000022", "2"};
        const struct {
            QList<QStringList> rows;
            QStringList faults; ///< of each set
        } cases[] = {
            {{socks, {"", "", "", "", "заметка", "", ""}, piece}, {""}},
            {{piece, socks}, {"Вы не указали название набора", ""}},
            {{socks, {"4600000000046", "", "", "", "", "4600000000022", "2"}},
             {"", "Вы не указали название набора"}},
            {{socks, {"", "", "", "", "", "4600000000022", ""}},
             {"Не для всех наборов в таблице заполнено количество единиц внутри"}},
            {{socks, {"", "", "", "", "", "", "2"}},
             {"Не для всех наборов в таблице заполнен ГТИН единиц"}},
            {{socks, {"", "", "", "", "", "4600000000022", "две"}},
             {"Не все количества в таблице представлены числом"}},
            {{socks, {"", "", "", "", "", "14600000000029", "2"}},
             {"ГТИН должен состоять из 13 или 14 цифр"}},
        };
        WorkbenchWorld world("lp3v");
        for (const auto &[rows, faults] : cases) {
            const CardWorkbook read = readCardWorkbook(
                writeSheet(QList<QStringList>{m_setTitles} + rows), *workbenchOf("lp3v"));
            QCOMPARE(read.failure, "");
            world.pane().showComposed(read.cards);
            QStringList told;
            for (int card = 0; card < world.pane().table().count(); ++card)
                told << world.pane().table().fault(card);
            QCOMPARE(told, faults);
        }
    }

    void aSetOfTheFieldsBecomesATemplate()
    {
        WorkbenchWorld world("lp3v");
        world.editor().setKind(CardKind::Set);
        QVERIFY(world.part<QWidget>("mmSostavNabor")->isVisible());
        QVERIFY(!world.part<QWidget>("sbSaveTabNabor")->isVisible());
        world.editor().setCustomsCode("6115950000");
        world.editor().addToSet({"4600000000015", "", "Носки"});
        world.editor().addToSet({"4600000000022", "", "Гольфы"});
        QVERIFY(!world.part<QWidget>("mmSostavNabor")->isVisible());
        const QString file = m_folder.filePath("template.xlsx");
        {
            const ScriptedDialogs dialogs({{"Вы не указали название набора", Yes}});
            world.click("sbSaveTabNabor");
        }
        world.part<QPlainTextEdit>("mmNK")->setPlainText("Неделька");
        {
            const ScriptedDialogs dialogs({{"Сохранить шаблон наборов", QStringList(file)}});
            world.click("sbSaveTabNabor");
        }
        const QList<QStringList> rows = Xlsx::read(file)->first().rows;
        QCOMPARE(rows.value(0), m_setTitles);
        QCOMPARE(rows.value(1).mid(1), QStringList({"Неделька", "Без товарного знака", "6115950000",
                                                    "", "4600000000015", "1"}));
        QCOMPARE(rows.value(2).mid(5), QStringList({"4600000000022", "1"}));
        world.click("sbClearNabor");
        QVERIFY(world.editor().card().components.isEmpty());
        QVERIFY(world.part<QWidget>("mmSostavNabor")->isVisible());
    }

    /// The words stand in the table only: the fields list the pieces.
    void updatingASetKeepsItsWords()
    {
        WorkbenchWorld world("lp3v");
        CatalogueCard set;
        const std::pair<CardField, QString> values[] = {{Kind, "Набор"},
                                                        {Name, "Неделька"},
                                                        {Brand, "Сон"},
                                                        {Heading, "6115"},
                                                        {Gtin, "4600000000046"},
                                                        {TariffCode, "6115950000"},
                                                        {SetContents, "Носки (7 шт.)"}};
        for (const auto &[field, value] : values)
            set.set(field, value);
        set.components = {{"4600000000015", "7", ""}};
        world.pane().showComposed({set});
        world.choose(0);
        world.editor().addToSet({"4600000000022", "", "Гольфы"});
        world.click("sbCorrect");
        const CatalogueCard updated = world.pane().table().cards().first();
        QCOMPARE(updated.components.size(), 2);
        QCOMPARE(updated[SetContents], "Носки (7 шт.)");
        QCOMPARE(updated[TariffCode], "6115950000");
    }

    void aTemplateOfSetsComesToPublication()
    {
        constexpr int count = 30;
        QList<QStringList> rows{m_setTitles};
        for (int i = 1; i <= count; ++i) {
            rows << QStringList{"",
                                "Набор " + QString::number(i),
                                "Сон",
                                "6115950000",
                                "",
                                "04600000000015",
                                QString::number(i)};
            rows << QStringList{"", "", "", "", "", "4600000000022", "1"};
        }
        WorkbenchWorld world("lp3v");
        const auto click = [&](const QString &button, const QList<ScriptedDialogs::Answer> &told) {
            const ScriptedDialogs dialogs(told);
            world.click(button);
        };
        click("sbOpenXLSX", {{"Файл выгрузки", QStringList(writeSheet(rows))}});
        QCOMPARE(world.part<QLabel>("lbItog")->text(), QString::number(count));
        world.stand.cards.refuseNames("Набор 7", "Уточните наименование");
        world.choose(0);
        click("sbAllModeration", {{"для отсутствующих 30?", Yes},
                                  {"Карточек: 30", Yes},
                                  {"успешно отправлены", Yes},
                                  {"Уточните наименование", Yes}});
        QCOMPARE(world.stand.server.requests("/v3/generate-gtins").size(), 1);

        world.choose(12); // each has two rows
        QCOMPARE(world.editor().card()[Name], "Набор 7");
        world.part<QPlainTextEdit>("mmNK")->setPlainText("Носки, набор седьмой");
        click("sbModerationOne",
              {{"Набор 7", QMessageBox::Yes}, {"успешно", Yes}, {"Статус", Yes}});
        QCOMPARE(world.text(12, "Название набора"), "Носки, набор седьмой");
        QCOMPARE(world.editor().card()[Gtin], world.text(12, "ГТИН набора"));

        world.part<QComboBox>("cbStatusNK")->setCurrentIndex(0);
        const QVector<CatalogueCard> cards = world.pane().table().cards();
        const QString file = m_folder.filePath("sent.xlsx");
        click("sbGetAll", {{"запросить карточки", Yes},
                           {"несохранённые карточки", QMessageBox::Yes},
                           {"Сохранить таблицу", QStringList(file)},
                           {"Статус фида", Yes}});
        const QVector<CatalogueCard> saved = readCardWorkbook(file, *workbenchOf("lp3v")).cards;
        QCOMPARE(saved.size(), count);
        for (int i = 0; i < count; ++i) {
            QCOMPARE(saved.at(i).components, cards.at(i).components);
            for (const CardField field : {Kind, Gtin, Name, Brand, TariffCode, SetContents})
                QCOMPARE(saved.at(i)[field], cards.at(i)[field]);
        }
        click("sbSignAll", {{"Карточек: 30", Yes}, {"успешно подписаны", Yes}});
    }

    void templatesForTheCataloguesSiteAreRefused()
    {
        WorkbenchWorld world("lp3v");
        CatalogueCard card = world.editor().card();
        card.set(Heading, "4203");
        QVERIFY(writeUploadWorkbook(m_folder.path(), "4203", {card}, *workbenchOf("lp3v")));
        const ScriptedDialogs dialogs(
            {{"Файл выгрузки", QStringList(m_folder.filePath(uploadFileName("4203")))},
             {"Сделайте шаблон из программы", Yes}});
        world.click("sbOpenXLSX");
        QCOMPARE(world.pane().table().count(), 0);
    }
};

REGISTER_TEST(TestThirdWave)
#include "test_third_wave.moc"
