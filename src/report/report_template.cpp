/*
 * Reads label layouts from XML and writes them back with what it does not understand still in
 * place. Reader turns pages, bands and objects into plain structures and gives each an origin, the
 * offset of its element in the parsed text. Writer parses the kept source again, finds elements by
 * those offsets, then updates, moves, copies or adds them and removes those that no part claims.
 * Both go through parse(), because offsets agree only when the text is decoded the same way. A
 * file beyond the limits is refused whole, not read in part.
 */
#include "report_template.h"

#include "template_elements.h"
#include "text.h"
#include "whole_file.h"

#include <QFile>
#include <QHash>

#include <pugixml.hpp>

#include <algorithm>
#include <cmath>
#include <sstream>

namespace
{
constexpr qint64 largestFile = 64 << 20;
constexpr int mostObjects = 10000;
constexpr int mostBands = 500;
constexpr int mostRepeats = 10000;      // of bands that no table fills, all together
constexpr double longestLength = 10000; // mm

/// Line ends inside attributes stay, as scripts have them; so do comments.
constexpr unsigned parsing = (pugi::parse_full & ~unsigned(pugi::parse_wconv_attribute));

/// Each level is indented when the file is written: without end that fills the memory.
class DepthCheck : public pugi::xml_tree_walker
{
    // Returning false ends the walk and makes traverse() fail, and parse() with it. The root
    // element has depth 0, so depths 0 to 99 pass and an element at depth 100 is refused.
    bool for_each(pugi::xml_node &) override
    {
        constexpr int deepest = 100;
        return depth() < deepest;
    }
};

/// The file as UTF-8, which the numbering of its elements counts in.
bool parse(const QByteArray &file, pugi::xml_document &document)
{
    if (file.isEmpty() || file.size() > largestFile)
        return false;
    // A byte order mark of UTF-16 leaves the decoding to pugixml. Other bytes that are not valid
    // UTF-8 are taken as Windows-1251 and converted first, so the parser gets UTF-8 in either
    // case.
    const bool isWide = file.startsWith("\xff\xfe") || file.startsWith("\xfe\xff");
    const bool isUtf8 = isWide || fromUtf8(file);
    const QByteArray text = isUtf8 ? file : fromWindows1251(file).toUtf8();
    DepthCheck depth;
    return document.load_buffer(text.constData(), size_t(text.size()), parsing,
                                isWide ? pugi::encoding_auto : pugi::encoding_utf8) &&
           document.child("TfrxReport") && document.traverse(depth);
}

int originOf(pugi::xml_node element)
{
    // Offsets grow in document order, so an element's children have larger ones than the element
    // itself. removeUnused() relies on this.
    return int(element.offset_debug());
}

bool isLength(double value)
{
    // NaN fails both comparisons and is refused too.
    return value >= 0 && value <= longestLength;
}

bool isPossible(const ReportObject &object)
{
    const QRectF place = object.place;
    // Positions and sizes may be negative, so their absolute values are what is bounded.
    return std::max({std::abs(place.left()), std::abs(place.top()), std::abs(place.width()),
                     std::abs(place.height())}) <= longestLength &&
           object.fontSize <= longestLength && isLength(object.frameWidth) && object.zoom > 0 &&
           object.zoom <= 100 && object.wideBarRatio >= 1 && object.wideBarRatio <= 10;
}

bool isPossible(const ReportBand &band)
{
    // There is no lower bound for columns here, because Reader::band() has already raised them to
    // at least 1.
    return isLength(band.height) && isLength(band.columnWidth) && isLength(band.columnGap) &&
           band.columns <= 1000 &&
           std::all_of(band.objects.begin(), band.objects.end(),
                       [](const ReportObject &object) { return isPossible(object); });
}

bool isPossible(const ReportPage &page)
{
    return page.paper.width() >= 1 && page.paper.height() >= 1 && isLength(page.paper.width()) &&
           isLength(page.paper.height()) && isLength(page.left) && isLength(page.top) &&
           isLength(page.right) && isLength(page.bottom) && isLength(page.columnWidth) &&
           page.columns <= 1000 &&
           std::all_of(page.columnPositions.begin(), page.columnPositions.end(), isLength) &&
           std::all_of(page.bands.begin(), page.bands.end(),
                       [](const ReportBand &band) { return isPossible(band); });
}

/// Takes the elements as far as they can be read.
class Reader
{
public:
    // One bad page loses the whole template. The counters run over all pages and are not reset, so
    // each file needs a Reader of its own.
    std::optional<ReportTemplate> read(const QByteArray &file)
    {
        pugi::xml_document document;
        if (!parse(file, document))
            return {};
        ReportTemplate layout;
        layout.source = file;
        for (const pugi::xml_node element :
             document.child("TfrxReport").children("TfrxReportPage")) {
            layout.pages << page(element);
            // Counting stops taking parts once a limit is passed but leaves the counter above it,
            // which is how the excess is noticed here. Lengths are checked before arrangeBands()
            // works with them.
            if (!m_isSound || m_objects > mostObjects || m_bands > mostBands ||
                m_repeats > mostRepeats || !isPossible(layout.pages.last()))
                return {};
            arrangeBands(layout.pages.last());
        }
        if (layout.pages.isEmpty())
            return {};
        return layout;
    }

private:
    template <class Part>
    void take(pugi::xml_node element, Part &part)
    {
        // Writer::put() calls the same exchange() with Way::Write, so one description of the
        // attributes serves both directions. A single unsound element spoils m_isSound for good.
        TemplateAttributes attributes(element, TemplateAttributes::Way::Read);
        exchange(attributes, part);
        part.origin = originOf(element);
        m_isSound = m_isSound && attributes.areSound();
    }

