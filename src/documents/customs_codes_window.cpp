#include "customs_codes_window.h"
#include "ui_customs_codes_window.h"

#include "customs_codes.h"
#include "dialogs.h"
#include "product_group.h"
#include "text.h"
#include "whole_file.h"

CustomsCodesWindow::CustomsCodesWindow(const ProductGroup &group, QWidget *parent)
    : QDialog(parent)
    , ui(std::make_unique<Ui::CustomsCodesWindow>())
    , m_group(group)
{
    ui->setupUi(this);
    const CustomsTree &tree = customsTree(group);
    ui->RichEdit1->setText(trimmedText(tree.heading));

    QList<QTreeWidgetItem *> parents = {ui->TreeView1->invisibleRootItem()};
    for (const CustomsNode &node : tree.nodes) {
        parents.resize(node.level + 1);
        auto *item = new QTreeWidgetItem(parents.last(), {node.text});
        item->setData(0, Qt::UserRole, node.code());
        parents << item;
    }
    ui->TreeView1->expandAll();
    ui->TreeView1->setExpandsOnDoubleClick(false);
    ui->TreeView1->resizeColumnToContents(0);
    if (parent)
        resize(parent->window()->size() * 0.9);

    connect(ui->TreeView1, &QTreeWidget::itemActivated, this,
            &CustomsCodesWindow::TreeView1DblClick);
    connect(ui->SpeedButton1, &QPushButton::clicked, this, &QDialog::reject);
    connect(ui->SpeedButton2, &QToolButton::clicked, this, &CustomsCodesWindow::SpeedButton2Click);
}

CustomsCodesWindow::~CustomsCodesWindow() = default;

void CustomsCodesWindow::showCode(const QString &code)
{
    const auto nodes = [this](const QString &text) {
        return text.isEmpty()
                   ? QList<QTreeWidgetItem *>()
                   : ui->TreeView1->findItems(text, Qt::MatchStartsWith | Qt::MatchRecursive);
    };
    QList<QTreeWidgetItem *> found = nodes(code);
    if (found.isEmpty())
        found = nodes(code.left(4));
    if (!found.isEmpty())
        ui->TreeView1->setCurrentItem(found.first());
}

void CustomsCodesWindow::TreeView1DblClick(const QTreeWidgetItem *item)
{
    const QString code = item->data(0, Qt::UserRole).toString();
    if (code.isEmpty())
        return;
    const QString heading = item->parent() ? item->parent()->text(0) + "  " : QString();
    m_chosen = {code, heading + item->text(0)};
    accept();
}

void CustomsCodesWindow::saveCodes()
{
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(this, {.title = "Сохранить коды в текстовый файл",
                                            .fileName = customsTree(m_group).fileName,
                                            .filters = {"Текстовый файл (*.txt)"},
                                            .suffix = "txt"});
    if (chosen.names.isEmpty())
        return;
    QString text;
    for (const CustomsNode &node : customsTree(m_group).nodes)
        text += QString(node.level, '\t') + node.text + "\r\n";
    if (!writeWholeFile(chosen.names.first(), toWindows1251(text)))
        showError(this, "Ошибка создания файла");
}
