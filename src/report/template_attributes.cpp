/*
 * Works out what an attribute says now, then either hands that to the caller's variable or, when
 * writing, stores the variable if the two differ. An absent attribute counts as the usual value in
 * both directions, so writing a usual value adds nothing to the element. Numbers, lengths and
 * colours pass through presentNumber, which records a bad one in m_sound and carries on with the
 * usual value. Callers therefore ask areSound after the exchange.
 */
#include "template_attributes.h"

#include <QColor>

#include <cmath>
#include <limits>

void TemplateAttributes::put(const char *name, const QByteArray &text)
{
    pugi::xml_attribute attribute = m_element.attribute(name);
    if (!attribute)
        attribute = m_element.append_attribute(name);
    attribute.set_value(text.constData());
}

double TemplateAttributes::presentNumber(const char *name, double usual)
{
    const pugi::xml_attribute attribute = m_element.attribute(name);
    // A decimal comma is accepted: "2,5" becomes 2.5.
    const QByteArray text = QByteArray(attribute.value()).trimmed().replace(',', '.');
    if (text.isEmpty())
        return usual;
    bool isNumber = false;
    const double value = text.toDouble(&isNumber);
    // Far from the largest whole number, so that sums of lengths stay numbers too.
    if (!isNumber || !(std::abs(value) < std::numeric_limits<int>::max())) {
        // The negated comparison also catches NaN, which compares false with everything.
        m_sound = false;
        return usual;
    }
    return value;
}

void TemplateAttributes::flag(const char *name, bool &value, bool usual)
{
    const QByteArray text = QByteArray(m_element.attribute(name).value()).trimmed().toLower();
    // Compared by meaning, so a "1" in the file stays when the value is true.
    const bool present = text.isEmpty() ? usual : text == "true" || text == "1";
    if (reads())
        value = present;
    else if (value != present)
        put(name, value ? "True" : "False");
}

void TemplateAttributes::text(const char *name, QString &value, const QString &usual)
{
    const pugi::xml_attribute attribute = m_element.attribute(name);
    const QString present = attribute ? QString::fromUtf8(attribute.value()) : usual;
    if (reads())
        value = present;
    else if (value != present)
        put(name, value.toUtf8());
}

void TemplateAttributes::integer(const char *name, int &value, int usual)
{
    // The fraction is cut off: "12.7" reads as 12.
    const int present = int(presentNumber(name, usual));
    if (reads())
        value = present;
    else if (value != present)
        put(name, QByteArray::number(value));
}

void TemplateAttributes::number(const char *name, double &value, double usual, double unit)
{
    // The usual value comes in our units, so it is divided first and multiplied back with the
    // rest.
    const double present = presentNumber(name, usual / unit) * unit;
    if (reads())
        value = present;
    else if (std::abs(value - present) > 0.0001)
        put(name, QByteArray::number(value / unit, 'f', 5));
}

// Red is the lowest byte. Anything above the three bytes is one of the system's colours: for a
// report just the paper, or none.
void TemplateAttributes::colour(const char *name, QColor &value, const QColor &usual)
{
    constexpr int none = 0x1FFFFFFF;
    constexpr int window = int(0xFF000005);
    const auto number = [](const QColor &colour) {
        // Pure green is 255 << 8, or 65280.
        return colour.isValid() ? colour.red() | colour.green() << 8 | colour.blue() << 16 : none;
    };
    const int present = int(presentNumber(name, number(usual)));
    if (!reads()) {
        if (number(value) != present)
            put(name, QByteArray::number(number(value)));
        return;
    }
    if (present == window)
        value = Qt::white;
    else if (present & ~0xFFFFFF)
        value = present == none ? QColor() : usual;
    else
        value = QColor(present & 0xFF, present >> 8 & 0xFF, present >> 16 & 0xFF);
}