    ReportPage page(pugi::xml_node element)
    {
        ReportPage page;
        take(element, page);
        page.columns = qMax(1, page.columns);
        // Objects directly on the page get a band that has no element of its own. It borrows the
        // page's origin, and Writer::write() knows it by that and puts its objects back under the
        // page.
        ReportBand behind; // what stands on the page itself
        behind.where = ReportBand::Where::Behind;
        behind.height = page.paper.height();
        behind.origin = page.origin;
        behind.objects = objects(element);
        if (!behind.objects.isEmpty())
            page.bands << behind;
        for (const pugi::xml_node child : element.children()) {
            // Elements that are not bands are not counted. Bands past the limit are skipped
            // unread, and read() then refuses the file.
            if (!isBand(child.name()) || ++m_bands > mostBands)
                continue;
            page.bands << band(child);
            // The sum is 64 bits wide: 500 bands of 2147483647 repeats make about 10^12, too much
            // for an int. A negative count adds nothing, so it cannot make room for others.
            m_repeats += qMax(0, page.bands.last().fixedCount);
        }
        return page;
    }

    ReportBand band(pugi::xml_node element)
    {
        ReportBand band;
        // The element's name settles whether the band repeats and where it stands; its attributes
        // are read after that.
        setBandKind(band, element.name());
        take(element, band);
        band.columns = qMax(1, band.columns);
        band.objects = objects(element);
        return band;
    }

    QList<ReportObject> objects(pugi::xml_node parent)
    {
        QList<ReportObject> objects;
        for (const pugi::xml_node element : parent.children()) {
            // Direct children alone are looked at. An element of unknown kind is passed over here
            // and lives on in the layout's source.
            const auto kind = objectKind(element.name());
            if (!kind || ++m_objects > mostObjects)
                continue;
            ReportObject object;
            object.kind = *kind;
            take(element, object);
            objects << object;
        }
        return objects;
    }

