#pragma once

#include "code_table.h"
#include "product_group.h"

#include <QWidget>

class CompanyLookup;
class MachineSettings;
class OperatorExchange;
struct CustomsCode;
struct ProgramState;

/// What every document tab is given. The main window owns all of it.
struct DocumentParts {
    ProgramState &state;
    OperatorExchange &exchange;
    CompanyLookup &companies;
    const MachineSettings &machine; ///< whether and where prints are recorded
};

/// What the buttons of a document tab depend on.
struct Availability {
    bool hasCodes = false;
    bool tokenValid = false;
    TableSource source = TableSource::CZ;
};

/// A tab of the main window that makes one kind of document from the code table.
///
/// The main window tells it what is available and which product group is chosen, and stores and
/// restores nothing itself: a tab reads its own settings when it is made.
class DocumentTab : public QWidget
{
    Q_OBJECT

public:
    explicit DocumentTab(const DocumentParts &parts, QWidget *parent = nullptr)
        : QWidget(parent)
        , m_parts(parts)
        , m_state(parts.state)
    {
    }

    virtual void showAvailability(const Availability &available) { Q_UNUSED(available) }
    virtual void showGroup(const ProductGroup &group) { Q_UNUSED(group) }
    /// The user came back to the main window, or it was shown.
    virtual void activated() {}
    /// The user came to a row of the code table.
    virtual void rowChosen(int row) { Q_UNUSED(row) }
    /// The user has chosen the customs code of his goods; it goes into every tab that has a field
    /// for it.
    virtual void takeCustomsCode(const CustomsCode &code) { Q_UNUSED(code) }

signals:
    void customsCodeWanted();

protected:
    /// The name of the company with this INN; "" when nobody knows it.
    QString companyName(const QString &inn);

    const DocumentParts m_parts;
    ProgramState &m_state;
};
