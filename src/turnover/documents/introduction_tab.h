#pragma once

#include "document_tab.h"

#include <memory>

struct Introduction;
struct IntroductionKind;
class QLineEdit;

namespace Ui
{
class IntroductionTab;
}

/// "Ввод в оборот": introduces goods into circulation.
class IntroductionTab : public DocumentTab
{
    Q_OBJECT

public:
    explicit IntroductionTab(const DocumentParts &parts, QWidget *parent = nullptr);
    ~IntroductionTab() override;

    void showAvailability(const Availability &available) override;
    void showGroup(const ProductGroup &group) override;

    void takeCustomsCode(const CustomsCode &code) override;

    /// Makes it the way of introduction, if the product group has it.
    void chooseKind(const QString &kind);

private:
    void listFields();
    void afterSending() override;
    const IntroductionKind &kind() const;
    void cbVvodVidChange();
    void showFields();
    void showButtons();
    void edHuChange();
    bool takesPermits() const;
    /// Whether the document carries what the product cards tell.
    bool takesCardFacts() const;

    void btnGisSendVvodClick();
    void btnVvodOborotXMLClick();
    bool CheckVvodFields();
    bool checkDates();
    bool checkParties();
    bool checkExporter();
    bool checkDeclaration(QLineEdit *number);
    bool checkRemains();
    bool checkCustomsCode();
    bool readProductCards();
    bool haveCustomsCodes();
    Introduction introduction() const;

    std::unique_ptr<Ui::IntroductionTab> ui;
    const ProductGroup *m_group = nullptr;
    Availability m_available;
};
