/*
 * Drives the workbench through random steps and checks after each that no product was lost,
 * doubled or mixed up with another. World holds the window, the random generator and a scripted
 * user; steps() lists what can be done; faultAfter photographs catalogue and table, takes a step
 * and compares. Products are told apart by the number in their names, so the checks rest on
 * typeNext giving a fresh number each time. One seed fixes both the choice of steps and the
 * choices made within them.
 */
#include "test_registry.h"
#include "walks.h"
#include "workbench_world.h"

#include <QComboBox>
#include <QGroupBox>
#include <QLineEdit>
#include <QRegularExpression>
#include <QTest>

#include <random>

using namespace CardFields;

/// Random steps in the workbench, as of an hour's work. Each product has a number in its article
/// and so in its name. GONDAVEL_WALK="seeds steps first" makes a longer walk.
class TestWorkbenchWalk : public QObject
{
    Q_OBJECT

    /// Products by GTIN, with what the catalogue calls them.
    using Products = QMap<QString, QString>;

    // Gives the sign with its digits, so "Шина №12 R16" becomes "№12". A name without a number
    // gives an empty string, and two such names count as the same product.
    static QString productOf(const QString &name)
    {
        static const QRegularExpression number("№\\d+");
        return number.match(name).captured();
    }

    // The scripted user refers back to this World. The destructor puts the former dialogs back in
    // its body, before the members that the user reads are destroyed.
    struct World : WorkbenchWorld {
        /// A user who knows what he has typed, and reads what he is asked.
        struct User : Dialogs {
            explicit User(World &world)
                : world(world)
            {
            }
            QMessageBox::StandardButton message(QWidget *, const Message &message) override
            {
                world.told << message.text;
                // Agrees to correct a card only when the question names the product now in the
                // fields; a Yes for another product would write these fields over it.
                if (message.text.contains("Исправить эту карточку"))
                    return productOf(message.text) == world.product() ? QMessageBox::Yes
                                                                      : QMessageBox::No;
                return message.buttons & QMessageBox::Ok ? QMessageBox::Ok : QMessageBox::Yes;
            }
            ChosenFiles openFile(QWidget *, const FileQuestion &) override { return {{file()}, 0}; }
            ChosenFiles saveFile(QWidget *, const FileQuestion &) override
            {
                // The rows are noted at the moment the file name is asked for, so that later steps
                // can be compared with what the workbook should hold.
                world.saved = world.inTable();
                return {{file()}, 0};
            }
            QString file() const { return world.folder.filePath("cards.xlsx"); }
            World &world;
        };

        explicit World(int seed)
            : random(seed)
            , before(Dialogs::replace(std::make_unique<User>(*this)))
        {
            // Without a first number the fields would have no product for the steps to compare.
            typeNext();
        }
        ~World() { Dialogs::replace(std::move(before)); }

        // Gives 0 to count - 1: a draw of 23 with a count of 10 gives 3. The count must be above
        // zero, which is why the callers look at the number of rows first.
        int below(int count) { return int(random() % unsigned(count)); }
        QString product() { return productOf(editor().card()[Article]); }
        QString title() { return part<QGroupBox>("gbGtin")->title(); }

        Products inCatalogue()
        {
            Products products;
            const CardListing listing =
                listCards(window.client(), {QDate(2020, 1, 1), QDate(2026, 12, 31), {}},
                          *workbenchOf("tires"), [](int, int) { return true; });
            for (const ListedCard &card : listing.cards)
                products.insert(card.gtin, card.name);
            return products;
        }
        Products inTable()
        {
            // The GTIN is the key, so of several rows with the same GTIN, or with none, just the
            // last one stays.
            Products products;
            for (const CatalogueCard &card : pane().table().cards())
                products.insert(card[Gtin], card[Name]);
            return products;
        }

        void typeNext()
        {
            part<QComboBox>("acbArtikul")->setEditText("№" + QString::number(++last));
        }
        void chooseAny()
        {
            if (const int rows = table().model()->rowCount();
                rows > 0 && pane().table().isComposed())
                choose(below(rows));
        }
        void openAny()
        {
            // A composed table counts as having no rows here, the reverse of chooseAny. The row is
            // chosen before the signal goes out, since the signal itself doesn't carry it.
            if (const int rows = pane().table().isComposed() ? 0 : pane().table().count()) {
                choose(below(rows));
                emit pane().cardWanted();
            }
        }
        /// The product itself is in doubt no more than its size.
        void correct()
        {
            // Gives 155 to 345 in tens; a draw of 7 makes 225.
            part<QLineEdit>("edProfil")->setText(QString::number(155 + 10 * below(20)));
        }
        /// Nobody adds or makes anew what he has already.
        void ifNew(const QString &button)
        {
            if (!hasProduct(inCatalogue()) && !hasProduct(inTable()))
                click(button);
        }
        bool hasProduct(const Products &products)
        {
            return std::any_of(products.begin(), products.end(),
                               [&](const QString &name) { return productOf(name) == product(); });
        }
        void spoilNext()
        {
            // Only prepares the trouble, a broken connection or an answer of 400; it strikes in
            // whatever later step next calls this path.
            if (below(2) == 0)
                stand.server.disturbNext("/v3/feed", PracticeServer::Trouble::HangUp);
            else
                stand.server.answerNext("/v3/feed", {400, "{}"});
        }

