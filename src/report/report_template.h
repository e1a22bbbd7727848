#pragma once

#include <QByteArray>
#include <QColor>
#include <QFont>
#include <QList>
#include <QRectF>
#include <QString>

#include <optional>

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
    int rotation = 0; ///< degrees, counter-clockwise: 0, 90, 180 or 270

    int frame = 0; ///< a sum of sides
    double frameWidth = 0.25;

    QByteArray picture; ///< PNG, JPEG or BMP
    bool stretched = true;
    bool keepsRatio = true;
    bool centred = false;

    QString barcodeType = "bcCodeEAN13";
    bool showsText = true;
    double wideBarRatio = 2;
    double zoom = 1;

    /// Where the file has it, so that all that is not understood here is saved as it was. −1: new.
    int origin = -1;
};

struct ReportBand {
    QString name;
    double top = 0;
    double height = 0;
    bool repeats = false; ///< once for each record; other bands are drawn once a page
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

/// None when this is no template. Scripts in it are data and are never run.
std::optional<ReportTemplate> readTemplate(const QByteArray &file);
std::optional<ReportTemplate> loadTemplate(const QString &fileName);
QByteArray writeTemplate(const ReportTemplate &layout);
/// Whole or not at all.
bool saveTemplate(const ReportTemplate &layout, const QString &fileName);

/// The parts of a text that nothing can answer, such as expressions in the brackets.
QStringList unansweredParts(const QString &text);
