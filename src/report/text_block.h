#pragma once

#include <QSizeF>
#include <QTextLayout>

class QPainter;
struct ReportObject;

/// The text of an object, broken into lines for its place. What does not fit would vanish, such as
/// the end of a name that tells two goods apart: rather the letters get narrower and then smaller,
/// as long as they can be read.
class TextBlock
{
public:
    /// The size is that of the place, in millimetres, as the text lies.
    TextBlock(const ReportObject &object, const QString &text, const QSizeF &size);

    /// Whether nothing of the text is missing.
    bool isWhole() const { return m_isWhole; }
    /// That the lines need, with the gaps around them.
    double height() const;
    /// Into a place so high, whose corner is the painter's origin.
    void draw(QPainter &painter, double height) const;

private:
    void fit(double width, double height);

    const ReportObject &m_object;
    QSizeF m_size;
    QTextLayout m_layout;
    int m_lineCount = 0;
    double m_textHeight = 0;
    double m_letterHeight = 1; ///< of the font's
    double m_letterWidth = 1;  ///< of the letter's own
    bool m_isWhole = true;
};
