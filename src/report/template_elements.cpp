/*
 * Translates between the elements of a template file and the objects, bands and pages of a report.
 * Two tables link element names with kinds, and the exchange functions pass each attribute through
 * TemplateAttributes, which either reads it or writes it. Where a value has no plain one-to-one
 * attribute, such as a font, a place or a barcode's text, a helper first reads what the file means
 * now and writes only if the report differs. The kind of an object, and whether a band repeats,
 * must be set before exchange, because they decide which attributes are visited.
 */
#include "template_elements.h"

#include "template_picture.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace
{
using Kind = ReportObject::Kind;
using Where = ReportBand::Where;

// Several names may share a kind. Reading accepts each of them, while elementName returns the
// first for a kind, so the order matters: Text is written as TfrxMemoView and Symbol as
// TfrxBarcode2DView.
const std::pair<const char *, Kind> objectElements[] = {
    {"TfrxMemoView", Kind::Text},        {"TfrxPictureView", Kind::Picture},
    {"TfrxBarCodeView", Kind::Barcode},  {"TfrxBarcode2DView", Kind::Symbol},
    {"TfrxBarCode2DView", Kind::Symbol}, {"TfrxShapeView", Kind::Shape},
    {"TfrxLineView", Kind::Line},        {"TfrxSysMemoView", Kind::Text},
};

// As above, the first name for a place is the one written: a TfrxGroupHeader read as PageTop would
// be named TfrxPageHeader by elementName.
const std::pair<const char *, Where> bandElements[] = {
    {"TfrxReportTitle", Where::FirstPageTop},
    {"TfrxPageHeader", Where::PageTop},
    {"TfrxHeader", Where::PageTop},
    {"TfrxColumnHeader", Where::PageTop},
    {"TfrxGroupHeader", Where::PageTop},
    {"TfrxReportSummary", Where::End},
    {"TfrxFooter", Where::End},
    {"TfrxGroupFooter", Where::End},
    {"TfrxChild", Where::End},
    {"TfrxDetailData", Where::End},
    {"TfrxPageFooter", Where::PageBottom},
    {"TfrxColumnFooter", Where::PageBottom},
    {"TfrxOverlay", Where::Behind},
};
// Kept out of the table because it sets ReportBand::repeats and has no place of its own.
const char *const dataBand = "TfrxMasterData";

/// Fonts are stored in pixels; whole points are what people chose.
double pointsOfPixels(double pixels)
{
    // The sign of a stored height is ignored. One pixel is 0.75 points.
    const double points = std::abs(pixels) * 0.75;
    const double whole = std::round(points);
    // A whole size is taken only if it leads back to the same pixels. 13 pixels are 9.75 points;
    // 10 points round to 13 pixels, so the answer is 10. 14 pixels are 10.5 points; 11 points
    // would be 15 pixels, so 10.5 stays.
    return std::round(whole / 0.75) == std::abs(pixels) ? whole : points;
}

int pixelsOfPoints(double points)
{
    return int(std::round(points / 0.75));
}

/// A font that an object does not have of its own is that of the band, page or report.
pugi::xml_node fontOwner(pugi::xml_node element)
{
    // Looks at the element itself and at most three of its ancestors.
    for (int depth = 0; element && depth < 4; ++depth, element = element.parent()) {
        // ParentFont="False" makes an element the owner even without font attributes; it then has
        // the default font.
        if (element.attribute("Font.Name") || element.attribute("Font.Height") ||
            QByteArrayView(element.attribute("ParentFont").value()) == "False")
            return element;
    }
    // An empty node has no attributes, so reading from it gives the defaults of Font.
    return {};
}

// The font as the file stores it, with the values that missing attributes stand for. The height is
// in pixels, and the style is a set of bits.
struct Font {
    QString name = "Arial";
    int height = -13;
    int style = 0;
    QColor colour = Qt::black;

    bool operator==(const Font &) const = default;
};

void exchange(TemplateAttributes &attributes, Font &font)
{
    const Font usual;
    attributes.text("Font.Name", font.name, usual.name);
    attributes.integer("Font.Height", font.height, usual.height);
    attributes.integer("Font.Style", font.style, usual.style);
    attributes.colour("Font.Color", font.colour, usual.colour);
}

// Reads the font in force from whichever element owns it, but writes only to the object's own
// element, so a change never reaches the band or page that other objects inherit from.
void exchangeFont(TemplateAttributes &attributes, ReportObject &object)
{
    Font present;
    TemplateAttributes owner(fontOwner(attributes.element()), TemplateAttributes::Way::Read);
    exchange(owner, present);
    if (attributes.reads()) {
        object.fontName = present.name;
        object.fontSize = pointsOfPixels(present.height);
        // The bits are 1 bold, 2 italic, 4 underlined and 8 struck out: a style of 5 is bold and
        // underlined.
        object.bold = present.style & 1;
        object.italic = present.style & 2;
        object.underlined = present.style & 4;
        object.struckOut = present.style & 8;
        object.colour = present.colour;
        return;
    }
    Font font;
    font.name = object.fontName;
    // Heights are written as negative numbers, like the default: 10 points become -13.
    font.height = -pixelsOfPoints(object.fontSize);
    font.style = object.bold | object.italic << 1 | object.underlined << 2 | object.struckOut << 3;
    font.colour = object.colour;
    // An object whose font equals the inherited one goes on inheriting it.
    if (font == present)
        return;
    exchange(attributes, font);
    bool inherits = false;
    // Attributes equal to the defaults may have been left out just now. ParentFont="False" makes
    // fontOwner stop at this element, so that those gaps mean the defaults and not the band's
    // font.
    attributes.flag("ParentFont", inherits, true);
}

// Where the file puts the object now, in our units. It reads even while the caller writes, so that
// exchangePlace has something to compare with.
QRectF presentPlace(TemplateAttributes &attributes)
{
    double left = 0, top = 0, width = 0, height = 0;
    TemplateAttributes present(attributes.element(), TemplateAttributes::Way::Read);
    present.number("Left", left, 0, pixel);
    present.number("Top", top, 0, pixel);
    present.number("Width", width, 0, pixel);
    present.number("Height", height, 0, pixel);
    // An object aligned to the bottom is placed by its band's height and not by its own Top: in a
    // band 100 high, an object 20 high starts at 80. If the band has no height, the usual value
    // top + height leaves Top as it was.
    if (QByteArrayView(attributes.element().attribute("Align").value()) == "baBottom") {
        double bandHeight = 0;
        TemplateAttributes(attributes.element().parent(), TemplateAttributes::Way::Read)
            .number("Height", bandHeight, top + height, pixel);
        top = bandHeight - height;
    }
    // The numbers went through a separate reader, so a bad one has to be reported to the caller's
    // attributes by hand.
    if (!present.areSound())
        attributes.setUnsound();
    return {left, top, width, height};
}

void exchangePlace(TemplateAttributes &attributes, ReportObject &object)
{
    const QRectF present = presentPlace(attributes);
    if (attributes.reads()) {
        object.place = present;
        return;
    }
    // Converting from pixels and back leaves small differences, which must not count as a move.
    constexpr double tolerance = 0.001;
    if (std::abs(present.left() - object.place.left()) < tolerance &&
        std::abs(present.top() - object.place.top()) < tolerance &&
        std::abs(present.width() - object.place.width()) < tolerance &&
        std::abs(present.height() - object.place.height()) < tolerance)
        return;
    double left = object.place.left(), top = object.place.top();
    double width = object.place.width(), height = object.place.height();
    attributes.number("Left", left, 0, pixel);
    attributes.number("Top", top, 0, pixel);
    attributes.number("Width", width, 0, pixel);
    attributes.number("Height", height, 0, pixel);
    QString align = "baNone"; // or the object would be drawn back to its edge
    // With the same word as value and usual value, a missing Align stays missing and only another
    // alignment is replaced.
    attributes.text("Align", align, align);
}

void exchangeText(TemplateAttributes &attributes, ReportObject &object)
{
    // The text may be under one of four names. The first one present, in this order, is used for
    // reading and writing; if there is none, a new text goes to Memo.UTF8W.
    const char *name = "Memo.UTF8W";
    for (const char *other : {"Memo.UTF8", "Memo.Text", "Text"}) {
        if (!attributes.element().attribute(name) && attributes.element().attribute(other))
            name = other;
    }
    if (!attributes.reads()) {
        QString present;
        TemplateAttributes(attributes.element(), TemplateAttributes::Way::Read)
            .text(name, present, {});
        present.replace("\r\n", "\n");
        // One line end after the last line is part of the storage and not of the text:
        // "a\r\nb\r\n" becomes "a\nb".
        if (present.endsWith(u'\n'))
            present.chop(1);
        // Compared in the object's form, so that a difference in line ends alone does not rewrite
        // the attribute.
        if (present == object.text)
            return;
        QString stored = object.text;
        stored.replace("\n", "\r\n");
        attributes.text(name, stored, {});
        return;
    }
    attributes.text(name, object.text, {});
    object.text.replace("\r\n", "\n");
    if (object.text.endsWith(u'\n'))
        object.text.chop(1);
}

/// A barcode has either a fixed text or an expression; here the latter is a text in brackets.
void exchangeBarcodeText(TemplateAttributes &attributes, ReportObject &object)
{
    QString expression, fixed;
    TemplateAttributes present(attributes.element(), TemplateAttributes::Way::Read);
    present.text("Expression", expression, {});
    present.text("Text", fixed, {});
    // An expression wins over a fixed text: the expression <KM> is shown as [<KM>].
    const QString text = expression.isEmpty() ? fixed : "[" + expression + "]";
    if (attributes.reads()) {
        object.text = text;
    } else if (object.text != text) {
        // Only one pair of brackets around the whole text makes an expression. "[A][B]" has a
        // second opening bracket and is stored as a fixed text.
        const bool isExpression = object.text.startsWith(u'[') && object.text.endsWith(u']') &&
                                  object.text.indexOf(u'[', 1) < 0;
        // For a fixed text the expression is emptied, since it would win at the next reading. For
        // an expression, the old Text can stay, as it is then ignored.
        expression = isExpression ? object.text.sliced(1).chopped(1) : QString();
        attributes.text("Expression", expression, {});
        if (!isExpression)
            attributes.text("Text", object.text, {});
    }
}

void exchangePicture(TemplateAttributes &attributes, ReportObject &object)
{
    const QByteArray stored = attributes.element().attribute("Picture.PropData").value();
    // Pictures are compared without their stored headers, so an unchanged picture keeps the header
    // it came with.
    const QByteArray present = pictureFromStored(stored);
    if (attributes.reads()) {
        object.picture = present;
    } else if (object.picture != present) {
        QString text = QString::fromLatin1(pictureToStored(object.picture));
        attributes.text("Picture.PropData", text, {});
    }
}
} // namespace

