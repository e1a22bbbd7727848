#pragma once

#include <QByteArray>
#include <QColor>
#include <QFont>
#include <QList>
#include <QRectF>
#include <QString>

#include <optional>

/// In millimetres: most lengths in a template file are pixels, 96 to the inch.
constexpr double pixel = 25.4 / 96;

/// One thing on a label: a text, picture, barcode, shape or line. Lengths are millimetres.
struct ReportObject {
    enum class Kind { Text, Picture, Barcode, Symbol, Shape, Line };
    enum Side { Left = 1, Right = 2, Top = 4, Bottom = 8 };

    Kind kind = Kind::Text;
    QString name;
    QRectF place; ///< from the band's corner
    bool visible = true;
    bool printable = true;

    QString text; ///< with variables in square brackets; of a barcode its fixed text
    QString fontName = "Arial";
    double fontSize = 10; ///< points
    bool bold = false;
    bool italic = false;
    bool underlined = false;
    bool struckOut = false;
    QColor colour = Qt::black;
    QColor background; ///< invalid: none
    Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignTop;
    bool wordWrap = true;
    bool growsWide = false; ///< a text as wide as it needs to be, in one line
    bool growsHigh = false; ///< a text as high as it needs to be
    double mostHeight = 0;  ///< up to which it may grow; follows from what stands below it
    bool hasTags = false;   ///< such as <b> in the text
    int rotation = 0;       ///< degrees, counter-clockwise: 0, 90, 180 or 270

    int frame = 0; ///< a sum of sides; a shape has its outline always
    double frameWidth = 0.25;
    QColor frameColour = Qt::black;
    QString shape = "skRectangle"; ///< or skRoundRectangle, skEllipse, skTriangle, skDiamond

    QByteArray picture; ///< PNG, JPEG or BMP
    bool stretched = true;
    bool keepsRatio = true;
    bool centred = false;

    QString barcodeType =
        "bcCodeEAN13"; ///< of a two-dimensional symbol "bcCodeDataMatrix" and so on
    bool showsText = true;
    double wideBarRatio = 2;
    double zoom = 1;           ///< a module is so many 96ths of an inch
    bool fitsItsPlace = false; ///< the bars fill the place, whatever the zoom

    /// Where the file has it, so that all that is not understood here is saved as it was. −1: new.
    int origin = -1;
};

struct ReportBand {
    /// Where a band that does not repeat stands.
    enum class Where {
        PageTop,
        FirstPageTop,
        End, ///< after the last record
        PageBottom,
        Behind, ///< from the corner inside the margins, under everything else
    };

    QString name;
    double top =
        0; ///< on the first page, inside the margins; follows from the bands: arrangeBands()
    double height = 0;
    bool stretched = false; ///< higher where its texts need it; heads and feet of pages never are
    bool repeats = false;   ///< once for each record
    int fixedCount = 0;     ///< above 0 the band repeats so often with the first record instead
    Where where = Where::PageTop;
    int columns = 1;
    double columnWidth = 0;
    double columnGap = 0;
    QList<ReportObject> objects;
    int origin = -1;
};

struct ReportPage {
    QSizeF paper = {58, 40}; ///< as it lies
    bool landscape = false;
    double left = 0, top = 0, right = 0, bottom = 0; ///< margins
    int columns = 1;
    double columnWidth = 0;
    QList<double> columnPositions;
    QList<ReportBand> bands;
    int origin = -1;
};

/// A label or report layout, as the "*.fr3" files keep it.
struct ReportTemplate {
    QList<ReportPage> pages;
    QByteArray source; ///< the file it was read from: unknown parts go back into the next one
};

/// None when this is no template, or a damaged one. Scripts in it are data and are never run.
std::optional<ReportTemplate> readTemplate(const QByteArray &file);
std::optional<ReportTemplate> loadTemplate(const QString &fileName);
QByteArray writeTemplate(const ReportTemplate &layout);
/// Whole or not at all.
bool saveTemplate(const ReportTemplate &layout, const QString &fileName);

/// Bands follow one another without gaps: gives each its top.
void arrangeBands(ReportPage &page);