    bool m_isSound = true;
    int m_objects = 0;
    int m_bands = 0;
    qint64 m_repeats = 0;
};

// The starting point when a layout has no readable source, as a new one with empty source has not.
// It holds no report page, so Writer finds nothing to reuse or remove in it.
const char *const emptyReport =
    "<?xml version=\"1.0\" encoding=\"utf-8\" standalone=\"no\"?>\n"
    "<TfrxReport ScriptLanguage=\"PascalScript\" "
    "ScriptText.Text=\"begin&#13;&#10;&#13;&#10;end.\">"
    "<Datasets><item DataSet=\"frxUserDataSet1\" DataSetName=\"frxUserDataSet1\"/></Datasets>"
    "<Variables/><Style/>"
    "<TfrxDataPage Name=\"Data\" Height=\"1000\" Left=\"0\" Top=\"0\" Width=\"1000\"/>"
    "</TfrxReport>";

/// The older program writes special characters in attributes as numbers, and its reader takes the
/// first ">" for the end of an element.
QByteArray withNumberedCharacters(const QByteArray &text)
{
    // A ">" is caught both bare and as an entity. For example, the value "1&lt;2" becomes
    // "1&#60;2".
    static const std::pair<QByteArrayView, QByteArrayView> numbers[] = {{">", "&#62;"},
                                                                        {"&lt;", "&#60;"},
                                                                        {"&gt;", "&#62;"},
                                                                        {"&amp;", "&#38;"},
                                                                        {"&quot;", "&#34;"}};
    QByteArray result;
    result.reserve(text.size());
    // The scan keeps two states: between "<" and ">", and between double quotes inside that.
    // Quotes in text outside an element change nothing.
    bool isElement = false;
    bool isValue = false;
    for (qsizetype i = 0; i < text.size();) {
        const QByteArrayView rest = QByteArrayView(text).sliced(i);
        qsizetype length = 1;
        QByteArrayView written;
        if (!isElement && rest.startsWith("<!")) { // a comment may hold anything
            const QByteArrayView end = rest.startsWith("<!--") ? "-->" : "]]>";
            // A comment is copied through its end, so quotes and brackets in it cannot upset the
            // states. In "<!-- a -->" the end is found at 7, which gives 7 + 3 = 10 bytes. Without
            // an end, three bytes are passed.
            length = qMax<qsizetype>(rest.indexOf(end), 0) + end.size();
        } else if (isValue) {
            for (const auto &[character, number] : numbers) {
                if (rest.startsWith(character)) {
                    length = character.size();
                    written = number;
                    break;
                }
            }
        }
        // Replaced entities are longer than one byte and leave the states alone. A bare ">" inside
        // a value is one byte long, but isValue keeps it from closing the element.
        if (length == 1 && rest.front() == '"' && isElement)
            isValue = !isValue;
        else if (length == 1 && !isValue && (rest.front() == '<' || rest.front() == '>'))
            isElement = rest.front() == '<';
        // The length may run past the end of the text when a comment is cut short, hence the
        // qMin().
        result += written.isEmpty() ? rest.first(qMin(length, rest.size())) : written;
        i += length;
    }
    return result;
}

/// Brings a file to the state of a layout, touching nothing else in it.
class Writer
{
public:
    // The order matters: elements are collected before any is added or moved, and unused ones go
    // last, when every part has claimed its own. Characters are numbered in the saved text,
    // because pugixml would escape the "&" of a number set as a value.
    QByteArray write(const ReportTemplate &layout)
    {
        if (!parse(layout.source, m_document))
            m_document.load_string(emptyReport, parsing);
        const pugi::xml_node root = m_document.child("TfrxReport");
        collect(root);
        for (const ReportPage &page : layout.pages)
            write(page, root);
        removeUnused();

        // Everything is written in UTF-8 now, whatever the file was in.
        for (pugi::xml_node node : m_document.children()) {
            if (node.type() == pugi::node_declaration && node.attribute("encoding"))
                node.attribute("encoding").set_value("utf-8");
        }
        std::ostringstream text;
        m_document.save(text, "  ", pugi::format_indent, pugi::encoding_utf8);
        return withNumberedCharacters(QByteArray::fromStdString(text.str()));
    }

private:
    void collect(pugi::xml_node root)
    {
        // Gathers the same pages, bands and objects that Reader takes. What is not gathered, such
        // as a data page, is not a candidate for removal.
        for (const pugi::xml_node page : root.children("TfrxReportPage")) {
            m_known.insert(originOf(page), page);
            for (const pugi::xml_node child : page.children()) {
                if (objectKind(child.name()))
                    m_known.insert(originOf(child), child);
                if (!isBand(child.name()))
                    continue;
                m_known.insert(originOf(child), child);
                for (const pugi::xml_node object : child.children()) {
                    if (objectKind(object.name()))
                        m_known.insert(originOf(object), object);
                }
            }
        }
    }

    /// The part's element in its place among its brothers: after `previous`, or where it is.
    template <class Part>
    pugi::xml_node element(const Part &part, const QByteArray &name, pugi::xml_node parent,
                           pugi::xml_node &previous)
    {
        // A new part has origin −1, which is not in m_known, and gets a null node.
        pugi::xml_node element = m_known.value(part.origin);
        // An element under a different name still serves if that name means the same kind, so its
        // other attributes are kept.
        if (element && name != element.name() && !sameKind(part, element))
            element = {};
        // Two parts share an origin when one was duplicated in the layout. The first takes the
        // element itself, the next a copy with the attributes that are not understood here.
        const bool isCopy = element && m_used.contains(part.origin);
        if (isCopy)
            element = copied(element, parent, previous);
        else if (!element)
            element = previous ? parent.insert_child_after(name.constData(), previous)
                               : parent.append_child(name.constData());
        else if (element.parent() != parent || (previous && !isBehind(element, previous)))
            element = previous ? parent.insert_move_after(element, previous)
                               : parent.append_move(element);
        if (!isCopy && part.origin >= 0)
            m_used.insert(part.origin, true);
        previous = element;
        return element;
    }

    /// Without what the layout names one by one.
    static pugi::xml_node copied(pugi::xml_node element, pugi::xml_node parent,
                                 pugi::xml_node previous)
    {
        pugi::xml_node copy =
            previous ? parent.insert_copy_after(element, previous) : parent.append_copy(element);
        for (pugi::xml_node child = copy.first_child(); child;) {
            // The next sibling is fetched first, because a removed node no longer leads to it.
            const pugi::xml_node next = child.next_sibling();
            if (isBand(child.name()) || objectKind(child.name()))
                copy.remove_child(child);
            child = next;
        }
        return copy;
    }

