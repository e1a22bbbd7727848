#pragma once

#include "grid_model.h"

#include <QDialog>

#include <memory>

class CodeTable;
class StringGrid;

namespace Ui
{
class TAgregatForm;
}

enum class TaskOrder { PackagesFirst, ContentsFirst };

/// A row with a code for each label, in the order in which the labels are stuck on: those of the
/// packages and of what is in them. The packages are listed by their contents: code, package, and
/// the check parts of both, from column 1 on.
std::vector<GridModel::Row> labelTask(const CodeTable &packages, TaskOrder order);

/// "Задание для печати этикеток": asks for the order of the labels.
class TAgregatForm : public QDialog
{
    Q_OBJECT

public:
    explicit TAgregatForm(QWidget *parent);
    ~TAgregatForm() override;

    TaskOrder order() const;

private:
    std::unique_ptr<Ui::TAgregatForm> ui;
};

/// Makes the table of packages one of labels to print, in the order that the user chooses. False
/// when he cancelled, and all is as before.
bool prepareLabelTask(QWidget *asking, CodeTable &table);
