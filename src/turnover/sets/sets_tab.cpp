#include "sets_tab.h"
#include "ui_sets_tab.h"

#include <QHeaderView>

namespace
{
// Number, identifier and check part of the set's code, what the catalogue says, the set's name, and
// then its goods.
constexpr int resultColumn = 3;

std::optional<StringGrid::RowColours> setColours(const QString &result)
{
    if (result == "ОШИБКА")
        return StringGrid::RowColours{QColor(255, 170, 170)};
    if (result == "НАБОР")
        return StringGrid::RowColours{QColor(204, 255, 204)};
    return {};
}
} // namespace

SetsTab::SetsTab(const DocumentParts &parts, QWidget *parent)
    : DocumentTab(parts, parent)
    , ui(std::make_unique<Ui::SetsTab>())
{
    ui->setupUi(this);
    StringGrid *sets = ui->sgNabor;
    sets->horizontalHeader()->hide();
    sets->addActions({ui->N18, ui->nClearNabor});
    sets->setColourRule(
        [sets](int row) { return setColours(sets->grid().cell(resultColumn, row)); });

    connect(ui->N18, &QAction::triggered, this, &SetsTab::N18Click);
    connect(sets->selectionModel(), &QItemSelectionModel::currentChanged, this,
            &SetsTab::showCurrentRow);
    connect(&sets->grid(), &GridModel::contentChanged, this, &SetsTab::showCurrentRow);
    connect(&sets->grid(), &GridModel::contentChanged, this, &SetsTab::showMenu);
    showCurrentRow();
    showMenu();
    disableUnbuilt();
}

SetsTab::~SetsTab() = default;

void SetsTab::disableUnbuilt()
{
    for (QWidget *button : {ui->sbOpenKIN, ui->sbNaborCode, ui->sbCreateNabor, ui->sbSaveNaborXlsx,
                            ui->sbSaveNaborXml, ui->sbSaveGIS})
        button->setEnabled(false);
    ui->nClearNabor->setEnabled(false);
}

void SetsTab::showMenu()
{
    const bool isEmpty = ui->sgNabor->grid().isEmpty();
    ui->sgNabor->setContextMenuPolicy(isEmpty ? Qt::NoContextMenu : Qt::ActionsContextMenu);
}

void SetsTab::showCurrentRow()
{
    const StringGrid *sets = ui->sgNabor;
    const QString result = sets->grid().cell(resultColumn, sets->currentRow());
    StringGrid::RowColours colours =
        setColours(result).value_or(StringGrid::RowColours{QColor(204, 255, 204)});
    colours.text = Qt::red;
    ui->sgNabor->setCurrentRowColours(colours);
}

void SetsTab::N18Click()
{
    GridModel &sets = ui->sgNabor->grid();
    sets.deleteRow(ui->sgNabor->currentRow());
    if (!sets.isEmpty())
        sets.numberRows();
}
