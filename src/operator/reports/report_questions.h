#pragma once

#include <functional>

class CodeTable;
class Participant;
class QWidget;
struct ProductGroup;

// What is checked, and asked of the user, before the codes of the table go into a report. Whoever
// is told no knows why.

bool isReporterKnown(QWidget *asking, Participant &participant);

/// Whether a report can hold the codes. Repeated ones are deleted first, if the user agrees.
bool canReportCodes(QWidget *asking, CodeTable &table, const ProductGroup &group);

/// Leaves only codes whose status a report of utilisation allows. When all have been reported
/// already, the user is led on to their introduction.
bool keepReportableCodes(QWidget *asking, CodeTable &table, const std::function<void()> &introduce);
