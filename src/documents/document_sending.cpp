#include "document_sending.h"

#include "activity.h"
#include "busy.h"
#include "dialogs.h"
#include "document_submission.h"
#include "operator_dictionaries.h"

using namespace std::chrono_literals;

namespace
{
constexpr auto processingTime = 8000ms;
}

bool agreesToSign(QWidget *asking, const DocumentSummary &summary, const QString &question)
{
    return confirmed(asking, summary.text() + "\r\n\r\n" + question);
}

bool CreateDocTrueApi(QWidget *window, OperatorExchange &exchange, const TurnoverDocument &document)
{
    const QString type = TypeDocument(typeCode(document.type));
    DocumentOutcome outcome;
    {
        const Busy busy(window);
        outcome = NewDocTrueApi(exchange, document);
    }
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
        result = processingResult(
            GetDocForIdTrueApi(exchange, outcome.id, DocumentSort::Document, WithContent::No),
            name);
    }
    showMessage(window, result);
    return true;
}
