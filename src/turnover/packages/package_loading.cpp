#include "package_loading.h"

#include "busy.h"
#include "dialogs.h"
#include "package_import.h"
#include "program_state.h"
#include "unsaved_codes.h"

namespace
{
using PackageReader = PackageImport (*)(const QString &fileName);

bool loadPackages(QWidget *asking, ProgramState &state, const QString &folderKey,
                  const Dialogs::FileQuestion &question, PackageReader read, const QString &failure)
{
    const Dialogs::ChosenFiles chosen = askForFile(asking, state.settings, folderKey, question);
    if (chosen.names.isEmpty() || !mayLoseCodes(asking, state))
        return false;
    const QString &fileName = chosen.names.first();
    PackageImport import;
    {
        const Busy busy(asking);
        import = read(fileName);
    }
    if (!import.fault.isEmpty()) {
        showError(asking, import.fault);
        return false;
    }
    if (import.rows.empty()) {
        showMessage(asking, failure);
        return false;
    }
    if (!import.doubt.isEmpty() && !confirmed(asking, import.doubt + "\r\nВсё равно открыть файл?"))
        return false;
    state.codeTable.load(std::move(import.rows), codeLayout(TableContent::Packages),
                         TableSource::Agregat, "Загружен файл: ", fileName);
    state.codeTable.tableSaved();
    return true;
}
} // namespace

bool openPackageWorkbook(QWidget *asking, ProgramState &state)
{
    return loadPackages(asking, state, "PathAgr",
                        {.title = "Файл c данными для агрегации",
                         .filters = {"Файлы с данными для агрегации (*.xlsx)"}},
                        packagesOfWorkbook,
                        "Вы открыли таблицу не соответствующую формату для массовой агрегации");
}

bool openTerminalPackages(QWidget *asking, ProgramState &state)
{
    return loadPackages(
        asking, state, "PathTSD",
        {.title = "Файл выгрузки из ТСД", .filters = {"Файлы выгрузки из ТСД (*.txt)"}},
        packagesOfTerminal, "Не удалось открыть файл выгрузки из ТСД");
}
