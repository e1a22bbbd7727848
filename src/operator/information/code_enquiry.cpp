#include "code_enquiry.h"

#include "busy.h"
#include "code_information.h"
#include "code_report.h"
#include "dialogs.h"
#include "document_submission.h"
#include "ean_of_code.h"
#include "info_km.h"
#include "json.h"
#include "operator_dictionaries.h"
#include "operator_exchange.h"
#include "product_card.h"
#include "product_window.h"
#include "service_failure.h"
#include "text.h"

namespace
{
/// The kind of the document, by a question of its own; "" when nobody knows.
QString documentKind(OperatorExchange &exchange, const QString &id)
{
    const HttpReply reply =
        GetDocForIdTrueApi(exchange, id, DocumentSort::Document, WithContent::No);
    const Json answer = readAnswer(reply);
    return reply.code == 200 ? TypeDocument(textOf(firstObject(answer), "type")) : QString();
}

/// Why there is nothing to show; empty when there is.
QString refusal(const HttpReply &reply)
{
    // Some refusals describe the code. Without that nothing is known of it, not even that the
    // service doesn't have it.
    return readAnswer(reply).is_array()
               ? QString()
               : failureText(Service::Monitoring, reply, {.refused = "Ошибка: %2"});
}
} // namespace

void showCodeInformation(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                         const DataMatrix &symbol)
{
    TInfoKM dialog(window);
    dialog.setWindowTitle("Информация о коде маркировки в ГИС МТ");
    dialog.showPictures(symbol, eanOf(identifier));
    QString failure;
    {
        Busy busy(window);
        const HttpReply reply = InfoCIS_Full(exchange, {trimmedText(identifier)});
        failure = refusal(reply);
        if (failure.isEmpty()) {
            dialog.addReport(PrintInfoOneCisTrueApi(reply.body, identifier));
            const HttpReply history = InfoCIS_History(exchange, identifier);
            if (history.code == 200)
                dialog.addReport(PrintHistoryCisTrueApi(history.body, [&](const QString &id) {
                    busy.progress("Получение истории кода", 0, 0);
                    return documentKind(exchange, id);
                }));
        }
    }
    if (failure.isEmpty())
        dialog.exec();
    else
        showError(window, failure);
}

void showScannedCode(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                     const DataMatrix &symbol)
{
    const bool isPackage = identifier.size() <= 20; // an SSCC, which has no card
    const QString ean = isPackage ? QString() : eanOf(identifier);
    TInfoKM dialog(window);
    dialog.setWindowTitle(isPackage ? u"Информация о коде маркировки в ГИС МТ"_qs
                                    : u"Информация о коде маркировки в ГИС МТ и ГС1"_qs);
    dialog.showPictures(symbol, ean);
    QString failure;
    ProductInformation product;
    {
        const Busy busy(window);
        const HttpReply reply = InfoCIS_Full(exchange, {identifier});
        failure = refusal(reply);
        if (failure.isEmpty())
            dialog.addReport(PrintInfoOneCisTrueApi(reply.body, identifier));
        if (failure.isEmpty() && !isPackage)
            product = InfoOneTovarGS1(exchange, ean);
    }
    if (!failure.isEmpty()) {
        showError(window, failure);
        return;
    }
    addProduct(window, dialog, product);
    dialog.exec();
}
