#include "document_sending.h"

#include "activity.h"
#include "busy.h"
#include "code_fitness.h"
#include "dates.h"
#include "dialogs.h"
#include "document_submission.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "program_state.h"

using namespace std::chrono_literals;

namespace
{
constexpr auto processingTime = 8000ms;

SentDocument sentDocument(const DocumentSummary &summary)
{
    return {.type = typeCode(summary.type),
            .purpose = summary.purpose,
            .codes = summary.codes,
            .partnerInn = summary.partnerInn};
}

/// "Эти коды", "Коды (2 из 3)"
QString sharedCodes(const SentDocuments::Repeat &repeat, const QStringList &codes)
{
    return repeat.codes == codes.size() ? u"Эти коды"_qs
                                        : "Коды (" + QString::number(repeat.codes) + " из " +
                                              QString::number(codes.size()) + ")";
}

/// "в 14:05", with the day before it when that isn't today
QString momentOf(const SentDocument &document)
{
    const QDate day = document.time.date();
    return (day == now().date() ? QString() : dateText(day) + " ") + "в " +
           document.time.toString("HH:mm");
}

QString repeatQuestion(const SentDocuments::Repeat &repeat, const QStringList &codes)
{
    const SentDocument &last = repeat.last;
    const QString what = codes.isEmpty() ? u"Этот документ"_qs : sharedCodes(repeat, codes);
    const QString sent = (codes.isEmpty() ? u"отправлен "_qs : u"отправлены "_qs) + momentOf(last);

    QString question;
    if (last.isUncertain()) {
        question = what + ", возможно, уже " + sent;
        question += last.name.isEmpty()
                        ? u": ответ не получен, документ мог быть создан. "
                          "Проверьте журнал документов."_qs
                        : ", " + last.name + ": ответ не получен. Проверьте журнал ЭДО.";
    } else {
        question = what + " уже " + sent + ", " +
                   (last.name.isEmpty() ? "документ № " + last.id : last.name);
        if (!last.status.isEmpty())
            question += " (" + last.status + ")";
        question += ".";
    }
    if (repeat.documents > 1)
        question += " Всего таких документов: " + QString::number(repeat.documents) + ".";
    return question + " Отправить ещё раз?";
}

/// By another kind of document than the one that is to go now.
QString departureQuestion(const SentDocuments::Repeat &departure, const QStringList &codes)
{
    const SentDocument &last = departure.last;
    QString name = last.name.isEmpty() ? TypeDocument(last.type) : last.name;
    if (last.name.isEmpty() && !last.isUncertain())
        name += " № " + last.id;
    if (!last.status.isEmpty())
        name += " (" + last.status + ")";
    // The operator may have refused what nobody has asked him about.
    const QString told = last.isAccepted
                             ? " уже выбыли " + momentOf(last)
                             : (last.isUncertain() ? u", возможно,"_qs : QString()) +
                                   " уже отправлены " + momentOf(last) + " в другом документе";
    return sharedCodes(departure, codes) + told + ": " + name +
           ". Документа об их возврате после этого не было. Всё равно отправить?";
}

/// What the user has to know before he sends the codes; empty when they haven't gone yet.
QString doubtAbout(OperatorExchange &exchange, const SentDocument &next)
{
    SentDocuments &sent = exchange.sentDocuments();
    if (const auto repeat = sent.repeatOf(next))
        return repeatQuestion(*repeat, next.codes);
    const auto departure = sent.departureBefore(next);
    return departure ? departureQuestion(*departure, next.codes) : QString();
}

/// They were true before the document.
void forgetStatuses(CodeTable &table, const QStringList &codes)
{
    const QSet<QString> changed(codes.begin(), codes.end());
    const int package = table.column(&CodeFacts::package);
    const GridModel::OneChange change(table);
    for (int row = 0; row < table.rows(); ++row) {
        if (!changed.contains(table.text(row, CodeTable::Identifier)) &&
            !changed.contains(table.text(row, package)))
            continue;
        for (const Fact status : {&CodeFacts::status, &CodeFacts::extendedStatus}) {
            const int column = table.column(status);
            if (!table.text(row, column).isEmpty())
                table.setText(row, column, {});
        }
    }
}
} // namespace

