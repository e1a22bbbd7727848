#pragma once

#include <QString>

/// A backslash before every double quote.
QString EscapeQuotes(QString text);

/// Text for a URL query, the way the operator's services expect marking codes in it.
QString PercentEncode(QString text);

/// Text that can be part of a file name: separators and forbidden characters replaced.
QString SafeFileName(QString text);

/// Text with the XML entities of the five special characters decoded.
QString XMLtoString(QString text);

/// Text as the content of an XML element or attribute.
QString escapedForXml(const QString &text);

/// A line cut for the fixed-width text reports: 87 characters a line, continuations indented by 40.
QString WrapInfoLine(const QString &line);
