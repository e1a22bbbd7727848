/*
 * Turns one EPS file into a PDF beside it and reads the marking codes from it. convertEps() has
 * epsAsPage() rewrite the file as a page that starts at the origin, runs Ghostscript on it in the
 * temporary folder, reads the codes from the PDF made there and only then copies that to its
 * place. It tells its progress through step and gives up with an empty result once stop is set.
 * The temporary names are fixed, so calls that run at once need folders of their own.
 */
#include "eps_conversion.h"

#include "pdf_codes.h"
#include "whole_file.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

#include <algorithm>
#include <limits>

namespace
{
/// Names in the temporary folder are our own: Ghostscript reads more into a "%" than we mean.
const QString postScript = "codes.eps";
const QString converted = "codes.pdf";

bool isBlank(char c)
{
    return c == ' ' || c == '\t';
}

/// The four numbers from the position on, which moves behind them.
QList<int> readBox(const QByteArray &text, qsizetype &position)
{
    QList<int> box;
    while (box.size() < 4) {
        // Only blanks are skipped, not line breaks: all four numbers must stand in the label's
        // line.
        while (position < text.size() && isBlank(text[position]))
            ++position;
        const qsizetype begin = position;
        // As a signed char, a byte above 127 would be negative and end the word too early.
        while (position < text.size() && quint8(text[position]) > ' ')
            ++position;
        bool isNumber = false;
        box << text.sliced(begin, position - begin).toInt(&isNumber);
        // Whole numbers only: "(atend)", "10.5" or a missing number makes the box empty, which the
        // caller takes for damage.
        if (!isNumber)
            return {};
    }
    return box;
}

bool runGhostscript(const QString &ghostscript, const QString &folder, QString &error,
                    const std::atomic_bool &stop)
{
    QProcess process;
    // The bare file names in the arguments are found from here.
    process.setWorkingDirectory(folder);
    // With null devices the process can't wait for input or stall on a pipe that nobody empties.
    process.setStandardInputFile(QProcess::nullDevice());
    process.setStandardOutputFile(QProcess::nullDevice());
    process.setStandardErrorFile(QProcess::nullDevice());
    process.start(ghostscript,
                  {"-q", "-dSAFER", "-dNOPAUSE", "-dBATCH", "-sDEVICE=pdfwrite",
                   "-dPDFSETTINGS=/default", "-r600", "-dProcessColorModel=/DeviceRGB",
                   "-dCompatibilityLevel=1.3", "-dDOINTERPOLATE", "-dUseFlateCompression=true",
                   "-dAutoRotatePages=/None", "-sOutputFile=" + converted, "-f", postScript});
    if (!process.waitForStarted()) {
        error = "Не удалось запустить GhostScript!";
        return false;
    }
    constexpr int pause = 100; // ms
    // Waits in short pieces, so that a stop is noticed within about 100 ms. The state is asked
    // first, since waitForFinished() also returns false for a process that has already ended.
    while (process.state() != QProcess::NotRunning && !process.waitForFinished(pause)) {
        if (stop) {
            process.kill();
            process.waitForFinished();
            return false;
        }
    }
    // A good exit code isn't enough: there must be a PDF that isn't empty.
    return process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0 &&
           QFileInfo(folder + "/" + converted).size() > 0;
}
} // namespace

QByteArray epsAsPage(const QByteArray &eps, QString &error)
{
    const QByteArray label = "%%BoundingBox:";
    const auto sameLetter = [](char one, char other) {
        return QChar::toLower(uint(quint8(one))) == QChar::toLower(uint(quint8(other)));
    };
    const auto found = std::search(eps.begin(), eps.end(), label.begin(), label.end(), sameLetter);
    if (found == eps.end()) {
        error = "Не удается найти ограничивающую рамку в файле:";
        return {};
    }
    const qsizetype begin = found - eps.begin();
    qsizetype end = begin + label.size();
    // Moves end behind the fourth number; the label and the box between begin and end are what
    // gets replaced.
    const QList<int> box = readBox(eps, end);
    if (box.isEmpty() || box[0] == box[2] || box[1] == box[3]) {
        error = "Поврежденная ограничивающая рамка в файле:";
        return {};
    }
    const auto number = [](qint64 value) { return QByteArray::number(value); };
    // The corners may come in either order. Widening to 64 bits before subtracting keeps extreme
    // numbers from overflowing.
    const QByteArray size =
        number(std::abs(qint64(box[2]) - box[0])) + " " + number(std::abs(qint64(box[3]) - box[1]));
    const QByteArray origin =
        number(-qint64(qMin(box[0], box[2]))) + " " + number(-qint64(qMin(box[1], box[3])));
    // A box "10 20 110 70" becomes "0 0 100 50", with a page of 100 by 50 and "-10 -20 translate",
    // which brings the lower left corner to the origin. The rest of the file follows between gsave
    // and grestore.
    return eps.first(begin) + "%%BoundingBox: 0 0 " + size + "\r\n<< /PageSize [" + size +
           "] >> setpagedevice\r\ngsave " + origin + " translate\r\n" + eps.sliced(end) +
           "\r\ngrestore\r\n";
}

