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

QString repeatQuestion(const SentDocuments::Repeat &repeat, const QStringList &codes)
{
    const SentDocument &last = repeat.last;
    QString what = "Эти коды";
    if (codes.isEmpty())
        what = "Этот документ";
    else if (repeat.codes < codes.size())
        what =
            "Коды (" + QString::number(repeat.codes) + " из " + QString::number(codes.size()) + ")";
    const QString verb = codes.isEmpty() ? u"отправлен"_qs : u"отправлены"_qs;
    const QString day = last.time.date() == now().date() ? QString() : dateText(last.time.date());
    const QString time =
        (day.isEmpty() ? u" в "_qs : " " + day + " в ") + last.time.toString("HH:mm");

    QString question;
    if (last.isUncertain()) {
        question = what + ", возможно, уже " + verb + time;
        question += last.name.isEmpty()
                        ? u": ответ не получен, документ мог быть создан. "
                          "Проверьте журнал документов."_qs
                        : ", " + last.name + ": ответ не получен. Проверьте журнал ЭДО.";
    } else {
        question = what + " уже " + verb + time + ", " +
                   (last.name.isEmpty() ? "документ № " + last.id : last.name);
        if (!last.status.isEmpty())
            question += " (" + last.status + ")";
        question += ".";
    }
    if (repeat.documents > 1)
        question += " Всего таких документов: " + QString::number(repeat.documents) + ".";
    return question + " Отправить ещё раз?";
}
} // namespace

bool agreesToRepeat(QWidget *asking, OperatorExchange &exchange, const QString &type,
                    const QString &purpose, const QStringList &codes)
{
    const std::optional<SentDocuments::Repeat> repeat =
        exchange.sentDocuments().repeatOf(type, purpose, codes);
    return !repeat || confirmed(asking, repeatQuestion(*repeat, codes));
}

bool agreesToSign(QWidget *asking, OperatorExchange &exchange, const DocumentSummary &summary,
                  const QString &question)
{
    if (!agreesToRepeat(asking, exchange, typeCode(summary.type), summary.purpose, summary.codes))
        return false;
    QStringList told = {summary.text()};
    const CodeFitness fitness =
        codeFitness(exchange.state().codeTable, summary.codes, fittingStatuses(summary.type));
    if (const QString remark = fitness.text(); !remark.isEmpty())
        told << remark;
    return confirmed(asking, told.join("\r\n") + "\r\n\r\n" + question);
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

DocumentOutcome CreateDocTrueApi(QWidget *window, OperatorExchange &exchange,
                                 const DocumentSummary &summary, const TurnoverDocument &document)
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
        exchange.sentDocuments().setStatus(
            outcome.id, StatusDocument(textOf(firstObject(readAnswer(reply)), "status")));
        result = processingResult(reply, name);
    }
    showMessage(window, result);
    return outcome;
}
