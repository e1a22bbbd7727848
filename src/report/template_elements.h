#pragma once

#include "report_template.h"
#include "template_attributes.h"

#include <optional>

// The elements of a template file that labels need, and their attributes.

std::optional<ReportObject::Kind> objectKind(const char *element);
const char *elementName(ReportObject::Kind kind);
bool isBand(const char *element);
QByteArray elementName(const ReportBand &band);
void setBandKind(ReportBand &band, const char *element);

/// The nearest size that a file can hold: it counts pixels.
double savedFontSize(double points);

// Each describes the attributes for reading and for writing.
void exchange(TemplateAttributes &attributes, ReportObject &object);
void exchange(TemplateAttributes &attributes, ReportBand &band);
void exchange(TemplateAttributes &attributes, ReportPage &page);
