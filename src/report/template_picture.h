#pragma once

#include <QByteArray>

/// The PNG, JPEG or BMP in a stored picture, which has a header that says its kind. Empty: none.
QByteArray pictureFromStored(const QByteArray &hexadecimal);
QByteArray pictureToStored(const QByteArray &picture);
