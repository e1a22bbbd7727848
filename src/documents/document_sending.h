#pragma once

#include "document_summary.h"

class OperatorExchange;
struct DocumentOutcome;
class QWidget;

/// Asked before each document goes.
inline const QString SendQuestion = "Вы уверены, что хотите отправить документ в ГИС МТ?";

/// Tells the user what he is about to sign, and asks first when he has already sent it; true when
/// he wants to.
bool agreesToSign(QWidget *asking, OperatorExchange &exchange, const DocumentSummary &summary,
                  const QString &question = SendQuestion);

/// Notes a document that exists, or may exist, for agreesToSign(). CreateDocTrueApi() does so
/// itself.
void rememberSent(OperatorExchange &exchange, const DocumentSummary &summary,
                  const DocumentOutcome &outcome);

/// Signs and sends a turnover document and tells the user what becomes of it; he can also wait for
/// the result of the processing. He has agreed to sign by now. True when the document exists.
bool CreateDocTrueApi(QWidget *window, OperatorExchange &exchange, const DocumentSummary &summary,
                      const TurnoverDocument &document);
