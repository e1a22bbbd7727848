#pragma once

#include <QImage>
#include <QPainterPath>
#include <QString>

#include <optional>

class QPainter;
struct ReportObject;

/// What an object shows on one label.
struct ObjectContent {
    QString text = {};                  ///< of a text or barcode, with its variables answered
    std::optional<QString> symbol = {}; ///< takes the place of a picture
    QImage picture = {};
};

/// Draws an object in its place. The painter's unit is a millimetre, its origin the band's corner.
void paintObject(QPainter &painter, const ReportObject &object, const ObjectContent &content);

/// The line that a shape is drawn with.
QPainterPath outlineOf(const ReportObject &shape, const QRectF &place);

/// How high a text gets that may grow.
double grownHeight(const ReportObject &object, const QString &text);

/// Whether all of a text object's text can be seen on the label.
bool fitsItsPlace(const ReportObject &object, const QString &text);

/// The family itself, or one whose letters are as wide where it is missing.
QString printedFamily(const QString &family);
