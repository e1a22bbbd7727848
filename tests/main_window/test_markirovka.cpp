#include "test_registry.h"

#include "folders.h"
#include "markirovka.h"
#include "program_state.h"
#include "scripted_dialogs.h"
#include "signer.h"
#include "string_grid.h"
#include "text.h"

#include <QAction>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QTabWidget>

namespace
{
class NoSigner : public Signer
{
public:
    QList<Certificate> certificates() override { return {}; }
    Signature sign(const QByteArray &, const QString &, Kind) override { return {}; }
};

QString code(int number)
{
    return QString("0104601234567893215%1\x1D"
                   "91EE11\x1D"
                   "92%2=")
        .arg(number, 12, 10, QChar(u'0'))
        .arg("", 43, QChar(u'x'));
}
} // namespace

class TestMarkirovka : public QObject
{
    Q_OBJECT

    struct World {
        World() { QDir(Folders::programFolder()).remove("Gondavel.ini"); }

        QString codeFile(const QList<int> &numbers)
        {
            QFile file(folder.filePath("codes.csv"));
            if (!file.open(QIODevice::WriteOnly))
                return {};
            for (const int number : numbers)
                file.write(toWindows1251(code(number)) + "\r\n");
            return file.fileName();
        }
        void trigger(const QString &action) { window->findChild<QAction *>(action)->trigger(); }
        template <typename Widget>
        Widget *find(const QString &name)
        {
            return window->findChild<Widget *>(name);
        }
        void start() { window = std::make_unique<TMarkirovka>(state); }

        QTemporaryDir folder;
        NoSigner signer;
        ProgramState state{Folders::settingsFile(), folder.filePath("GridLog.txt"), signer};
        std::unique_ptr<TMarkirovka> window;
    };

private slots:
    void workWithCodeFiles()
    {
        World world;
        world.start();
        const QString source = world.codeFile({3, 1, 2, 1});
        const QString target = world.folder.filePath("saved");
        const ScriptedDialogs dialogs({{"Файл с кодами", QStringList(source)},
                                       {"обнаружен идентичный", QMessageBox::Yes},
                                       {"Сохранить коды", QStringList(target + ".csv")},
                                       {"сохранены в файл", QMessageBox::Ok}});
        const CodeTable &table = world.state.codeTable;

        world.trigger("OpenFile");
        QCOMPARE(world.find<QLabel>("lbItog")->text(), "4");
        QCOMPARE(world.state.settings.ReadString("Application", "PathCIS"), world.folder.path());

        world.trigger("nDuble");
        QCOMPARE(table.rows(), 3);
        emit world.find<StringGrid>("sgKod")->titleClicked(CodeTable::Identifier);
        world.find<StringGrid>("sgKod")->setCurrentRow(1);
        world.trigger("sbDel");
        QCOMPARE(table.rows(), 2);
        world.trigger("nSaveKM");

        QFile saved(target + ".csv");
        QVERIFY(saved.open(QIODevice::ReadOnly));
        QCOMPARE(fromWindows1251(saved.readAll()), code(1) + "\r\n" + code(3) + "\r\n");
    }

    void actionsFollowTheTable()
    {
        World world;
        world.start();
        const auto shown = [&world](const QString &name) {
            return world.find<QAction>(name)->isVisible();
        };
        QVERIFY(!shown("btnClear") && !shown("sbDel") && !shown("nSaveKM") && !shown("btnCheck"));
        world.window->openCodeFiles({world.codeFile({1})}, CodeFileKind::Station);
        QVERIFY(shown("btnClear") && shown("sbDel") && shown("nSaveKM") && !shown("btnCheck"));
        world.state.session.accept("token");
        QVERIFY(shown("btnCheck") && shown("btnCheckGS"));
        world.trigger("btnClear");
        QVERIFY(!shown("btnClear") && !shown("btnCheck") && !shown("btnCheckGS"));
    }

    void searchGoesOnAndStartsAgain()
    {
        World world;
        world.start();
        world.window->openCodeFiles({world.codeFile({10, 199, 30, 299, 50})}, CodeFileKind::Station);
        const StringGrid &grid = *world.find<StringGrid>("sgKod");
        QList<int> found;
        world.find<QLineEdit>("edSearch")->setText("99");
        for (int i = 0; i < 4; ++i) {
            emit world.find<QLineEdit>("edSearch")->returnPressed();
            found << grid.currentRow();
        }
        QCOMPARE(found, QList<int>({1, 3, 3, 1}));
    }

    void groupsShowTheirTabs_data()
    {
        QTest::addColumn<QString>("group");
        QTest::addColumn<QString>("hidden");
        QTest::newRow("tyres") << "ШИНЫ И ПОКРЫШКИ"
                               << "Нанесение Наборы";
        QTest::newRow("clothing") << "ПРЕДМЕТЫ ОДЕЖДЫ, БЕЛЬЕ"
                                  << "Нанесение";
        QTest::newRow("bicycles") << "ВЕЛОСИПЕДЫ И РАМЫ"
                                  << "Наборы Возврат в оборот";
        QTest::newRow("toys") << "ИГРЫ И ИГРУШКИ ДЛЯ ДЕТЕЙ"
                              << "Наборы Перемаркировка Корректировка";
    }
    void groupsShowTheirTabs()
    {
        QFETCH(QString, group);
        World world;
        world.start();
        world.find<QComboBox>("cbGrupp")->setCurrentText(group);
        const QTabWidget &tabs = *world.find<QTabWidget>("PageControl1");
        QStringList hidden;
        for (int i = 0; i < tabs.count(); ++i) {
            if (!tabs.isTabVisible(i))
                hidden << tabs.tabText(i);
        }
        QTEST(hidden.join(' '), "hidden");
    }
};

REGISTER_TEST(TestMarkirovka)
#include "test_markirovka.moc"
