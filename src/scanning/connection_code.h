#pragma once

#include <QBitArray>
#include <QRectF>
#include <QString>
#include <QStringList>

class QPainter;

/// What the phone's app reads from the QR code: where to connect.
QString connectionText(const QString &port, const QString &computerName, const QString &address);

/// The computer's IPv4 addresses.
QStringList ListLocalIPv4();
/// The one that a phone most likely reaches: in the home or office network.
QString likelyAddress(const QStringList &addresses);

/// A QR code with its white margin, module by module.
struct QrCode {
    int size = 0; ///< modules on each side
    QBitArray modules;
};
QrCode MakeQR(const QString &text);

/// Draws it as a square in the middle of the area.
void PaintQRMatrix(QPainter &painter, const QRect &area, const QrCode &code);
