#pragma once

#include "code_table.h"
#include "document_sending.h"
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
    explicit DocumentTab(const DocumentParts &parts, QWidget *parent = nullptr);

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

    /// The road of every document once the tab has checked it: tells the user what he signs and
    /// asks him, signs, sends, tells what became of it and calls afterSending(). True when the
    /// document exists. What it is made of has a `turnoverDocument()` and a `summary()`.
    template <typename Document>
    bool send(const Document &document, const QString &question = SendQuestion)
    {
        const DocumentSummary signedFor = summary(document);
        if (!agreesToSign(this, m_parts.exchange, signedFor, question))
            return false;
        const bool isCreated =
            CreateDocTrueApi(this, m_parts.exchange, signedFor, turnoverDocument(document))
                .isCreated();
        afterSending();
        return isCreated;
    }
    /// Keeps what the next document is likely to have in common with this one, whether or not the
    /// service has taken it.
    virtual void afterSending() {}

    /// Other codes have come into the table, or the last ones have gone: empties what belonged to
    /// their document, its dates, numbers, partner and permits. What is typed before there are any
    /// codes belongs to those that come.
    virtual void startDocument() {}

    const DocumentParts m_parts;
    ProgramState &m_state;

private:
    QStringList m_replacedCodes;
};
