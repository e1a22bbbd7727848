#include "agregat_form.h"
#include "ui_agregat_form.h"

#include "busy.h"
#include "code_table.h"
#include "text.h"

std::vector<GridModel::Row> labelTask(const CodeTable &packages, TaskOrder order)
{
    std::vector<GridModel::Row> labels;
    const auto add = [&](int row, Fact code, Fact checkPart) {
        const QString identifier = trimmedText(packages.text(row, packages.column(code)));
        if (!identifier.isEmpty())
            labels.push_back(codeRow(identifier, packages.text(row, packages.column(checkPart))));
    };
    const int package = packages.column(&CodeFacts::package);
    const auto packageOf = [&](int row) { return trimmedText(packages.text(row, package)); };

    const int last = packages.rows() - 1;
    for (int row = 0; row <= last; ++row) {
        if (order == TaskOrder::PackagesFirst && (row == 0 || packageOf(row) != packageOf(row - 1)))
            add(row, &CodeFacts::package, &CodeFacts::packageCheckPart);
        add(row, &CodeFacts::identifier, &CodeFacts::checkPart);
        if (order == TaskOrder::ContentsFirst &&
            (row == last || packageOf(row) != packageOf(row + 1)))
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
    const Busy busy(asking);
    // They are codes now, and no longer packages to report.
    table.load(labelTask(table, form.order()), codeLayout(TableContent::Codes), TableSource::CZ);
    return true;
}
