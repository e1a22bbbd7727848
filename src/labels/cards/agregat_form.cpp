/*
 * Turns a table of packages and their contents into a flat list of labels to print, in the order
 * the user picks in a small dialog. prepareLabelTask() runs the dialog, passes its choice to
 * labelTask() and loads the result over the old table. labelTask() first brings the rows of each
 * package together and then adds the package's own label before or after them.
 */
#include "agregat_form.h"
#include "ui_agregat_form.h"

#include "busy.h"
#include "code_table.h"
#include "text.h"

#include <QHash>

#include <algorithm>

namespace
{
/// The rows of each package together, where its first one stands.
std::vector<int> rowsByPackage(const QStringList &packages)
{
    QHash<QString, int> firstRows;
    std::vector<int> places;
    std::vector<int> rows;
    for (int row = 0; row < int(packages.size()); ++row) {
        const QString &package = packages.at(row);
        // Only the first row of a package is recorded; it gives all the others their place.
        if (!firstRows.contains(package))
            firstRows.insert(package, row);
        // A row without a package keeps its own place, so such rows aren't gathered into a group.
        // Packages A, B, none, A get the places 0, 1, 2, 0 and come out as rows 0, 3, 1, 2.
        places.push_back(package.isEmpty() ? row : firstRows.value(package));
        rows.push_back(row);
    }
    // The sort has to be stable: rows of one package have equal places and must keep the order
    // they had in the table.
    std::stable_sort(rows.begin(), rows.end(), [&](int left, int right) {
        return places[std::size_t(left)] < places[std::size_t(right)];
    });
    return rows;
}
} // namespace

std::vector<GridModel::Row> labelTask(const CodeTable &packages, TaskOrder order)
{
    std::vector<GridModel::Row> labels;
    // A blank code makes no label, which also covers rows that have no package.
    const auto add = [&](int row, Fact code, Fact checkPart) {
        const QString identifier = trimmedText(packages.text(row, packages.column(code)));
        if (!identifier.isEmpty())
            labels.push_back(codeRow(identifier, packages.text(row, packages.column(checkPart))));
    };
    const int column = packages.column(&CodeFacts::package);
    QStringList names;
    for (int row = 0; row < packages.rows(); ++row)
        names << trimmedText(packages.text(row, column));

    const std::vector<int> rows = rowsByPackage(names);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const int row = rows[i];
        const auto isSame = [&](std::size_t other) {
            return names.at(rows[other]) == names.at(row);
        };
        // The package is added at the first row of its run, with that row's check part. Package A
        // holding a1 and a2 gives A, a1, a2.
        if (order == TaskOrder::PackagesFirst && (i == 0 || !isSame(i - 1)))
            add(row, &CodeFacts::package, &CodeFacts::packageCheckPart);
        add(row, &CodeFacts::identifier, &CodeFacts::checkPart);
        // Here the last row of the run adds it, giving a1, a2, A. The test for the end comes
        // first, so isSame() is never asked about a row past it.
        if (order == TaskOrder::ContentsFirst && (i + 1 == rows.size() || !isSame(i + 1)))
            add(row, &CodeFacts::package, &CodeFacts::packageCheckPart);
    }
    return labels;
}

TAgregatForm::TAgregatForm(QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::TAgregatForm>())
{
    ui->setupUi(this);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &QDialog::accept);
    connect(ui->Cancel, &QPushButton::clicked, this, &QDialog::reject);
}

TAgregatForm::~TAgregatForm() = default;

TaskOrder TAgregatForm::order() const
{
    return ui->rbUpakFirst->isChecked() ? TaskOrder::PackagesFirst : TaskOrder::ContentsFirst;
}

bool prepareLabelTask(QWidget *asking, CodeTable &table)
{
    TAgregatForm form(asking);
    if (form.exec() != QDialog::Accepted)
        return false;
    // Made only after the dialog has closed, so it covers the rebuilding and not the wait for the
    // user.
    const Busy busy(asking);
    // They are codes now, and no longer packages to report.
    table.load(labelTask(table, form.order()), codeLayout(TableContent::Codes), TableSource::CZ);
    return true;
}
