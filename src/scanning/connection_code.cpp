#include "connection_code.h"

#include <QImage>
#include <QNetworkInterface>
#include <QPainter>
#include <QRegularExpression>

#include <ZXing/BarcodeFormat.h>
#include <ZXing/BitMatrix.h>
#include <ZXing/CharacterSet.h>
#include <ZXing/MultiFormatWriter.h>

#include <algorithm>

QString connectionText(const QString &port, const QString &computerName, const QString &address)
{
    return "_ACS_CFG_ " + port + "," + computerName.toLower() + "," + address;
}

QStringList ListLocalIPv4()
{
    QStringList addresses;
    for (const QNetworkInterface &network : QNetworkInterface::allInterfaces()) {
        if (network.flags() & QNetworkInterface::IsLoopBack)
            continue;
        for (const QNetworkAddressEntry &entry : network.addressEntries()) {
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol)
                addresses << entry.ip().toString();
        }
    }
    return addresses;
}

QString likelyAddress(const QStringList &addresses)
{
    const QStringList local = addresses.filter(QRegularExpression("^192\\.168\\."));
    return local.isEmpty() ? addresses.value(0) : local.last();
}

QrCode MakeQR(const QString &text)
{
    constexpr int quietModules = 4;
    constexpr int levelH = 8;
    const bool isLatin1 =
        std::all_of(text.begin(), text.end(), [](QChar c) { return c.unicode() < 0x100; });
    const QByteArray bytes = isLatin1 ? text.toLatin1() : "\xEF\xBB\xBF" + text.toUtf8();
    // A character for each byte, so that exactly these bytes get into the code.
    const std::wstring characters = QString::fromLatin1(bytes).toStdWString();
    QrCode code;
    try {
        const ZXing::BitMatrix matrix = ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode)
                                            .setEncoding(ZXing::CharacterSet::ISO8859_1)
                                            .setEccLevel(levelH)
                                            .setMargin(quietModules)
                                            .encode(characters, 0, 0);
        code.size = matrix.width();
        code.modules.resize(code.size * code.size);
        for (int y = 0; y < code.size; ++y) {
            for (int x = 0; x < code.size; ++x)
                code.modules.setBit(y * code.size + x, matrix.get(x, y));
        }
    } catch (const std::exception &) {
        return {}; // too long
    }
    return code;
}

void PaintQRMatrix(QPainter &painter, const QRect &area, const QrCode &code)
{
    painter.fillRect(area, Qt::white);
    if (code.size == 0)
        return;
    QImage picture(code.size, code.size, QImage::Format_RGB32);
    for (int y = 0; y < code.size; ++y) {
        for (int x = 0; x < code.size; ++x)
            picture.setPixel(x, y,
                             code.modules.testBit(y * code.size + x) ? qRgb(0, 0, 0)
                                                                     : qRgb(255, 255, 255));
    }
    const int side = std::min(area.width(), area.height());
    painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
    painter.drawImage(QRect(area.x() + (area.width() - side) / 2,
                            area.y() + (area.height() - side) / 2, side, side),
                      picture);
}
