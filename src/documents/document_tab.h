#pragma once

#include "code_table.h"
#include "document_fields.h"
#include "document_sending.h"
#include "product_group.h"

#include <QWidget>

class CompanyLookup;
class MachineSettings;
class OperatorExchange;
struct CustomsCode;
struct ProgramState;
struct UploadFile;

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
/// The main window tells it what is available and which product group is chosen. Each tab lists its
/// fields, and whose they are: DocumentFields stores, restores and empties them by that.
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

    /// Whether it is known how long the field's value stays.
    bool hasOwner(const QWidget *field) const { return m_fields.hasOwner(field); }
    /// Whether a document has been begun here: its values were typed, and haven't gone yet.
    bool isBegun() const { return m_fields.isBegun(); }
    /// Empties what belongs to a document.
    void startDocument() { m_fields.clear(); }

signals:
    void edited(); ///< the user has typed something, made or opened it
    void customsCodeWanted();

protected:
    /// The road of every document once the tab has checked it: tells the user what he signs and
    /// asks him, signs, sends, tells what became of it and calls documentTried(). True when the
    /// document exists. What it is made of has a `turnoverDocument()` and a `summary()`.
    template <typename Document>
    bool send(const Document &document, const QString &question = SendQuestion)
    {
        const DocumentSummary signedFor = summary(document);
        if (!agreesToSign(this, m_parts.exchange, signedFor, question))
            return false;
        const DocumentOutcome outcome =
            CreateDocTrueApi(this, m_parts.exchange, signedFor, turnoverDocument(document));
        documentTried(outcome.isCreated() || outcome.mayExist);
        return outcome.isCreated();
    }
    /// The same for a document that the user uploads himself. True when the file is written.
    bool saveFile(const UploadFile &file, const QByteArray &document);

    /// To be called after each attempt to send what stands in the code table, however it has ended.
    /// `isGone`: the document exists, or may exist.
    void documentTried(bool isGone);
    /// For what the table of fields can't tell.
    virtual void afterSending() {}

    const DocumentParts m_parts;
    ProgramState &m_state;
    DocumentFields m_fields;
};
