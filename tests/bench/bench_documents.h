#pragma once

/// The bodies of turnover documents with 30 000 codes, against writing the same JSON.
int benchDocuments();
