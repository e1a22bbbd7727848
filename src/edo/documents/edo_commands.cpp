/*
 * Downloads, opens, saves and accepts a single listed document, and tells the user when something
 * fails. Viewing and saving share one path: wordsOf() picks the captions and the download function
 * for a format, download() fetches the bytes and writeWholeFile() stores them. Empty bytes count
 * as a failed download. Accepting asks for the signer, then signs, and notes the received codes
 * only after the signature has succeeded.
 */
#include "edo_commands.h"

#include "busy.h"
#include "dialogs.h"
#include "document_sending.h"
#include "file_name.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "sign_form.h"
#include "upd_reader.h"
#include "whole_file.h"

#include <QDesktopServices>
#include <QUrl>

namespace
{
// What differs between the formats, so that viewing and saving need no branch for each. The tables
// in wordsOf() fill the fields by position: whoever moves or inserts a field has to change all
// three.
struct FileWords {
    QString filter;
    QString title;
    QString suffix;
    QString saved;
    QString notSaved;
    QString notDownloaded;
    QByteArray (*download)(OperatorExchange &, const QString &, EdoDirection);
};

// The references stay valid after the return because the tables are static; callers hold on to
// them while they download and show messages.
const FileWords &wordsOf(EdoFile file)
{
    static const FileWords xml{"Файл документа ЭДО (*.xml)",
                               "Cохранение xml-документа",
                               "xml",
                               "Xml-документ успешно сохранен в файл ",
                               "Не удалось сохранить xml-документ",
                               "Не удалось скачать xml-документ. Попробуйте позже",
                               GetContentUPD};
    static const FileWords pdf{"Файл формата pdf (*.pdf)",
                               "Cохранение документа в формате pdf",
                               "pdf",
                               "Документ успешно сохранен в файл ",
                               "Не удалось сохранить pdf-документ",
                               "Не удалось скачать pdf-документ. Попробуйте позже",
                               GetPrintEDO};
    static const FileWords zip{"Файлы архива документооборота ЭДО (*.zip)",
                               "Cохранение архива документооборота ЭДО",
                               "zip",
                               "Zip-архив успешно сохранен в файл ",
                               "Не удалось сохранить zip-архив с документооборотом",
                               "Не удалось скачать zip-архив документооборота. Попробуйте позже",
                               GetArchiveEDO};
    return file == EdoFile::Xml ? xml : file == EdoFile::Pdf ? pdf : zip;
}

QByteArray download(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document,
                    const FileWords &words)
{
    // Lives until the bytes are there and ends with the return, before the caller shows a message.
    const Busy busy(asking);
    return words.download(exchange, document.id, document.direction);
}

EdoSigner edoSigner(const UpdSigner &signer)
{
    return {signer.person.surname, signer.person.name, signer.person.patronymic, signer.post};
}

/// Goods that come back can be sold again.
void rememberReceived(OperatorExchange &exchange, const QString &id)
{
    // The list entry carries no codes, so the document's content is fetched by its id and read for
    // them.
    const std::optional<UpdDocument> received =
        readUpd(GetContentUPD(exchange, id, EdoDirection::Incoming));
    SentDocument accepted{.type = ReceivedInvoiceType};
    // A document that can't be read counts as one without lines. No codes are collected then, and
    // nothing is noted below.
    for (const UpdLine &line : received.value_or(UpdDocument()).lines) {
        for (const UpdCode &code : line.codes)
            accepted.codes << code.text;
    }
    if (!accepted.codes.isEmpty())
        noteOutcome(exchange, noteSending(exchange, accepted), accepted.codes, id, false);
}
} // namespace

void ViewPDF_EDO(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document)
{
    const FileWords &words = wordsOf(EdoFile::Pdf);
    const QByteArray bytes = download(asking, exchange, document, words);
    if (bytes.isEmpty()) {
        showMessage(asking, words.notDownloaded);
        return;
    }
    // Named after the document's id, so viewing the same document again writes to the same path
    // instead of leaving another copy.
    const QString fileName = exchange.state().folder.file(checkedFileName(document.id + ".pdf"));
    if (!writeWholeFile(fileName, bytes))
        showError(asking, words.notSaved);
    else if (!QDesktopServices::openUrl(QUrl::fromLocalFile(fileName)))
        showMessage(asking,
                    "Не найдена программа для просмотра pdf. Документ сохранен в файл " + fileName);
}

void saveEdoFile(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document,
                 EdoFile file, const QString &name)
{
    const FileWords &words = wordsOf(file);
    // The file is chosen before the download, so cancelling costs no request to the operator.
    const Dialogs::ChosenFiles chosen =
        Dialogs::instance().saveFile(asking, {.title = words.title,
                                              .fileName = checkedFileName(name),
                                              .filters = {words.filter},
                                              .suffix = words.suffix});
    if (chosen.names.isEmpty())
        return;
    const QString &fileName = chosen.names.first();
    const QByteArray bytes = download(asking, exchange, document, words);
    // An empty download is caught before the write, so it never replaces the chosen file with an
    // empty one.
    if (bytes.isEmpty())
        showError(asking, words.notDownloaded);
    else if (!writeWholeFile(fileName, bytes))
        showError(asking, words.notSaved);
    else
        showMessage(asking, words.saved + fileName);
}

bool acceptFromUser(QWidget *asking, OperatorExchange &exchange, const ListedEdoDocument &document)
{
    TSignForm dialog(exchange.state(), {.document = document.summary}, asking);
    // The question has no draft caption, which hides that button, so every result but Sign means
    // that the user gave up.
    if (dialog.exec() != TSignForm::Sign)
        return false;
    EdoAcceptance acceptance;
    {
        const Busy busy(asking);
        acceptance =
            acceptEdoDocument(exchange, document.id, document.type, edoSigner(dialog.signer()));
        // Kept inside the block because it downloads the document again, and the user should see
        // that the program is still busy.
        if (acceptance.isSigned)
            rememberReceived(exchange, document.id);
    }
    if (acceptance.isSigned)
        showMessage(asking, acceptance.message);
    else
        showError(asking, acceptance.message);
    return acceptance.isSigned;
}
