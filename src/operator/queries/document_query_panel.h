#pragma once

#include "operator_panel.h"

#include <memory>

class QAction;
struct ListedKind;

namespace Ui
{
class DocumentQueryPanel;
}

/// "Документы и кассовые чеки": which of them the journal is to list, and a
/// look at each.
class DocumentQueryPanel : public OperatorPanel
{
    Q_OBJECT

public:
    explicit DocumentQueryPanel(const OperatorParts &parts, QWidget *parent = nullptr);
    ~DocumentQueryPanel() override;

signals:
    /// An electronic invoice, which has a viewer of its own.
    void invoiceWanted(const QString &xml);
    /// The goods of this withdrawal by GTIN are to return into circulation.
    void gtinReturnWanted(const QString &documentId);

private:
    void cbTipDocSelect();
    void sbAllDokClick();
    void nViewDocClick();
    const ListedKind &kind() const;
    bool listsDocuments();

    std::unique_ptr<Ui::DocumentQueryPanel> ui;
    QAction *m_view; ///< `nViewDoc`
};
