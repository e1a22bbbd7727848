#pragma once

#include <QString>
#include <QTest>

#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>
#include <utility>

/// A scanner at a serial port: the other end of a pseudo-terminal.
struct PseudoScanner {
    int end = posix_openpt(O_RDWR | O_NOCTTY);
    QString device;

    PseudoScanner()
    {
        if (grantpt(end) == 0 && unlockpt(end) == 0)
            device = QString::fromLocal8Bit(ptsname(end));
    }
    ~PseudoScanner() { unplug(); }
    PseudoScanner(const PseudoScanner &) = delete;
    PseudoScanner &operator=(const PseudoScanner &) = delete;

    void unplug()
    {
        if (end >= 0)
            close(std::exchange(end, -1));
    }
    void send(const QByteArray &bytes) const
    {
        QCOMPARE(write(end, bytes.constData(), size_t(bytes.size())), bytes.size());
    }
};
