#include "table_search.h"
#include "ui_table_search.h"

#include "code_checks.h"
#include "fields.h"
#include "string_grid.h"
#include "text.h"
#include "typed_codes.h"

#include <QAction>
#include <QMouseEvent>

TableSearch::TableSearch(StringGrid &sgKod, QWidget *parent)
    : QWidget(parent)
    , ui(std::make_unique<Ui::TableSearch>())
    , m_sgKod(sgKod)
{
    ui->setupUi(this);
    connect(ui->sbSearch, &QToolButton::clicked, this, &TableSearch::sbSearchClick);
    connect(ui->edSearch, &QLineEdit::returnPressed, this, &TableSearch::sbSearchClick);
    connect(ui->edSearch, &QLineEdit::textEdited, this, [this] { showValid(ui->edSearch, true); });

    auto *find = new QAction(this);
    find->setShortcut(QKeySequence::Find);
    connect(find, &QAction::triggered, ui->edSearch, [this] {
        ui->edSearch->setFocus();
        ui->edSearch->selectAll();
    });
    addAction(find);
    ui->edSearch->installEventFilter(this);
}

TableSearch::~TableSearch() = default;

/// A click into the field selects all, as its shortcut does: what is scanned next would be added to
/// the code before.
bool TableSearch::eventFilter(QObject *watched, QEvent *event)
{
    const bool isClick = event->type() == QEvent::MouseButtonRelease &&
                         static_cast<QMouseEvent *>(event)->button() == Qt::LeftButton;
    constexpr int unsteadyHand = 1; // character
    if (!isClick || ui->edSearch->selectedText().size() > unsteadyHand)
        return QWidget::eventFilter(watched, event);
    ui->edSearch->selectAll();
    return true; // else the field would put the text where the middle button takes it from
}

void TableSearch::sbSearchClick()
{
    const QString wanted = ui->edSearch->text();
    if (trimmedText(wanted).isEmpty())
        return;
    int row = findRow(m_sgKod.grid(), wanted, m_position);
    for (const QString &code : possibleCodes(wanted)) {
        if (row < 0)
            row = findScannedCode(m_sgKod.grid(), code);
    }
    ui->edSearch->selectAll(); // the next scan takes its place
    showValid(ui->edSearch, row >= 0);
    m_position = 0;
    if (row < 0)
        return;
    m_sgKod.setCurrentRow(row);
    emit found(row);
    if (row + 1 < m_sgKod.grid().rows())
        m_position = row + 1;
}
