#include "com_port.h"

#include <QFileInfo>
#include <QSerialPortInfo>

TComPort::TComPort(QObject *parent)
    : QObject(parent)
{
    connect(&m_port, &QSerialPort::readyRead, this, [this] { m_splitter.add(m_port.readAll()); });
    connect(&m_port, &QSerialPort::errorOccurred, this, &TComPort::errorOccurred);
    connect(&m_splitter, &ScanSplitter::scanned, this, &TComPort::OnRead);
    m_search.setInterval(1000);
    connect(&m_search, &QTimer::timeout, this, [this] {
        if (open(m_device, m_port.baudRate()).isEmpty())
            emit returned();
    });
}

QString TComPort::open(const QString &device, int baudRate)
{
    const bool isAwaited = m_search.isActive();
    close();
    const QString failure = openDevice(device, baudRate);
    if (isAwaited && !failure.isEmpty())
        m_search.start();
    return failure;
}

QString TComPort::openDevice(const QString &device, int baudRate)
{
    if (!device.startsWith(u'/') || !QFileInfo::exists(device))
        return "Порта " + device + " не существует";

    m_port.setPortName(device);
    m_port.setBaudRate(baudRate);
    const QSignalBlocker failureIsReturned(m_port);
    if (m_port.open(QIODevice::ReadOnly)) {
        m_port.clear();
        m_device = device;
        return {};
    }
    QString reason = "Error opening port " + device;
    if (m_port.error() == QSerialPort::PermissionError)
        reason += "\r\n\r\nПорт занят другой программой, или у вас нет прав на него. Права дает "
                  "группа пользователей dialout.";
    m_port.clearError();
    return reason;
}

void TComPort::close()
{
    m_search.stop();
    m_splitter.discard();
    if (m_port.isOpen())
        m_port.close();
}

void TComPort::errorOccurred(QSerialPort::SerialPortError error)
{
    if (error == QSerialPort::NoError || !m_port.isOpen())
        return;
    // The port is still at work when it tells of its error.
    QMetaObject::invokeMethod(
        this,
        [this] {
            if (!m_port.isOpen())
                return;
            close();
            m_search.start();
            emit lost(m_device);
        },
        Qt::QueuedConnection);
}

QStringList serialPorts()
{
    QStringList entries;
    for (const QSerialPortInfo &port : QSerialPortInfo::availablePorts())
        entries << (port.systemLocation() + " " + port.description()).trimmed();
    entries.sort();
    return entries;
}

QString deviceOf(const QString &entry)
{
    return entry.section(u' ', 0, 0);
}
