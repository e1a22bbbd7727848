#include "document_sending.h"

#include "activity.h"
#include "busy.h"
#include "dates.h"
#include "dialogs.h"
#include "document_submission.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"

using namespace std::chrono_literals;

namespace
{
constexpr auto processingTime = 8000ms;

QString repeatQuestion(const SentDocuments::Repeat &repeat, const DocumentSummary &summary)
{
    const SentDocument &last = repeat.last;
    QString what = "Эти коды";
    if (summary.codes.isEmpty())
        what = "Этот документ";
    else if (repeat.codes < summary.codes.size())
        what = "Коды (" + QString::number(repeat.codes) + " из " +
               QString::number(summary.codes.size()) + ")";
    const QString verb = summary.codes.isEmpty() ? u"отправлен"_qs : u"отправлены"_qs;
    const QString day = last.time.date() == now().date() ? QString() : dateText(last.time.date());
    const QString time =
        (day.isEmpty() ? u" в "_qs : " " + day + " в ") + last.time.toString("HH:mm");

    QString question;
    if (last.isUncertain()) {
        question = what + ", возможно, уже " + verb + time +
                   ": ответ не получен, документ мог быть создан. Проверьте журнал документов.";
    } else {
        question = what + " уже " + verb + time + ", документ № " + last.id;
        if (!last.status.isEmpty())
            question += " (" + last.status + ")";
        question += ".";
    }
    if (repeat.documents > 1)
        question += " Всего таких документов: " + QString::number(repeat.documents) + ".";
    return question + " Отправить ещё раз?";
}
} // namespace

bool agreesToSign(QWidget *asking, OperatorExchange &exchange, const DocumentSummary &summary,
                  const QString &question)
{
    const std::optional<SentDocuments::Repeat> repeat =
        exchange.sentDocuments().repeatOf(typeCode(summary.type), summary.purpose, summary.codes);
    if (repeat && !confirmed(asking, repeatQuestion(*repeat, summary)))
        return false;
    return confirmed(asking, summary.text() + "\r\n\r\n" + question);
}

void rememberSent(OperatorExchange &exchange, const DocumentSummary &summary,
                  const DocumentOutcome &outcome)
{
    if (outcome.isCreated() || outcome.mayExist)
        exchange.sentDocuments().remember({.type = typeCode(summary.type),
                                           .purpose = summary.purpose,
                                           .codes = summary.codes,
                                           .id = outcome.id,
                                           .time = now()});
}

bool CreateDocTrueApi(QWidget *window, OperatorExchange &exchange, const DocumentSummary &summary,
                      const TurnoverDocument &document)
{
    const QString type = TypeDocument(typeCode(document.type));
    DocumentOutcome outcome;
    {
        const Busy busy(window);
        outcome = NewDocTrueApi(exchange, document);
    }
    rememberSent(exchange, summary, outcome);
    if (!outcome.isCreated()) {
        const QString where = outcome.code == 0
                                  ? QString()
                                  : "Ошибка создания документа " + type + " (" +
                                        QString::number(outcome.code) + ") Описание:  \r\n";
        showError(window, where + outcome.message);
        return false;
    }

    const QString name = "Документ " + type + " № " + outcome.id;
    if (MessageDlgPosition(name + " успешно создан в системе\r\n"
                                  "Вы хотите узнать результат его обработки?",
                           QMessageBox::Question, QMessageBox::Ok | QMessageBox::Cancel,
                           window) != QMessageBox::Ok)
        return true;
    QString result;
    {
        Busy busy(window);
        busy.progress("Документ обрабатывается", 0, 0);
        Activity::pause(processingTime);
        const HttpReply reply =
            GetDocForIdTrueApi(exchange, outcome.id, DocumentSort::Document, WithContent::No);
        exchange.sentDocuments().setStatus(
            outcome.id, StatusDocument(textOf(firstObject(readAnswer(reply)), "status")));
        result = processingResult(reply, name);
    }
    showMessage(window, result);
    return true;
}
