#pragma once

#include "upd_document.h"

class CodeTable;
struct InvoiceShipment;

/// The lines of a new invoice: one for each kind of goods in the code table, with its codes, or as
/// the marketplace's act has them when the user wants its names.
QVector<UpdLine> linesOf(const CodeTable &table, const InvoiceShipment &shipment);
