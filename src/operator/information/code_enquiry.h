#pragma once

#include <QString>

struct DataMatrix;
class OperatorExchange;
class QWidget;

/// "Проверить в ГИС МТ" and "Информация по CIS": asks the service about one code, and shows what it
/// knows of it and of its history. The symbol is the code's picture.
void showCodeInformation(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                         const DataMatrix &symbol);

/// What a scanner in information mode shows: the code, and below it the card of its goods.
void showScannedCode(QWidget *window, OperatorExchange &exchange, const QString &identifier,
                     const DataMatrix &symbol);
