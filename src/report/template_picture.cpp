/*
 * Converts pictures between plain bytes and the hexadecimal text of a template, which puts a class
 * name before them. Reading finds the picture by its signature and ignores the header; writing
 * builds the header from the same table.
 */
#include "template_picture.h"

#include <QList>
#include <QtEndian>

namespace
{
struct PictureFormat {
    QByteArray signature;
    QByteArray name;
    bool saysItsSize;
};

const QList<PictureFormat> &formats()
{
    // "BM" is tried last, as two bytes match by chance most easily.
    static const QList<PictureFormat> list = {
        {"\x89PNG\r\n\x1a\n", "TPngImage", false},
        {"\xff\xd8\xff", "TJPEGImage", true},
        {"BM", "TBitmap", true},
    };
    return list;
}
} // namespace

QByteArray pictureFromStored(const QByteArray &hexadecimal)
{
    constexpr qsizetype longestHeader = 64;
    const QByteArray bytes = QByteArray::fromHex(hexadecimal);
    for (const PictureFormat &format : formats()) {
        // The signature must lie wholly within the first 64 bytes.
        const qsizetype start =
            bytes.first(qMin(longestHeader, bytes.size())).indexOf(format.signature);
        if (start >= 0)
            return bytes.sliced(start);
    }
    return {};
}

QByteArray pictureToStored(const QByteArray &picture)
{
    for (const PictureFormat &format : formats()) {
        if (!picture.startsWith(format.signature))
            continue;
        // The name follows its length in one byte: 9, then TPngImage.
        QByteArray stored = char(format.name.size()) + format.name;
        if (format.saysItsSize) {
            const quint32 size = qToLittleEndian(quint32(picture.size()));
            stored.append(reinterpret_cast<const char *>(&size), sizeof size);
        }
        return (stored + picture).toHex().toUpper();
    }
    return {};
}