double savedFontSize(double points)
{
    // 10.2 points are 13.6 pixels, stored as 14, which read back as 10.5 points.
    return pointsOfPixels(pixelsOfPoints(points));
}

std::optional<Kind> objectKind(const char *element)
{
    for (const auto &[name, kind] : objectElements) {
        // The comparison minds upper and lower case, which is why the table has both spellings of
        // the 2D barcode.
        if (QByteArrayView(element) == name)
            return kind;
    }
    return {};
}

const char *elementName(Kind kind)
{
    for (const auto &[name, meaning] : objectElements) {
        if (meaning == kind)
            return name;
    }
    return "";
}

bool isBand(const char *element)
{
    return QByteArrayView(element) == dataBand ||
           std::any_of(std::begin(bandElements), std::end(bandElements),
                       [&](const auto &band) { return QByteArrayView(element) == band.first; });
}

void setBandKind(ReportBand &band, const char *element)
{
    // The repeating band is not in the table, so its place keeps the value it had.
    band.repeats = QByteArrayView(element) == dataBand;
    for (const auto &[name, where] : bandElements) {
        if (QByteArrayView(element) == name)
            band.where = where;
    }
}

QByteArray elementName(const ReportBand &band)
{
    // Asked first, because the place of a repeating band says nothing about its element.
    if (band.repeats)
        return dataBand;
    for (const auto &[name, where] : bandElements) {
        if (where == band.where)
            return name;
    }
    return {};
}

