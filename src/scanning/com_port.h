#pragma once

#include "scan_splitter.h"

#include <QSerialPort>
#include <QStringList>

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
    /// The scanner was unplugged, or the port has failed. It is closed.
    void lost(const QString &device);

private:
    void errorOccurred(QSerialPort::SerialPortError error);

    QString m_device;
    QSerialPort m_port;
    ScanSplitter m_splitter;
};

/// The computer's serial ports, each with a blank and its description behind the device's name.
QStringList serialPorts();

/// The device of such an entry.
QString deviceOf(const QString &entry);
