#include "dialogs.h"
#include "file_faults.h"
#include "string_grid.h"
#include "symbol_panel.h"
#include "test_registry.h"
#include "test_state.h"

#include <QPushButton>

namespace
{
/// Saves to one file again and again.
class OneFile : public Dialogs
{
public:
    explicit OneFile(QString fileName)
        : m_fileName(std::move(fileName))
    {
    }
    ChosenFiles saveFile(QWidget *, const FileQuestion &) override { return {{m_fileName}}; }
    QMessageBox::StandardButton message(QWidget *, const Message &message) override
    {
        hasFailed = message.text.startsWith("Не удалось сохранить рисунок");
        return QMessageBox::Ok;
    }

    bool hasFailed = false;

private:
    QString m_fileName;
};
} // namespace

class TestSymbolPanel : public QObject
{
    Q_OBJECT

private slots:
    void aFaultOfTheDiskSpoilsNoPicture()
    {
        TestState test;
        const auto state = test.start();
        StringGrid grid;
        SymbolPanel panel(*state, grid);
        const QString fileName = test.folder.filePath("symbol.bmp");
        auto *user = new OneFile(fileName);
        std::unique_ptr<Dialogs> before = Dialogs::replace(std::unique_ptr<Dialogs>(user));
        const auto save = [&] {
            user->hasFailed = false;
            panel.findChild<QPushButton *>("SpeedButton5")->click();
            return !user->hasFailed;
        };
        const QString lost = FileFaults::whatGetsLost(fileName, save);
        Dialogs::replace(std::move(before));
        QCOMPARE(lost, "");
    }
};

REGISTER_TEST(TestSymbolPanel)
#include "test_symbol_panel.moc"
