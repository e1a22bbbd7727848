#include "print_journal.h"

#include "dates.h"
#include "dialogs.h"
#include "machine_settings.h"
#include "report_output.h"
#include "text.h"
#include "write_failure.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

namespace
{
/// "(№12   ) 0104601234567893215…" for each label on the pages.
QStringList codeLines(const PreparedReport &report, const QString &pageRange)
{
    QStringList lines;
    for (const int page : report.pagesOfRange(pageRange)) {
        for (const PrintedRecord &record : report.records(page))
            lines << "(№" + QString::number(record.number).leftJustified(5) + ") " + record.code;
    }
    return lines;
}

/// In one piece, so that prints of two programs never mix.
bool append(const QString &fileName, QByteArray bytes)
{
    QFile file(fileName);
    // An entry that a full disk has cut short must not swallow this one.
    if (file.open(QFile::ReadOnly) && file.seek(file.size() - 1) && file.read(1) != "\n")
        bytes.prepend("\r\n");
    file.close();
    return file.open(QFile::Append | QFile::Unbuffered) && file.write(bytes) == bytes.size();
}
} // namespace

QString printJournalEntry(const PrintedReport &printed, const PrintOrigin &origin)
{
    QString range = printed.pageRange.isEmpty() ? origin.numbers : printed.pageRange;
    if (range.isEmpty())
        range = "Все страницы";
    QStringList lines = {
        printed.copies < 2
            ? QString("Коды отправлены на печать")
            : "ВНИМАНИЕ! Коды распечатаны в " + QString::number(printed.copies) + " экземплярах",
        "Файл: " + origin.codeFile,
        "Принтер: " + printed.printer + " Этикетка: " + origin.layout,
        "Диапазон печати:  " + range,
    };
    const QStringList codes = codeLines(printed.report, printed.pageRange);
    for (int copy = 0; copy < printed.copies; ++copy)
        lines << codes;
    return lines.join("\r\n");
}

void writePrintJournal(QWidget *asking, const MachineSettings &settings,
                       const PrintedReport &printed, const PrintOrigin &origin)
{
    const QString path = settings.PrintJournalPath();
    if (!settings.hasPassword() || path.isEmpty() || !QFileInfo(path).dir().exists())
        return;
    const QString section = "[" + dateTimeText(now()) + "]\r\nInfo=";
    const QString entry = section + printJournalEntry(printed, origin) + "\r\n";
    if (!append(path, toWindows1251(entry)))
        tellWriteFailure(asking, path);
}
