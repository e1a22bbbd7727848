#pragma once

#include "document_submission.h"
#include "document_summary.h"

class OperatorExchange;
class QWidget;

/// Asked before each document goes.
inline const QString SendQuestion = "Вы уверены, что хотите отправить документ в ГИС МТ?";

/// Asks first when such a document with these codes has been sent since the program was started, or
/// may have been; false when the user thinks better of it. What stands in an invoice is no
/// DocumentSummary: its editor asks here itself.
bool agreesToRepeat(QWidget *asking, OperatorExchange &exchange, const QString &type,
                    const QString &purpose, const QStringList &codes);

/// Tells the user what he is about to sign, and which codes don't fit by the statuses in the code
/// table; asks first when he has already sent it. True when he wants to.
bool agreesToSign(QWidget *asking, OperatorExchange &exchange, const DocumentSummary &summary,
                  const QString &question = SendQuestion);

/// Notes a document that exists, or may exist, for agreesToSign(). CreateDocTrueApi() does so
/// itself.
void rememberSent(OperatorExchange &exchange, const DocumentSummary &summary,
                  const DocumentOutcome &outcome);

/// Signs and sends a turnover document and tells the user what becomes of it; he can also wait for
/// the result of the processing. He has agreed to sign by now.
DocumentOutcome CreateDocTrueApi(QWidget *window, OperatorExchange &exchange,
                                 const DocumentSummary &summary, const TurnoverDocument &document);
