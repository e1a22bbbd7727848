#include "report_painter.h"

#include "barcode.h"
#include "report_template.h"

#include <QFontDatabase>
#include <QHash>
#include <QPainter>
#include <QPainterPath>
#include <QTextLayout>

#include <cmath>

namespace
{
/// Texts are laid out in these parts of a millimetre, with unhinted letters: lines break at the
/// same words on every screen and printer.
constexpr double fine = 100;
constexpr double sideGap = 2 * pixel;
constexpr double topGap = pixel;

QFont fontOf(const ReportObject &object)
{
    QFont font(printedFamily(object.fontName));
    font.setPixelSize(qMax(1, int(std::round(object.fontSize * 25.4 / 72 * fine))));
    font.setBold(object.bold);
    font.setItalic(object.italic);
    font.setUnderline(object.underlined);
    font.setStrikeOut(object.struckOut);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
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
        if (lineCount > 0 && y + line.height() * 0.8 > height)
            break;
        y += line.height();
        ++lineCount;
    }
    layout.endLayout();
    return y;
}

/// Whether the lines show the whole text, and no word had to be cut in two.
bool isComplete(const QTextLayout &layout, int lineCount)
{
    const QString text = layout.text();
    for (int i = 0; i < lineCount; ++i) {
        const QTextLine line = layout.lineAt(i);
        const int end = line.textStart() + line.textLength();
        if (line.naturalTextWidth() > line.width())
            return false;
        if (end < text.size() &&
            (i == lineCount - 1 || !(text.at(end - 1).isSpace() || text.at(end - 1) == u'-')))
            return false;
    }
    return true;
}

void paintText(QPainter &painter, const QSizeF &size, const ReportObject &object, QString text)
{
    if (text.isEmpty())
        return;
    double width = qMax(0.1, size.width() - 2 * sideGap) * fine;
    const double height = qMax(0.1, size.height() - 2 * topGap) * fine;
    const Qt::Alignment across = object.alignment & Qt::AlignHorizontal_Mask;
    QTextOption option(across);
    option.setWrapMode(object.wordWrap && !object.growsWide
                           ? QTextOption::WrapAtWordBoundaryOrAnywhere
                           : QTextOption::ManualWrap);
    QTextLayout layout(text.replace(u'\n', QChar::LineSeparator), fontOf(object));
    layout.setTextOption(option);
    layout.setCacheEnabled(true);
    int lineCount = 0;
    double textHeight = breakLines(layout, width, height, lineCount);

    // What does not fit would vanish, such as the end of a code: rather make the letters narrower,
    // as long as they can be read.
    double narrower = 1;
    while (!object.growsWide && narrower > 0.65 && !isComplete(layout, lineCount)) {
        narrower -= 0.05;
        textHeight = breakLines(layout, width / narrower, height, lineCount);
    }

    double y = 0;
    if (object.alignment & Qt::AlignVCenter)
        y = (height - textHeight) / 2;
    else if (object.alignment & Qt::AlignBottom)
        y = height - textHeight;
    painter.save();
    painter.setPen(object.colour);
    if (!object.wordWrap && !object.growsWide)
        painter.setClipRect(QRectF(QPointF(), size), Qt::IntersectClip);
    painter.translate(sideGap, topGap);
    painter.scale(narrower / fine, 1 / fine);
    for (int line = 0; line < lineCount; ++line)
        layout.lineAt(line).draw(&painter, {0, y});
    painter.restore();
}

void paintPicture(QPainter &painter, const QSizeF &size, const ReportObject &object,
                  const QImage &picture)
{
    if (picture.isNull())
        return;
    QSizeF target = QSizeF(picture.size()) * pixel;
    if (object.stretched)
        target = object.keepsRatio ? target.scaled(size, Qt::KeepAspectRatio) : size;
    QRectF place(QPointF(), target);
    if (object.centred)
        place.moveCenter(QRectF(QPointF(), size).center());
    painter.save();
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.setRenderHint(QPainter::LosslessImageRendering); // or logos get grey shadows in a PDF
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
    painter.setBrush(object.background.isValid() ? QBrush(object.background) : QBrush());
    const QPointF middle = place.center();
    if (object.shape == "skEllipse")
        painter.drawEllipse(place);
    else if (object.shape == "skRoundRectangle")
        painter.drawRoundedRect(place, qMin(place.width(), place.height()) / 10,
                                qMin(place.width(), place.height()) / 10);
    else if (object.shape == "skTriangle")
        painter.drawPolygon(
            QPolygonF({{middle.x(), place.top()}, place.bottomRight(), place.bottomLeft()}));
    else if (object.shape == "skDiamond")
        painter.drawPolygon(QPolygonF({{middle.x(), place.top()},
                                       {place.right(), middle.y()},
                                       {middle.x(), place.bottom()},
                                       {place.left(), middle.y()}}));
    else if (object.shape == "skDiagonal1")
        painter.drawLine(place.bottomLeft(), place.topRight());
    else if (object.shape == "skDiagonal2")
        painter.drawLine(place.topLeft(), place.bottomRight());
    else
        painter.drawRect(place);
}

void paintFrame(QPainter &painter, const QRectF &place, const ReportObject &object)
{
    if (!object.frame)
        return;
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
} // namespace

QString printedFamily(const QString &family)
{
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
    QString &printed = found[family];
    if (!printed.isEmpty())
        return printed;
    const QStringList candidates = QStringList(family) + alike.value(family.toLower());
    const auto there = std::find_if(candidates.begin(), candidates.end(), [](const QString &name) {
        return QFontDatabase::hasFamily(name);
    });
    return printed = there == candidates.end() ? family : *there;
}

void paintObject(QPainter &painter, const ReportObject &object, const ObjectContent &content)
{
    using Kind = ReportObject::Kind;
    const QRectF place = object.place;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    if (object.kind == Kind::Shape) {
        paintShape(painter, place, object);
        painter.restore();
        return;
    }
    if (object.kind == Kind::Line) {
        painter.setPen(QPen(object.frameColour, object.frameWidth, Qt::SolidLine, Qt::SquareCap));
        painter.drawLine(place.topLeft(), place.bottomRight());
        painter.restore();
        return;
    }
    if (object.background.isValid())
        painter.fillRect(place, object.background);

    painter.save();
    QSizeF size = place.size();
    painter.translate(place.center());
    painter.rotate(-object.rotation);
    if (object.rotation % 180 != 0)
        size.transpose();
    painter.translate(-size.width() / 2, -size.height() / 2);
    if (object.kind == Kind::Text)
        paintText(painter, size, object, content.text);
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
    painter.restore();
    paintFrame(painter, place, object);
    painter.restore();
}