// Visits the attributes common to all objects, then those of the object's kind. The kind itself is
// not exchanged here; callers take it from objectKind.
void exchange(TemplateAttributes &attributes, ReportObject &object)
{
    const ReportObject usual;
    attributes.text("Name", object.name, {});
    exchangePlace(attributes, object);
    attributes.flag("Visible", object.visible, true);
    attributes.flag("Printable", object.printable, true);
    attributes.integer("Rotation", object.rotation, 0);
    attributes.integer("Frame.Typ", object.frame, 0);
    // The usual frame is one pixel wide, which the file writes as 1.
    attributes.number("Frame.Width", object.frameWidth, pixel, pixel);
    attributes.colour("Frame.Color", object.frameColour, Qt::black);
    // The background may be under either name; Color is used unless the element already has
    // Fill.BackColor.
    const bool hasFill = attributes.element().attribute("Fill.BackColor");
    attributes.colour(hasFill ? "Fill.BackColor" : "Color", object.background, {});

    // The file has two attributes for what is one set of flags here, so the halves are exchanged
    // separately and joined again afterwards.
    Qt::Alignment across = object.alignment & Qt::AlignHorizontal_Mask;
    Qt::Alignment down = object.alignment & Qt::AlignVertical_Mask;
    attributes.choice<Qt::Alignment>("HAlign", across, Qt::AlignLeft,
                                     {{"haLeft", Qt::AlignLeft},
                                      {"haRight", Qt::AlignRight},
                                      {"haCenter", Qt::AlignHCenter},
                                      {"haBlock", Qt::AlignJustify}});
    attributes.choice<Qt::Alignment>(
        "VAlign", down, Qt::AlignTop,
        {{"vaTop", Qt::AlignTop}, {"vaCenter", Qt::AlignVCenter}, {"vaBottom", Qt::AlignBottom}});
    object.alignment = across | down;

    switch (object.kind) {
    case Kind::Text:
        exchangeFont(attributes, object);
        exchangeText(attributes, object);
        attributes.flag("WordWrap", object.wordWrap, true);
        attributes.flag("AutoWidth", object.growsWide, false);
        attributes.flag("AllowHTMLTags", object.hasTags, false);
        // Both stretching words mean true, so either one in the file stays when the value is true.
        // Turning false into true puts each matching word in turn, and the last one, smMaxHeight,
        // remains.
        attributes.choice(
            "StretchMode", object.growsHigh, false,
            {{"smDontStretch", false}, {"smActualHeight", true}, {"smMaxHeight", true}});
        break;
    case Kind::Picture:
        exchangePicture(attributes, object);
        attributes.flag("Stretched", object.stretched, true);
        attributes.flag("KeepAspectRatio", object.keepsRatio, true);
        attributes.flag("Center", object.centred, false);
        break;
    case Kind::Barcode:
    case Kind::Symbol: {
        const bool isSymbol = object.kind == Kind::Symbol;
        // AutoSize says the opposite of fitsItsPlace, so it is exchanged through a negated copy
        // that is turned back afterwards.
        bool growsWide = !object.fitsItsPlace;
        exchangeBarcodeText(attributes, object);
        // The usual type depends on the kind, so a missing BarType means different codes for
        // Barcode and Symbol.
        attributes.text("BarType", object.barcodeType,
                        isSymbol ? QString("bcCodePDF417") : QString("bcCode39"));
        attributes.flag("ShowText", object.showsText, true);
        attributes.number("WideBarRatio", object.wideBarRatio, 2);
        attributes.number("Zoom", object.zoom, 1);
        attributes.flag("AutoSize", growsWide, true);
        object.fitsItsPlace = !growsWide;
        break;
    }
    case Kind::Shape:
        attributes.text("Shape", object.shape, usual.shape);
        break;
    case Kind::Line:
        break;
    }
}

