#pragma once

#include "document_summary.h"

class OperatorExchange;
class QWidget;

/// Asked before each document goes.
inline const QString SendQuestion = "Вы уверены, что хотите отправить документ в ГИС МТ?";

/// Tells the user what he is about to sign; true when he wants to.
bool agreesToSign(QWidget *asking, const DocumentSummary &summary,
                  const QString &question = SendQuestion);

/// Signs and sends a turnover document and tells the user what becomes of it; he can also wait for
/// the result of the processing. He has agreed to sign by now. True when the document exists.
bool CreateDocTrueApi(QWidget *window, OperatorExchange &exchange,
                      const TurnoverDocument &document);
