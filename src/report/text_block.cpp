/*
 * Lays out the text of an object in its place, squeezing the letters when it does not fit, and
 * draws the result. The constructor prepares the layout and calls fit, which tries one letter size
 * after another. The lines and scales of the last try stay in the members, and height and draw
 * rely on them.
 */
#include "text_block.h"

#include "report_painter.h"
#include "report_template.h"
#include "text_tags.h"

#include <QPainter>

#include <cmath>

namespace
{
/// Texts are laid out in these parts of a millimetre, with unhinted letters: lines break at the
/// same words on every screen and printer.
constexpr double fine = 100;
constexpr double sideGap = 2 * pixel;
constexpr double topGap = pixel;

constexpr double narrowest = 0.65;
constexpr double ratherNarrow = 0.8;
// Letters are narrowed or lowered by this much at each try.
constexpr double step = 0.05;
constexpr double leastPoints = 4.5; ///< that a label printer's dots still make legible

QFont fontOf(const ReportObject &object)
{
    QFont font(printedFamily(object.fontName));
    // 10 points are 3.53 mm, or 353 parts. A font needs at least one pixel.
    font.setPixelSize(qMax(1, int(std::round(object.fontSize * 25.4 / 72 * fine))));
    font.setBold(object.bold);
    font.setItalic(object.italic);
    font.setUnderline(object.underlined);
    font.setStrikeOut(object.struckOut);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

/// Lines at the end that have nothing on them would push the others out of the middle.
QString withoutEmptyEnd(const QString &text)
{
    qsizetype end = text.size();
    while (end > 0 && text.at(end - 1).isSpace())
        --end;
    // Blanks on the last line with letters stay: "A \n\n" becomes "A ".
    const qsizetype lineEnd = text.indexOf(u'\n', end);
    return lineEnd < 0 ? text : text.first(lineEnd);
}

/// Returns the height of the lines that fit, of which there is one at least.
double breakLines(QTextLayout &layout, double width, double height, int &lineCount)
{
    double y = 0;
    lineCount = 0;
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
        line.setLineWidth(width);
        line.setPosition({0, y});
        // A line may stick out by a fifth of its height. The one that fails is already in the
        // layout, so users must count with lineCount.
        if (lineCount > 0 && y + line.height() * 0.8 > height)
            break;
        y += line.height();
        ++lineCount;
    }
    layout.endLayout();
    return y;
}

struct Completeness {
    bool isWhole = true; ///< every letter stands somewhere
    bool hasWholeWords = true;
};

Completeness completenessOf(const QTextLayout &layout, int lineCount)
{
    const QString text = layout.text();
    Completeness result;
    for (int i = 0; i < lineCount; ++i) {
        const QTextLine line = layout.lineAt(i);
        const int end = line.textStart() + line.textLength();
        const bool isLast = i == lineCount - 1;
        // Letters are lost when a line is wider than its room or the last line ends before the
        // text does.
        if (line.naturalTextWidth() > line.width() || (isLast && end < text.size()))
            result.isWhole = false;
        // A line separator counts as a space, so a wanted line end splits no word.
        if (end < text.size() && !(text.at(end - 1).isSpace() || text.at(end - 1) == u'-'))
            result.hasWholeWords = false;
    }
    return result;
}
} // namespace

TextBlock::TextBlock(const ReportObject &object, const QString &text, const QSizeF &size)
    : m_object(object)
    , m_size(size)
{
    QString shown = withoutEmptyEnd(text);
    if (object.hasTags) {
        TaggedText tagged = withoutTags(shown);
        // The formats count positions in the text without tags, which replaces the tagged one.
        m_layout.setFormats(tagged.formats);
        shown = tagged.text;
    }
    QTextOption option(object.alignment & Qt::AlignHorizontal_Mask);
    option.setWrapMode(object.wordWrap && !object.growsWide
                           ? QTextOption::WrapAtWordBoundaryOrAnywhere
                           : QTextOption::ManualWrap);
    // QTextLayout breaks at this character and not at "\n". One replaces one, so the positions of
    // the formats still hold.
    m_layout.setText(shown.replace(u'\n', QChar::LineSeparator));
    m_layout.setFont(fontOf(object));
    m_layout.setTextOption(option);
    m_layout.setCacheEnabled(true);
    fit(qMax(0.1, size.width() - 2 * sideGap) * fine, qMax(0.1, size.height() - 2 * topGap) * fine);
}

// Tries natural letters, then narrower ones until no word is split. If letters are still missing,
// it lowers them too, and then accepts split words.
void TextBlock::fit(double width, double height)
{
    const auto isBroken = [&](double letterHeight, double letterWidth) {
        m_letterHeight = letterHeight;
        m_letterWidth = letterWidth;
        // The room grows as the letters shrink: at a width of 0.8, 4000 parts hold 5000. draw
        // applies the same scales.
        m_textHeight = breakLines(m_layout, width / (letterHeight * letterWidth),
                                  height / letterHeight, m_lineCount);
        const Completeness complete = completenessOf(m_layout, m_lineCount);
        m_isWhole = complete.isWhole;
        return !(complete.isWhole && complete.hasWholeWords);
    };
    if (!isBroken(1, 1))
        return;
    // Such a text may be wider than its place, so it is neither squeezed nor reported as cut.
    if (m_object.growsWide) {
        m_isWhole = true;
        return;
    }
    double letterWidth = 1;
    while (letterWidth > narrowest) {
        letterWidth -= step;
        if (!isBroken(1, letterWidth))
            return;
    }
    if (m_isWhole) // a long code, which has no blanks to break at
        return;
    // A font of 9 points may shrink to 0.5; one of 4.5 or less is not lowered.
    const double smallest = qMin(1.0, leastPoints / qMax(0.1, m_object.fontSize));
    for (double letterHeight = 1 - step; letterHeight > smallest; letterHeight -= step) {
        if (!isBroken(letterHeight, ratherNarrow) || m_isWhole)
            return;
    }
    // The last resort may still lose letters, which m_isWhole then tells.
    isBroken(smallest, narrowest);
}

double TextBlock::height() const
{
    return m_textHeight * m_letterHeight / fine + 2 * topGap;
}

void TextBlock::draw(QPainter &painter, double height) const
{
    // Negative when the text is higher than its room; a centred one then sticks out equally above
    // and below.
    const double free = height - this->height();
    double y = 0;
    if (m_object.alignment & Qt::AlignVCenter)
        y = free / 2;
    else if (m_object.alignment & Qt::AlignBottom)
        y = free;
    painter.save();
    painter.setPen(m_object.colour);
    if (!m_object.wordWrap && !m_object.growsWide)
        painter.setClipRect(QRectF(0, 0, m_size.width(), height), Qt::IntersectClip);
    // Moved before scaling, so that the gaps are not squeezed with the letters.
    painter.translate(sideGap, topGap + y);
    painter.scale(m_letterWidth * m_letterHeight / fine, m_letterHeight / fine);
    for (int line = 0; line < m_lineCount; ++line)
        m_layout.lineAt(line).draw(&painter, {});
    painter.restore();
}