void exchange(TemplateAttributes &attributes, ReportBand &band)
{
    attributes.text("Name", band.name, {});
    attributes.number("Height", band.height, 0, pixel);
    attributes.flag("Stretched", band.stretched, false);
    // Columns and row counts are exchanged only for the repeating band.
    if (!band.repeats)
        return;
    attributes.integer("Columns", band.columns, 1);
    attributes.number("ColumnWidth", band.columnWidth, 0, pixel);
    attributes.number("ColumnGap", band.columnGap, 0, pixel);
    // The count is only for bands that no table fills.
    if (!attributes.element().attribute("DataSet") &&
        !attributes.element().attribute("DataSetName"))
        attributes.integer("RowCount", band.fixedCount, 0);
}

void exchange(TemplateAttributes &attributes, ReportPage &page)
{
    // Unlike the lengths of bands and objects, those of a page are stored without conversion from
    // pixels.
    double width = page.paper.width(), height = page.paper.height();
    attributes.number("PaperWidth", width, 210);
    attributes.number("PaperHeight", height, 297);
    page.paper = {width, height};
    if (!attributes.reads()) {
        // A page of 210 by 297 is stored with code 9, any other size with 256. Reading ignores the
        // code and relies on the width and height.
        int code = width == 210 && height == 297 ? 9 : 256;
        if (attributes.element().attribute("PaperSize").as_int() != 9 || code != 9)
            attributes.integer("PaperSize", code, 0);
    }
    attributes.choice("Orientation", page.landscape, false,
                      {{"poPortrait", false}, {"poLandscape", true}});
    attributes.number("LeftMargin", page.left, 0);
    attributes.number("TopMargin", page.top, 0);
    attributes.number("RightMargin", page.right, 0);
    attributes.number("BottomMargin", page.bottom, 0);
    attributes.integer("Columns", page.columns, 1);
    attributes.number("ColumnWidth", page.columnWidth, 0);

    QString text;
    TemplateAttributes(attributes.element(), TemplateAttributes::Way::Read)
        .text("ColumnPositions.Text", text, {});
    QList<double> positions;
    // One position a line. Trimming removes the "\r" that splitting leaves, and blank lines are
    // skipped: "0\r\n52,5\r\n" gives 0 and 52.5.
    for (QString &position : text.split(u'\n'))
        if (position = position.trimmed().replace(u',', u'.'); !position.isEmpty())
            positions << position.toDouble();
    if (attributes.reads()) {
        page.columnPositions = positions;
    } else if (positions != page.columnPositions) {
        // One differing position rewrites the whole list.
        text.clear();
        for (const double position : page.columnPositions)
            text += QString::number(position) + "\r\n";
        attributes.text("ColumnPositions.Text", text, {});
    }
}