    static bool sameKind(const ReportObject &object, pugi::xml_node element)
    {
        return objectKind(element.name()) == object.kind;
    }
    static bool sameKind(const ReportBand &band, pugi::xml_node element)
    {
        // The name is turned into a band's properties as in reading, and those are compared, since
        // several names may give the same ones.
        ReportBand present;
        setBandKind(present, element.name());
        return isBand(element.name()) && present.repeats == band.repeats &&
               present.where == band.where;
    }
    static bool sameKind(const ReportPage &, pugi::xml_node) { return true; }

    static bool isBehind(pugi::xml_node element, pugi::xml_node other)
    {
        // Walks forward from `other`; reaching the end gives a null node, and so false.
        while (other && other != element)
            other = other.next_sibling();
        return bool(other);
    }

    template <class Part>
    static void put(const Part &part, pugi::xml_node element)
    {
        TemplateAttributes attributes(element, TemplateAttributes::Way::Write);
        // exchange() takes a part it may change, as reading needs, so a constant one is copied
        // first.
        Part copy = part;
        exchange(attributes, copy);
    }

    void write(const ReportPage &page, pugi::xml_node root)
    {
        const pugi::xml_node target = element(page, "TfrxReportPage", root, m_lastPage);
        put(page, target);
        pugi::xml_node last;
        for (const ReportBand &band : page.bands) {
            // This is the band that Reader::page() made up for objects on the page itself. One
            // with another origin is written as an element like the rest.
            if (band.where == ReportBand::Where::Behind && band.origin == page.origin &&
                !band.repeats) {
                writeObjects(band, target);
                continue;
            }
            const pugi::xml_node bandElement = element(band, elementName(band), target, last);
            // A repeating band without a fixed count needs a data source. One that already names
            // its own keeps it; otherwise it gets the set declared in emptyReport.
            if (band.repeats && band.fixedCount == 0 && !bandElement.attribute("DataSet") &&
                !bandElement.attribute("DataSetName")) {
                // A pugixml node is a handle, so this copy changes the same element.
                pugi::xml_node changed = bandElement;
                changed.append_attribute("DataSet") = "frxUserDataSet1";
                changed.append_attribute("DataSetName") = "frxUserDataSet1";
            }
            put(band, bandElement);
            writeObjects(band, bandElement);
        }
    }

    void writeObjects(const ReportBand &band, pugi::xml_node parent)
    {
        // Starts null for each band: its first object stays where it is if it is already under
        // this parent, and is appended otherwise.
        pugi::xml_node last;
        for (const ReportObject &object : band.objects)
            put(object, element(object, elementName(object.kind), parent, last));
    }

    void removeUnused()
    {
        // Objects before their bands, or a removed band would take them along.
        QList<int> unused;
        for (auto known = m_known.constBegin(); known != m_known.constEnd(); ++known) {
            if (!m_used.contains(known.key()))
                unused << known.key();
        }
        // Descending offsets put children first: with a band at 200 and its object at 260, the
        // object goes first and its handle is still valid.
        std::sort(unused.begin(), unused.end(), std::greater<>());
        for (const int origin : std::as_const(unused)) {
            pugi::xml_node element = m_known.value(origin);
            element.parent().remove_child(element);
        }
    }

    pugi::xml_document m_document;
    QHash<int, pugi::xml_node> m_known; ///< all that a layout speaks of, by origin
    // Origins already claimed by a part; the keys matter, not the values.
    QHash<int, bool> m_used;
    // Kept between calls of write(), so that pages follow one another in the layout's order.
    pugi::xml_node m_lastPage;
};
} // namespace

std::optional<ReportTemplate> readTemplate(const QByteArray &file)
{
    return Reader().read(file);
}

std::optional<ReportTemplate> loadTemplate(const QString &fileName)
{
    QFile file(fileName);
    // The size is checked before reading, so a huge file is not brought into memory just to be
    // refused.
    if (!file.open(QIODevice::ReadOnly) || file.size() > largestFile)
        return {};
    return readTemplate(file.readAll());
}

QByteArray writeTemplate(const ReportTemplate &layout)
{
    // The layout stays as it was: its origins still belong to its source, not to the bytes
    // returned here. Whoever takes these as the new source must read the template again.
    return Writer().write(layout);
}

bool saveTemplate(const ReportTemplate &layout, const QString &fileName)
{
    // The text is complete before writeWholeFile() is called.
    return writeWholeFile(fileName, writeTemplate(layout));
}
