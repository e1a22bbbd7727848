#pragma once

#include <QByteArrayList>
#include <QString>

#include <functional>
#include <vector>

/// Something of the program that reads what others have written.
struct Reader {
    QString name;
    QByteArrayList samples; ///< that it can read
    std::function<void(const QByteArray &bytes)> read;
};

/// Files are made in the folder.
std::vector<Reader> allReaders(const QString &folder);
