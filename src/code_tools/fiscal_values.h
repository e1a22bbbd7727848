#pragma once

#include <QString>

#include <optional>

/// Some records say by a number what the report says in words, under a label of its own.
struct CodedValue {
    QString label;
    QString text;
};
std::optional<CodedValue> codedValue(int tag, quint8 value);

/// What kind of symbol a product code was read from.
QString CodeTypeText(int codeType);
