#include "print_outcome.h"

#include "dialogs.h"
#include "whole_file.h"

#include <QFile>
#include <QLibrary>
#include <QPrinter>
#include <QPrinterInfo>

namespace
{
/// The end of a PDF tells where its table of contents begins. That is wrong as soon as anything
/// before it is missing.
bool isWholePdf(const QString &fileName)
{
    constexpr qint64 longestEnd = 64;
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly) || !isOnDisk(file) ||
        !file.seek(qMax<qint64>(0, file.size() - longestEnd)))
        return false;
    const QByteArrayList end = file.readAll().trimmed().split('\n');
    if (end.size() < 3 || end.last() != "%%EOF" || end.at(end.size() - 3) != "startxref")
        return false;
    return file.seek(end.at(end.size() - 2).toLongLong()) && file.read(4) == "xref";
}

/// Whether the print service has taken the job that was sent last, which Qt doesn't tell.
bool isJobTaken()
{
    // Qt's own plugin has loaded the library where the system prints through CUPS.
    using LastError = int (*)();
    const auto lastError = LastError(QLibrary::resolve("cups", 2, "cupsLastError"));
    constexpr int firstError = 0x400; // below stand the kinds of success
    return !lastError || (lastError() >= 0 && lastError() < firstError);
}
} // namespace

PrintOutcome printOutcome(const QPrinter &printer, bool isSent)
{
    const QString fileName = printer.outputFileName();
    const bool isDone = isSent && printer.printerState() != QPrinter::Error &&
                        (!fileName.isEmpty() || isJobTaken());
    if (!fileName.isEmpty() && printer.outputFormat() == QPrinter::PdfFormat) {
        if (isDone && isWholePdf(fileName))
            return {true};
        return {false, "Файл " + fileName +
                           " не записан или записан не полностью.\r\nПроверьте, есть ли место "
                           "на диске, и напечатайте ещё раз."};
    }
    const QString name = "Принтер \"" + printer.printerName() + "\" ";
    if (!isDone)
        return {false, name + "не принял задание на печать.\r\nПроверьте в настройках системы, "
                              "включён ли он и принимает ли задания."};
    if (!fileName.isEmpty() ||
        QPrinterInfo::printerInfo(printer.printerName()).state() != QPrinter::Error)
        return {true};
    return {true, name +
                      "остановлен. Задание ждёт в его очереди и будет напечатано, когда он снова "
                      "заработает: отправлять его ещё раз не нужно."};
}

void tellOutcome(QWidget *asking, const PrintOutcome &outcome)
{
    if (outcome.message.isEmpty())
        return;
    if (outcome.isTaken)
        showWarning(asking, outcome.message);
    else
        showError(asking, outcome.message);
}
