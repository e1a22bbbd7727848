/*
 * Answers for the designer's label from record 0 of the source it wraps, whatever record number
 * the caller passes. Answers are kept in one table per kind of question, so redrawing does not ask
 * the source again. Without a record, or when names are wanted, variables read as their names in
 * brackets and isVisible() is true for every object. A new layout drops only the answers about
 * visibility.
 */
#include "report_designer_sample.h"

#include "filled_objects.h"
#include "report_template.h"
#include "report_text.h"

#include <algorithm>

namespace
{
/// Keeps the answer to each question.
template <class Answer, class Ask>
Answer once(QHash<QString, Answer> &known, const QString &name, Ask ask)
{
    // An empty optional is kept too, so a question the source cannot answer is also asked just
    // once.
    const auto found = known.constFind(name);
    return found != known.constEnd() ? *found : *known.insert(name, ask());
}

/// Shown while no codes are loaded.
const QString exampleCode = u"\u00e8010460000000001521ABCDEFGHIJKLM\u001d910000\u001d92"
                            u"ABCDEFGHIJKLMNOPQRSTUVWXYZABCDEFGHIJKLMNOPQ="_qs;
} // namespace

// m_showsNames reads m_hasRecord, so the two must stay declared in this order.
DesignerSample::DesignerSample(ReportSource &records)
    : m_records(records)
    , m_hasRecord(records.count() > 0)
    , m_showsNames(!m_hasRecord)
{
}

QString DesignerSample::recordValue(const QString &variable)
{
    if (!m_hasRecord)
        return {};
    return once(m_values, variable, [&] { return m_records.value(0, variable); })
        .value_or(QString());
}

QStringList DesignerSample::unanswered(const QString &text)
{
    return unansweredParts(text, [this](const QString &name) {
        return once(m_values, name, [&] { return m_records.value(0, name); }).has_value();
    });
}

bool DesignerSample::shows(const ReportObject &object)
{
    // A picture that has a symbol skips the visible and printable flags.
    if (object.kind == ReportObject::Kind::Picture && symbol(0, object.name))
        return isVisible(0, object.name);
    if (!object.visible || !object.printable || !isVisible(0, object.name))
        return false;
    if (object.kind != ReportObject::Kind::Text || object.frame)
        return true;
    const QList<TextPiece> pieces = piecesOfText(object.text);
    return std::any_of(pieces.begin(), pieces.end(), [this](const TextPiece &piece) {
        const bool isVariable = piece.kind == TextPiece::Kind::Variable;
        // value() gives a string in either mode here, so it can be dereferenced. Blanks alone
        // count as nothing to see.
        return !(isVariable ? *value(0, piece.text) : piece.text).trimmed().isEmpty();
    });
}

void DesignerSample::setLayout(const ReportTemplate &layout)
{
    m_records.setLayout(layout);
    m_visibilities.clear(); // they may depend on it
}

std::optional<QString> DesignerSample::value(int, const QString &variable)
{
    return m_showsNames ? "[" + variable + "]" : recordValue(variable);
}

std::optional<QString> DesignerSample::symbol(int, const QString &picture)
{
    if (!m_hasRecord)
        return picture == FilledObjects::symbol ? std::optional(exampleCode) : std::nullopt;
    return once(m_symbols, picture, [&] { return m_records.symbol(0, picture); });
}

std::optional<QString> DesignerSample::barcode(int, const QString &name)
{
    if (!m_hasRecord)
        return {};
    return once(m_barcodes, name, [&] { return m_records.barcode(0, name); });
}

bool DesignerSample::isVisible(int, const QString &name)
{
    // m_showsNames is false only when there is a record, so the source is asked only about a
    // record it has.
    return m_showsNames || once(m_visibilities, name, [&] { return m_records.isVisible(0, name); });
}

QString DesignerSample::code(int)
{
    return m_hasRecord ? m_records.code(0) : QString();
}
