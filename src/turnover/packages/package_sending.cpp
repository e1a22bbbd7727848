#include "package_sending.h"

#include "busy.h"
#include "dialogs.h"
#include "document_sending.h"
#include "document_submission.h"
#include "lost_documents.h"
#include "operator_exchange.h"
#include "program_state.h"
#include "reported_packages.h"
#include "sending_notes.h"
#include "service_pause.h"
#include "short_list.h"
#include "sscc.h"

#include <QSet>

namespace
{
constexpr int tooManyRequests = 429;
const QString NotesFile = "Sent_packages.txt";

QStringList codesOf(const QList<Package> &packages)
{
    QStringList codes;
    for (const Package &package : packages)
        codes << withoutSsccPrefix(package.code);
    return codes;
}

/// As the table has them, an SSCC with or without its "00".
QStringList namesOf(const QList<Package> &packages)
{
    QStringList names;
    for (const Package &package : packages)
        names << package.code;
    return names;
}

enum class Which { Named, Others };

QList<Package> chosen(const QList<Package> &packages, const QStringList &codes, Which which)
{
    const QSet<QString> named(codes.begin(), codes.end());
    QList<Package> found;
    for (const Package &package : packages) {
        if (named.contains(package.code) == (which == Which::Named))
            found << package;
    }
    return found;
}

/// An answer that was lost leaves the note open. So does a full disk: the operator is asked then.
void noteOutcome(SendingNotes &notes, const QList<Package> &packages,
                 const DocumentOutcome &outcome)
{
    if (outcome.isCreated())
        notes.noteDocument(outcome.id, codesOf(packages));
    else if (!outcome.mayExist)
        notes.noteRefusal(codesOf(packages));
}

/// What the user has been told of the document, if he wanted to know.
Decision toldDecision(OperatorExchange &exchange, const QString &document)
{
    if (!exchange.sentDocuments().hasStatus(document))
        return Decision::Open;
    const HttpReply reply =
        GetDocForIdTrueApi(exchange, document, DocumentSort::Document, WithContent::No);
    return decisionOn(textOf(firstObject(readAnswer(reply)), "status"));
}

SendingNotes packageNotes(const ProgramState &state)
{
    return {state.folder.file(NotesFile), "package", 0, state.participant.inn()};
}
} // namespace

PackageSending::PackageSending(OperatorExchange &exchange, QWidget *window)
    : QObject(window)
    , m_exchange(exchange)
    , m_window(window)
    , m_results(new PackageResults(exchange, window))
{
    connect(m_results, &PackageResults::refused, this, &PackageSending::refused);
}

bool PackageSending::send(const QList<Package> &packages, const MakeDocument &makeDocument, Way way,
                          const QString &question)
{
    const ProgramState &state = m_exchange.state();
    SendingNotes notes = packageNotes(state);
    if (!notes.isReadable()) {
        showError(m_window,
                  "Не удалось прочитать файл " + state.folder.file(NotesFile) +
                      ", в котором записано, какие упаковки отправлены. Ничего не отправлено");
        return false;
    }
    const QList<Package> left = unreported(packages, notes);
    if (left.isEmpty())
        return false;
    const Document document = makeDocument(left);
    if (!agreesToSign(m_window, m_exchange, document.summary,
                      QString(question).replace("%1", QString::number(left.size()))))
        return false;
    return way == Way::Each ? SendAggregationDocEach(left, makeDocument, notes)
                            : sendAsOne(left, document, notes);
}

bool PackageSending::sendAsOne(const QList<Package> &packages, const Document &document,
                               SendingNotes &notes)
{
    if (!notes.noteSending(codesOf(packages))) {
        showError(m_window, notNoted(NotesFile, notes.failure()));
        return false;
    }
    const DocumentOutcome outcome =
        CreateDocTrueApi(m_window, m_exchange, document.summary, document.body);
    noteOutcome(notes, packages, outcome);
    if (outcome.isCreated()) {
        packagesGone(packages);
        m_results->decided(namesOf(packages), toldDecision(m_exchange, outcome.id));
    }
    emit tried(outcome.isCreated() || outcome.mayExist);
    return outcome.isCreated();
}

void PackageSending::packagesGone(const QList<Package> &packages)
{
    m_results->add(packages);
    packagesKept(packages);
}

void PackageSending::packagesKept(const QList<Package> &packages)
{
    QStringList contents;
    for (const Package &package : packages)
        contents << package.contents;
    m_exchange.state().codeTable.packagesSent(contents);
    emit kept(namesOf(packages));
}

bool PackageSending::mayClose()
{
    return m_results->mayClose(packageNotes(m_exchange.state()));
}

