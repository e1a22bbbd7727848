#pragma once

#include "upd_document.h"

// Documents written out by hand, each with what the program knows of it. "@goods" stands for a
// line's codes, which depend on how they were put into the document.

extern const char *const sample503;
extern const char *const sample501;

/// A company sells to an entrepreneur: two lines, the first with codes.
UpdDocument document503();
/// An entrepreneur sells to a company.
UpdDocument document501();
