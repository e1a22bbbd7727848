#pragma once

#include <QString>

class OperatorExchange;
class QWidget;

/// Signs and sends a turnover document and tells the user what becomes of it; he can also wait for
/// the result of the processing. He has confirmed the sending by now. True when the document
/// exists.
bool CreateDocTrueApi(QWidget *window, OperatorExchange &exchange, const QByteArray &document,
                      const QString &type);
