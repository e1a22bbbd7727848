/*
 * Draws one report object in millimetres according to its kind, and measures texts by the same
 * rules, so that layout and drawing agree. paintObject() draws shapes and lines straight into
 * their place; other content is drawn in coordinates turned about the middle of the place, with
 * the frame laid over it unturned. mayGrow() and textRoom() decide the room of a text for
 * measuring and drawing alike. printedFamily() finds an installed font and remembers its answer
 * for the rest of the run.
 */
#include "report_painter.h"

#include "barcode.h"
#include "report_template.h"
#include "text_block.h"

#include <QFontDatabase>
#include <QHash>
#include <QPainter>
#include <QPainterPath>

#include <cmath>

namespace
{
void paintPicture(QPainter &painter, const QSizeF &size, const ReportObject &object,
                  const QImage &picture)
{
    if (picture.isNull())
        return;
    // The natural size, in the painter's unit. If stretched with its ratio kept, a picture twice
    // as wide as high becomes 50 x 25 in a place of 50 x 50; without the ratio it fills the place.
    QSizeF target = QSizeF(picture.size()) * pixel;
    if (object.stretched)
        target = object.keepsRatio ? target.scaled(size, Qt::KeepAspectRatio) : size;
    QRectF place(QPointF(), target);
    if (object.centred)
        place.moveCenter(QRectF(QPointF(), size).center());
    painter.save();
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.setRenderHint(QPainter::LosslessImageRendering); // or logos get grey shadows in a PDF
    // A picture in its natural size can be larger than the place. Intersecting keeps a clip that
    // the painter already has.
    if (!object.stretched)
        painter.setClipRect(QRectF(QPointF(), size), Qt::IntersectClip);
    painter.drawImage(place, picture);
    painter.restore();
}

void paintBarcode(QPainter &painter, const QSizeF &size, const ReportObject &object,
                  const QString &text)
{
    const Barcode barcode = encodeBarcode(object.barcodeType, text, object.wideBarRatio);
    if (barcode.isEmpty())
        return;
    // A barcode in its natural width may be wider than the place, and left then turns negative: 60
    // in a place of 50 starts at -5 when centred and at -10 when aligned right. If it fits its
    // place, left comes to 0 for each alignment.
    double width = object.fitsItsPlace ? size.width() : barcode.width() * object.zoom * pixel;
    double left = 0;
    if (object.alignment & Qt::AlignHCenter)
        left = (size.width() - width) / 2;
    else if (object.alignment & Qt::AlignRight)
        left = size.width() - width;
    painter.setFont(printedFamily(object.fontName));
    drawBarcode(painter, QRectF(left, 0, width, size.height()), barcode, object.showsText);
}

void paintShape(QPainter &painter, const QRectF &place, const ReportObject &object)
{
    painter.setPen(
        QPen(object.frameColour, object.frameWidth, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
    // Without a valid background the brush is empty and only the outline shows.
    painter.setBrush(object.background.isValid() ? QBrush(object.background) : QBrush());
    painter.drawPath(outlineOf(object, place));
}

void paintFrame(QPainter &painter, const QRectF &place, const ReportObject &object)
{
    if (!object.frame)
        return;
    // Square caps run half the pen's width past the ends, so that two sides that meet fill their
    // corner; flat ones would leave a notch.
    painter.setPen(QPen(object.frameColour, object.frameWidth, Qt::SolidLine, Qt::SquareCap));
    if (object.frame & ReportObject::Left)
        painter.drawLine(place.topLeft(), place.bottomLeft());
    if (object.frame & ReportObject::Right)
        painter.drawLine(place.topRight(), place.bottomRight());
    if (object.frame & ReportObject::Top)
        painter.drawLine(place.topLeft(), place.topRight());
    if (object.frame & ReportObject::Bottom)
        painter.drawLine(place.bottomLeft(), place.bottomRight());
}
bool mayGrow(const ReportObject &object)
{
    // A mostHeight of zero, or one not above the height in the template, means a fixed height.
    // Turned texts do not grow.
    return object.mostHeight > object.place.height() && object.rotation == 0;
}

/// What its text may take, as the text lies.
QSizeF textRoom(const ReportObject &object)
{
    QSizeF size = object.place.size();
    if (mayGrow(object))
        size.setHeight(object.mostHeight);
    if (object.rotation % 180 != 0)
        size.transpose();
    return size;
}
} // namespace

QString printedFamily(const QString &family)
{
    // The keys are in lower case because the family is lowered for the lookup.
    static const QHash<QString, QStringList> alike = {
        {"arial", {"Liberation Sans", "Arimo", "Nimbus Sans"}},
        {"helvetica", {"Liberation Sans", "Arimo", "Nimbus Sans"}},
        {"arial narrow", {"Liberation Sans Narrow"}},
        {"times new roman", {"Liberation Serif", "Tinos", "Nimbus Roman"}},
        {"courier new", {"Liberation Mono", "Cousine", "Nimbus Mono PS"}},
        {"calibri", {"Carlito"}},
        {"cambria", {"Caladea"}},
        {"tahoma", {"DejaVu Sans Condensed"}},
        {"verdana", {"DejaVu Sans"}},
    };
    static QHash<QString, QString> found; // looking among the fonts takes longer than printing
    // A family not met before gets an empty entry here, which marks it as still to be looked for.
    // The reference fills that entry below.
    QString &printed = found[family];
    if (!printed.isEmpty())
        return printed;
    // The family itself comes first, so a substitute is taken only where it is missing. If none is
    // installed, the name is returned unchanged and Qt picks a font.
    const QStringList candidates = QStringList(family) + alike.value(family.toLower());
    const auto there = std::find_if(candidates.begin(), candidates.end(), [](const QString &name) {
        return QFontDatabase::hasFamily(name);
    });
    return printed = there == candidates.end() ? family : *there;
}

double grownHeight(const ReportObject &object, const QString &text)
{
    if (!mayGrow(object))
        return object.place.height();
    // Never less than in the template, so a short text does not shrink its object.
    return qMax(object.place.height(), TextBlock(object, text, textRoom(object)).height());
}

bool fitsItsPlace(const ReportObject &object, const QString &text)
{
    // A text that may grow is judged by its mostHeight, not by its height in the template.
    return TextBlock(object, text, textRoom(object)).isWhole();
}

QPainterPath outlineOf(const ReportObject &shape, const QRectF &place)
{
    const QPointF middle = place.center();
    QPainterPath outline;
    if (shape.shape == "skEllipse") {
        outline.addEllipse(place);
    } else if (shape.shape == "skRoundRectangle") {
        // A tenth of the shorter side: 2 for a place of 30 x 20.
        const double radius = qMin(place.width(), place.height()) / 10;
        outline.addRoundedRect(place, radius, radius);
    } else if (shape.shape == "skTriangle") {
        outline.addPolygon(
            QPolygonF({{middle.x(), place.top()}, place.bottomRight(), place.bottomLeft()}));
        // addPolygon() leaves the path open; closing it gives the last corner a mitred join like
        // the others instead of two flat ends.
        outline.closeSubpath();
    } else if (shape.shape == "skDiamond") {
        outline.addPolygon(QPolygonF({{middle.x(), place.top()},
                                      {place.right(), middle.y()},
                                      {middle.x(), place.bottom()},
                                      {place.left(), middle.y()}}));
        outline.closeSubpath();
    } else if (shape.shape == "skDiagonal1") {
        outline.moveTo(place.bottomLeft());
        outline.lineTo(place.topRight());
    } else if (shape.shape == "skDiagonal2") {
        outline.moveTo(place.topLeft());
        outline.lineTo(place.bottomRight());
    } else {
        // Any name not listed above is drawn as a rectangle.
        outline.addRect(place);
    }
    return outline;
}

void paintObject(QPainter &painter, const ReportObject &object, const ObjectContent &content)
{
    using Kind = ReportObject::Kind;
    // A copy, because a growing text makes the place higher for this label while the object stays
    // as the template has it.
    QRectF place = object.place;
    std::optional<TextBlock> text;
    if (object.kind == Kind::Text)
        text.emplace(object, content.text, textRoom(object));
    // The background, the middle for turning and the frame all use this height, so it must be
    // settled before they are drawn.
    if (text && mayGrow(object))
        place.setHeight(qMax(place.height(), text->height()));
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Shapes fill themselves with their own brush, so they leave before the background is painted.
    // Their rotation is not applied, nor that of lines.
    if (object.kind == Kind::Shape) {
        paintShape(painter, place, object);
        painter.restore();
        return;
    }
    if (object.kind == Kind::Line) {
        painter.setPen(QPen(object.frameColour, object.frameWidth, Qt::SolidLine, Qt::SquareCap));
        // A line is the diagonal of its place, so a place without height gives a level line and
        // one without width an upright one.
        painter.drawLine(place.topLeft(), place.bottomRight());
        painter.restore();
        return;
    }
    if (object.background.isValid())
        painter.fillRect(place, object.background);

    painter.save();
    QSizeF size = place.size();
    // Turns about the middle of the place. QPainter turns clockwise for positive angles, hence the
    // minus for a rotation counted the other way. The origin then moves to the corner of the
    // turned content: a place of 40 x 10 turned by 90 holds content of 10 x 40 that starts at (-5,
    // -20).
    painter.translate(place.center());
    painter.rotate(-object.rotation);
    if (object.rotation % 180 != 0)
        size.transpose();
    painter.translate(-size.width() / 2, -size.height() / 2);
    if (text)
        text->draw(painter, size.height());
    else if (object.kind == Kind::Barcode)
        paintBarcode(painter, size, object, content.text);
    else if (object.kind == Kind::Symbol)
        drawSymbol(painter, QRectF(QPointF(), size),
                   encodeSymbol(object.barcodeType, content.text));
    else if (content.symbol)
        drawSymbol(painter, QRectF(QPointF(), size),
                   encodeSymbol("bcCodeDataMatrix", *content.symbol));
    else
        paintPicture(painter, size, object, content.picture);
    // Ends the turn, so that the frame's sides keep to the place on the page.
    painter.restore();
    paintFrame(painter, place, object);
    painter.restore();
}
