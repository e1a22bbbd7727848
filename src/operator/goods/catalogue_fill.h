#pragma once

class CodeTable;
class OperatorExchange;
class QWidget;

/// "Заполнить таблицу данными из ГС1": asks the catalogue once for each GTIN in the code table.
void fillFromCatalogue(QWidget *asking, OperatorExchange &exchange, CodeTable &table);