/// The packages that the operator doesn't have yet. The program may have been started anew since
/// they were sent, and an answer may have got lost: only he knows. The user is told of the others.
QList<Package> PackageSending::unreported(const QList<Package> &packages, const SendingNotes &notes)
{
    ReportedPackages reported;
    SentPackages sent;
    {
        Busy busy(m_window);
        busy.allowStop("ПРЕРВАТЬ");
        const auto goesOn = [&](int asked) {
            busy.progress("Проверка упаковок в ГИС МТ", asked, int(packages.size()));
            return !busy.stopRequested();
        };
        goesOn(0);
        reported = findReported(m_exchange, packages);
        sent = findSent(m_exchange, notes,
                        namesOf(chosen(packages, reported.formed, Which::Others)), goesOn);
        if (!sent.accepted.isEmpty() && reported.failure.isEmpty()) {
            // He may have accepted them between the two questions.
            const ReportedPackages since =
                findReported(m_exchange, chosen(packages, sent.accepted, Which::Named));
            reported.formed << since.formed;
            reported.others << since.others; // and those of the first answer
            reported.others.removeDuplicates();
            reported.failure = since.failure;
        }
    }
    m_results->foundRefused(sent.refused);
    m_results->decided(reported.formed, Decision::Accepted);
    packagesKept(chosen(packages, reported.formed, Which::Named));
    if (!reported.failure.isEmpty() &&
        !confirmed(m_window, "Не удалось узнать, какие упаковки уже есть в ГИС МТ\r\n" +
                                 reported.failure + "\r\nОтправить без этой проверки?"))
        return {};
    QStringList held = reported.formed + reported.others + sent.underway + sent.inDoubt;
    if (!sent.unclear.isEmpty() &&
        !confirmed(m_window, "Эти коды уже отправлялись, и не удалось узнать, приняты ли они: " +
                                 shortList(sent.unclear, ", ", 5) + "\r\n" +
                                 shortList(sent.reasons, "\r\n", 3) + "\r\nОтправить их ещё раз?"))
        held << sent.unclear;

    const QList<Package> left = chosen(packages, held, Which::Others);
    QStringList told;
    for (const auto &[codes, text] :
         {std::pair{reported.formed, u"Уже есть в ГИС МТ: "_qs},
          std::pair{sent.underway, u"Уже отправлены и обрабатываются: "_qs},
          std::pair{sent.inDoubt, u"Ответ на отправку не был получен, документ ещё может "
                                  "появиться. Повторите через 5 минут: "_qs},
          std::pair{reported.others,
                    u"Уже есть в ГИС МТ с другим составом, нужен другой код упаковки: "_qs}}) {
        if (!codes.isEmpty())
            told << text + shortList(codes, ", ", 5);
    }
    if (!told.isEmpty())
        showWarning(m_window, told.join("\r\n") +
                                  (left.isEmpty() ? u"\r\nОтправлять нечего"_qs
                                                  : u"\r\nОтправлены будут только остальные"_qs));
    return left;
}

/// A document for each package. The user can stop between two.
bool PackageSending::SendAggregationDocEach(const QList<Package> &packages,
                                            const MakeDocument &makeDocument, SendingNotes &notes)
{
    const int total = int(packages.size());
    QList<PackageResults::Sent> created;
    QStringList doubtful;
    std::optional<Busy> busy;
    const auto begin = [&] {
        busy.emplace(m_window);
        busy->allowStop("ПРЕРВАТЬ");
    };
    begin();
    for (int i = 0; i < total && !busy->stopRequested(); ++i) {
        const Package &package = packages.at(i);
        const Document document = makeDocument({package});
        if (!notes.noteSending(codesOf({package}))) {
            busy.reset();
            showError(m_window, notNoted(NotesFile, notes.failure()));
            break;
        }
        DocumentOutcome outcome;
        do {
            busy->progress("Отправка документов агрегации", i, total);
            outcome = NewDocTrueApi(m_exchange, document.body);
        } while (outcome.code == tooManyRequests && outcome.retryAfter > 0 &&
                 waitForService(*busy, outcome.retryAfter, i, total));
        rememberSent(m_exchange, document.summary, outcome);
        noteOutcome(notes, {package}, outcome);
        if (outcome.isCreated()) {
            created << PackageResults::Sent{package, outcome.id};
            continue;
        }
        if (busy->stopRequested())
            break;
        if (outcome.mayExist)
            doubtful << package.code;
        busy.reset(); // its hourglass and bar would stand over the question
        if (!confirmed(m_window, "Ошибка создания документа агрегации: \r\nУпаковка " +
                                     package.code + "\r\n" + outcome.message +
                                     "\r\nПродолжить дальнейшее создание?"))
            break;
        begin();
    }
    busy.reset();
    QList<Package> gone;
    for (const PackageResults::Sent &sent : std::as_const(created))
        gone << sent.package;
    packagesGone(gone);
    emit tried(!created.isEmpty() || !doubtful.isEmpty());

    if (created.size() == total) {
        m_results->offer("Все документы агрегации yспешно отправлены", QMessageBox::Question,
                         created);
        return true;
    }
    QString result = "Отправлено документов агрегации: " + QString::number(created.size()) +
                     " из " + QString::number(total) +
                     "\r\nСледующая отправка создаст документы только для остальных упаковок";
    if (!doubtful.isEmpty())
        result +=
            "\r\nНеизвестно, созданы ли документы для упаковок: " + shortList(doubtful, ", ", 5);
    m_results->offer(result, QMessageBox::Warning, created);
    return !created.isEmpty();
}
