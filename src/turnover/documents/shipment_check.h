#pragma once

class OperatorExchange;
class QWidget;

/// Finds the codes of the code table that would make the buyer reject an invoice, says in their
/// rows what is wrong, and offers to delete them. True when the rest may go into the invoice.
bool CheckKodsForUPD(QWidget *window, OperatorExchange &exchange);
