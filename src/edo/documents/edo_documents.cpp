/*
 * Turns a journal's command for a listed document into the dialog, download or signal that fulfils
 * it. Commands that need the content get it from contentOf(), which tells the user itself when
 * nothing came, so its callers just stop on empty bytes. An incoming invoice goes to the modal
 * viewer or into the code table, while an outgoing one leaves through editorWanted. The viewer's
 * own signals are passed on under the names of this class.
 */
#include "edo_documents.h"

#include "busy.h"
#include "dialogs.h"
#include "document_codes_shown.h"
#include "edo_commands.h"
#include "edo_viewer.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "upd_reader.h"
#include "upd_summary.h"
#include "whole_file.h"

namespace
{
const QString notInvoice = "Документ не является универсальным передаточным документом (УПД)";
}

EdoDocuments::EdoDocuments(OperatorExchange &exchange, QObject *parent)
    : QObject(parent)
    , m_exchange(exchange)
{
}

void EdoDocuments::run(QWidget *asking, EdoCommand command, const ListedEdoDocument &document)
{
    const bool isOutgoing = document.direction == EdoDirection::Outgoing;
    switch (command) {
    case EdoCommand::Accept:
        accept(asking, document);
        break;
    // The direction decides before the command does: an outgoing document opens in the editor for
    // both commands, and only for an incoming one do they differ.
    case EdoCommand::View:
    case EdoCommand::ViewCodes:
        // The editor has a command of its own for the codes.
        if (isOutgoing)
            edit(asking, document);
        else if (command == EdoCommand::ViewCodes)
            viewCodes(asking, document);
        else if (const QByteArray xml = contentOf(asking, document); !xml.isEmpty())
            view(asking, xml, document);
        break;
    case EdoCommand::ViewPdf:
        ViewPDF_EDO(asking, m_exchange, document);
        break;
    case EdoCommand::SaveXml:
        saveEdoFile(asking, m_exchange, document, EdoFile::Xml, document.id);
        break;
    case EdoCommand::SavePdf:
        saveEdoFile(asking, m_exchange, document, EdoFile::Pdf, document.id);
        break;
    case EdoCommand::SaveZip:
        saveEdoFile(asking, m_exchange, document, EdoFile::Zip, document.id);
        break;
    }
}

/// What the list says of a document isn't all that its signature means.
void EdoDocuments::accept(QWidget *asking, ListedEdoDocument document)
{
    const QByteArray content = contentOf(asking, document);
    if (content.isEmpty())
        return;
    // Content that isn't an invoice is no obstacle: the document keeps the summary from the list
    // and can still be signed. The summary can be replaced here because the parameter is a copy of
    // the caller's entry.
    if (const auto invoice = readUpd(content))
        document.summary = updSummary(*invoice, invoice->seller);
    if (acceptFromUser(asking, m_exchange, document))
        emit documentChanged();
}

void EdoDocuments::edit(QWidget *asking, const ListedEdoDocument &document)
{
    const QByteArray xml = contentOf(asking, document);
    if (xml.isEmpty())
        return;
    const auto invoice = readUpd(xml);
    if (!invoice) {
        showMessage(asking, notInvoice);
        return;
    }
    emit editorWanted({.source = OutgoingUpd::Source::Stored,
                       .document = *invoice,
                       .id = document.id,
                       .status = document.status});
    // Compared with the status text as the list delivers it, so the wording has to match to the
    // letter.
    if (document.status == "Черновик")
        emit documentChanged();
}

void EdoDocuments::openFile(QWidget *asking)
{
    const Dialogs::ChosenFiles chosen =
        askForFile(asking, m_exchange.state().settings, "PathEDO",
                   {.title = "Файл выгрузки документа из ЭДО",
                    .filters = {"Файлы полученные по ЭДО (*.xml)"}});
    if (chosen.names.isEmpty())
        return;
    // The empty list entry has no id, which makes the viewer hide what needs a document stored
    // with the operator. A file that can be read but holds no invoice is refused in view(), with a
    // message of its own.
    if (const auto xml = readWholeFile(chosen.names.first()))
        view(asking, *xml, {});
    else
        showError(asking, "Не удалось открыть файл " + chosen.names.first());
}

void EdoDocuments::view(QWidget *asking, const QString &xml)
{
    view(asking, xml.toUtf8(), {});
}

void EdoDocuments::view(QWidget *asking, const QByteArray &xml, const ListedEdoDocument &document)
{
    const auto invoice = readUpd(xml);
    if (!invoice) {
        showMessage(asking, notInvoice);
        return;
    }
    // Lives on the stack: exec() returns only when the dialog is closed, so both connections last
    // as long as they are needed.
    Tfrm_EDO viewer(m_exchange, *invoice, document, asking);
    connect(&viewer, &Tfrm_EDO::documentSigned, this, &EdoDocuments::documentChanged);
    connect(&viewer, &Tfrm_EDO::codesMoved, this, &EdoDocuments::codesMoved);
    viewer.exec();
}

void EdoDocuments::viewCodes(QWidget *asking, const ListedEdoDocument &document)
{
    const QByteArray xml = contentOf(asking, document);
    if (xml.isEmpty())
        return;
    const auto invoice = readUpd(xml);
    // When moveCodesToTable() returns false it has already dealt with the user, so there is no
    // message for that case.
    if (!invoice)
        showMessage(asking, notInvoice);
    else if (moveCodesToTable(asking, m_exchange.state(), invoice->lines))
        emit codesMoved();
}

QByteArray EdoDocuments::contentOf(QWidget *asking, const ListedEdoDocument &document)
{
    // Declared outside the block so that Busy ends before a message can open.
    QByteArray xml;
    {
        const Busy busy(asking);
        xml = GetContentUPD(m_exchange, document.id, document.direction);
    }
    if (xml.isEmpty())
        showMessage(asking, "Не удалось получить документ. Попробуйте позже");
    return xml;
}
