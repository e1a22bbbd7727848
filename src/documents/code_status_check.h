#pragma once

class OperatorExchange;
class QWidget;

/// "Проверить статус кодов": asks the service about all codes of the code table, which the grid
/// shows, and fills the columns from the status on. Messages tell what goes wrong.
///
/// True when the service has answered for every code. Otherwise nobody may conclude anything from
/// a missing status.
bool checkCodeStatus(QWidget *window, OperatorExchange &exchange);
