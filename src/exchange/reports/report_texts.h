#pragma once

#include <QString>

// The code-order station's codes for reports and receipts.

/// Of a report: "Отчет обработан успешно".
QString ReportStatus(const QString &code);

/// Whether the station has finished with a report in this state.
bool isFinalReportStatus(const QString &code);

/// The station's code of a reason for dropping codes out, by its place in the tab's list; "" for a
/// place outside it.
QString DropoutReason(int index);

/// What a receipt's result means; "" when that is not known.
QString KvitStatus(int code, const QString &description);