EpsConversion convertEps(const QString &fileName, const QString &ghostscript,
                         const QString &temporaryFolder, std::atomic<EpsStep> &step,
                         const std::atomic_bool &stop)
{
    EpsConversion result;
    // Returns a copy of the result as it stands, so codes that were already read go along with the
    // error.
    const auto failed = [&](const QString &text, const QString &path) {
        result.error = text + "\r\n\r\n" + path;
        return result;
    };
    step = EpsStep::Preparing;
    QFile source(fileName);
    if (!source.open(QIODevice::ReadOnly))
        return failed("Не удалось открыть файл:", fileName);
    if (source.size() > std::numeric_limits<int>::max())
        return failed("Размер файла не должен быть больше 2Gb!", fileName);
    const QByteArray eps = source.readAll();
    if (source.error() != QFileDevice::NoError)
        return failed("Не удалось открыть файл:", fileName);
    QString error;
    const QByteArray page = epsAsPage(eps, error);
    // A page that was made is never empty, since it has at least the new box.
    if (page.isEmpty())
        return failed(error, fileName);
    const QString epsName = temporaryFolder + "/" + postScript;
    if (!writeWholeFile(epsName, page))
        return failed("Не удалось записать файл:", epsName);

    step = EpsStep::Converting;
    const bool isMade = runGhostscript(ghostscript, temporaryFolder, error, stop);
    // Asked before isMade: a Ghostscript that was killed on a stop must not be reported as failed.
    if (stop)
        return {};
    if (!isMade) {
        if (!error.isEmpty())
            error += "\r\n\r\n";
        return failed(error + "Произошла ошибка в GhostScript!\r\n\r\nпри конвертации файла:",
                      fileName);
    }

    step = EpsStep::Reading;
    const QString temporaryPdf = temporaryFolder + "/" + converted;
    const PdfCodes codes = readPdfCodes(temporaryPdf, [&stop](int, int) { return !stop; });
    if (stop)
        return {};
    result.texts = codes.texts;

    const QFileInfo place(fileName);
    // Only the last suffix is replaced: "a.b.eps" gives "a.b.pdf".
    const QString pdf = place.path() + "/" + place.completeBaseName() + ".pdf";
    result.pdfKept = QFileInfo::exists(pdf);
    if (!result.pdfKept) {
        const std::optional<QByteArray> made = readWholeFile(temporaryPdf);
        result.converted = made && writeWholeFile(pdf, *made);
    } else {
        // An existing PDF is left alone and the file still counts as converted; its codes came
        // from the temporary PDF.
        result.converted = true;
    }
    if (!result.converted)
        return failed("Не удалось записать файл:", pdf);
    // The error stands beside converted and the texts here: the PDF is in place and the codes that
    // could be read are still delivered.
    if (!codes.unreadPages.isEmpty())
        return failed("Прочитаны не все коды маркировки в файле:", fileName);
    return result;
}

QString findGhostscript()
{
    const QString program = QStandardPaths::findExecutable("gs");
    QProcess process;
    process.start(program, {"--version"});
    // Being found isn't enough, it must also run to its end. Without a "gs" the program is empty,
    // nothing starts and the answer is "".
    const bool starts = process.waitForFinished() && process.exitStatus() == QProcess::NormalExit;
    return starts ? program : QString();
}
