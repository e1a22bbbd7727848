#pragma once

#include <QList>
#include <QTextLayout>

/// A text whose tags have become formats.
struct TaggedText {
    QString text;
    QList<QTextLayout::FormatRange> formats;
};

/// Applies what templates write between the words: <b>, <i>, <u>, <strike>, <sub>, <sup> and
/// <font color="…">. Any other "<" belongs to the text.
TaggedText withoutTags(const QString &text);
