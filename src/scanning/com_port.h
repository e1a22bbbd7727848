#pragma once

#include "scan_splitter.h"

#include <QSerialPort>
#include <QStringList>
#include <QTimer>

/// A barcode scanner at a serial port. It is only read from.
class TComPort : public QObject
{
    Q_OBJECT

public:
    explicit TComPort(QObject *parent = nullptr);

    /// Opens a device such as "/dev/ttyUSB0" with 8 data bits, no parity, one stop bit. Returns why
    /// it can't, or "".
    QString open(const QString &device, int baudRate = QSerialPort::Baud9600);
    void close();
    bool Connected() const { return m_port.isOpen(); }

signals:
    /// A whole code.
    void OnRead(const QByteArray &code);
    /// The scanner was unplugged, or the port has failed. It is closed, and opened again once the
    /// scanner is back, unless somebody closes it or opens another one.
    void lost(const QString &device);
    void returned();

private:
    QString openDevice(const QString &device, int baudRate);
    void errorOccurred(QSerialPort::SerialPortError error);

    QString m_device;
    QSerialPort m_port;
    QTimer m_search; ///< for a scanner that was lost
    ScanSplitter m_splitter;
};

/// The computer's serial ports, each with a blank and its description behind the device's name.
QStringList serialPorts();

/// The device of such an entry.
QString deviceOf(const QString &entry);