bool agreesToRepeat(QWidget *asking, OperatorExchange &exchange, const SentDocument &next,
                    const std::function<bool()> &signs)
{
    QString told;
    const auto agreesToNews = [&] {
        for (QString doubt = doubtAbout(exchange, next); doubt != told;
             doubt = doubtAbout(exchange, next)) {
            told = doubt;
            if (!doubt.isEmpty() && !confirmed(asking, doubt))
                return false;
        }
        return true;
    };
    return agreesToNews() && signs() && agreesToNews();
}

bool haveLeft(OperatorExchange &exchange, const QStringList &codes)
{
    // Each departure would stand in the way of one of a kind that hasn't been yet.
    const SentDocument next{
        .type = typeCode(TurnoverDocument::LK_RECEIPT), .purpose = "упаковка", .codes = codes};
    const auto departure = exchange.sentDocuments().departureBefore(next);
    return departure && departure->codes == codes.size();
}

bool agreesToSign(QWidget *asking, OperatorExchange &exchange, const DocumentSummary &summary,
                  const QString &question)
{
    DocumentSummary signedOne = summary;
    signedOne.details << exchange.state().participant.signedFor();
    QStringList told = {signedOne.text()};
    const CodeFitness fitness =
        codeFitness(exchange.state().codeTable, summary.codes, fittingStatuses(summary.type));
    if (const QString remark = fitness.text(); !remark.isEmpty())
        told << remark;
    return agreesToRepeat(asking, exchange, sentDocument(summary), [&] {
        return confirmed(asking, told.join("\r\n") + "\r\n\r\n" + question);
    });
}

QString noteSending(OperatorExchange &exchange, const SentDocument &document)
{
    return exchange.sentDocuments().begin(document);
}

QString notNoted(const QString &file, const QString &why)
{
    return "Документ не отправлен: записать сведения о нём в файл " + file +
           " в папке программы не удалось: " + why + ". Исправьте это, прежде чем продолжать";
}

QString notNoted(OperatorExchange &exchange)
{
    return notNoted("Sent_documents.txt", exchange.sentDocuments().failure());
}

void noteOutcome(OperatorExchange &exchange, const QString &key, const QStringList &codes,
                 const QString &id, bool mayExist)
{
    if (!id.isEmpty())
        exchange.sentDocuments().created(key, id);
    else if (!mayExist)
        exchange.sentDocuments().refused(key);
    if (!id.isEmpty() || mayExist)
        forgetStatuses(exchange.state().codeTable, codes);
}

void rememberSent(OperatorExchange &exchange, const DocumentSummary &summary,
                  const DocumentOutcome &outcome)
{
    if (!outcome.isCreated() && !outcome.mayExist)
        return;
    const QString key =
        exchange.sentDocuments().begin(sentDocument(summary), SentDocuments::Kept::InThisRun);
    noteOutcome(exchange, key, summary.codes, outcome.id, outcome.mayExist);
}

DocumentOutcome CreateDocTrueApi(QWidget *window, OperatorExchange &exchange,
                                 const DocumentSummary &summary, const TurnoverDocument &document)
{
    const QString type = TypeDocument(typeCode(document.type));
    DocumentOutcome outcome;
    {
        const Busy busy(window);
        const QString key = noteSending(exchange, sentDocument(summary));
        if (key.isEmpty()) {
            outcome.message = notNoted(exchange);
        } else {
            outcome = NewDocTrueApi(exchange, document);
            noteOutcome(exchange, key, summary.codes, outcome.id, outcome.mayExist);
        }
    }
    if (!outcome.isCreated()) {
        const QString where = outcome.code == 0
                                  ? QString()
                                  : "Ошибка создания документа " + type + " (" +
                                        QString::number(outcome.code) + ") Описание:  \r\n";
        showError(window, where + outcome.message);
        return outcome;
    }

    const QString name = "Документ " + type + " № " + outcome.id;
    // Whoever presses Enter wants to know.
    if (Dialogs::instance().message(window,
                                    {.icon = QMessageBox::Question,
                                     .text = name + " успешно создан в системе\r\n"
                                                    "Вы хотите узнать результат его обработки?",
                                     .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                                     .defaultButton = QMessageBox::Ok}) != QMessageBox::Ok)
        return outcome;
    QString result;
    {
        Busy busy(window);
        busy.progress("Документ обрабатывается", 0, 0);
        Activity::pause(processingTime);
        const HttpReply reply =
            GetDocForIdTrueApi(exchange, outcome.id, DocumentSort::Document, WithContent::No);
        result = processingResult(reply, name);
    }
    showMessage(window, result);
    return outcome;
}