        std::mt19937 random;
        int last = 0;
        Products saved; ///< in the workbook
        QStringList told;
        std::unique_ptr<Dialogs> before;
    };

    // The name is more than a label for the message: faultAfter chooses its rules by it, so
    // renaming a step can switch a check off.
    struct Step {
        QString name;
        std::function<void(World &)> take;
    };
    static const QList<Step> &steps()
    {
        // The inner function keeps its own copy of the button's name, as the parameter is gone by
        // the time the step is taken.
        const auto click = [](const QString &button) {
            return Step{button, [button](World &world) { world.click(button); }};
        };
        // Steps are drawn evenly from 22 entries, so those entered twice, "next" and "add", come
        // up twice as often as the rest.
        static const QList<Step> all = {
            {"next", &World::typeNext},
            {"next", &World::typeNext},
            {"correct", &World::correct},
            {"choose", &World::chooseAny},
            {"open", &World::openAny},
            {"add", [](World &world) { world.ifNew("sbSaveGtin"); }},
            {"add", [](World &world) { world.ifNew("sbSaveGtin"); }},
            {"spoil", &World::spoilNext},
            {"generate",
             [](World &world) {
                 world.click("sbGenerateGTIN");
                 world.typeNext();
             }},
            {"reopen",
             [](World &world) {
                 world.window.hide();
                 world.window.show();
             }},
            {"update",
             [](World &world) {
                 if (productOf(world.title()) == world.product())
                     world.click("sbCorrect");
             }},
            {"workbook",
             [](World &world) {
                 if (!world.saved.isEmpty())
                     world.click("sbOpenXLSX");
             }},
            click("sbSaveOneKard"),
            click("sbModerationOne"),
            click("sbDraftAll"),
            click("sbAllModeration"),
            click("sbGetAll"),
            click("sbRek"),
            click("sbSaveXlsx"),
            click("sbDelOne"),
            click("cbClearNK"),
            click("sbMyGtin"),
        };
        return all;
    }

    /// "" when nothing was lost, doubled or replaced by the step.
    static QString faultAfter(World &world, const Step &step)
    {
        // Title and product are read before the step as well, because the step may change the
        // fields. Clearing what was told leaves only this step's messages for a failure.
        const Products catalogue = world.inCatalogue();
        const Products rows = world.inTable();
        const QString title = world.title();
        const QString product = world.product();
        world.told.clear();
        step.take(world);
        const Products now = world.inCatalogue();
        const Products rowsNow = world.inTable();

        const bool isOne = step.name == "sbSaveOneKard" || step.name == "sbModerationOne";
        QStringList seen;
        for (auto card = now.begin(); card != now.end(); ++card) {
            const QString before = catalogue.value(card.key());
            // A GTIN may get a new name, but not one with another product's number.
            if (!before.isEmpty() && productOf(before) != productOf(*card))
                return before + " became " + *card;
            // After a step for one card, whatever is new or renamed in the catalogue must be the
            // product that stood in the fields.
            if (isOne && before != *card && productOf(*card) != product)
                return *card + " was sent from the fields of " + title;
            if (seen.contains(productOf(*card)))
                return *card + " stands twice in the catalogue";
            seen << productOf(*card);
            for (const Products &others : {rowsNow, world.saved}) {
                // A GTIN that the table or the workbook doesn't have falls back to the card's own
                // name and so agrees with it.
                const QString other = others.value(card.key(), *card);
                if (productOf(other) != productOf(*card))
                    return card.key() + " has " + other + " and " + *card;
            }
        }
        const auto stands = [&](const Products &products, const QString &name) {
            return std::any_of(products.begin(), products.end(), [&](const QString &other) {
                return productOf(other) == productOf(name);
            });
        };
        // A row may leave the table if its product is now in the catalogue or in the workbook;
        // only deleting may make it vanish altogether.
        for (const QString &name : rows) {
            if (step.name != "sbDelOne" && !stands(rowsNow, name) && !stands(now, name) &&
                !stands(world.saved, name))
                return name + " is lost";
        }
        // What stands in a workbook alone isn't made anew by hand.
        if (!world.hasProduct(now) && !world.hasProduct(rowsNow) &&
            (world.hasProduct(world.saved) || step.name == "sbDelOne"))
            world.typeNext();
        return {};
    }

private slots:
    void nothingPassesFromOneCardToTheNext_data() { addWalks(3, 60); }
    void nothingPassesFromOneCardToTheNext()
    {
        QFETCH(const int, seed);
        QFETCH(const int, count);
        World world(seed);
        QStringList taken;
        for (int i = 0; i < count; ++i) {
            // Draws from the same generator as the steps themselves, so one more draw in a step
            // changes the rest of the walk for that seed.
            const Step &step = steps().at(world.below(int(steps().size())));
            taken << step.name;
            const QString fault = faultAfter(world, step);
            QVERIFY2(fault.isEmpty(), qPrintable(fault + "\nafter " + taken.join(' ') + "\ntold " +
                                                 world.told.join(" | ")));
        }
    }
};

REGISTER_TEST(TestWorkbenchWalk)
#include "test_workbench_walk.moc"
