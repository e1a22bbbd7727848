#pragma once

#include <QDialog>

#include <memory>

class QTreeWidgetItem;
struct ProductGroup;

namespace Ui
{
class CustomsCodesWindow;
}

/// A customs code as a field takes it.
struct CustomsCode {
    QString code; ///< ten digits; "" when none was chosen
    QString hint; ///< what it stands for
};

/// The group's customs codes as a tree; a double click chooses one.
class CustomsCodesWindow : public QDialog
{
    Q_OBJECT

public:
    CustomsCodesWindow(const ProductGroup &group, QWidget *parent);
    ~CustomsCodesWindow() override;

    /// Begins at the code that the field has now, or at its heading.
    void showCode(const QString &code);
    const CustomsCode &chosen() const { return m_chosen; }

private:
    void TreeView1DblClick(const QTreeWidgetItem *item);
    void SpeedButton2Click() { saveCodes(); }
    void saveCodes();

    std::unique_ptr<Ui::CustomsCodesWindow> ui;
    const ProductGroup &m_group;
    CustomsCode m_chosen;
};
