#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

#include <atomic>

/// The picture of an EPS file as a page of its own: moved to the origin, and the page cut to it.
/// Empty, and why, when the file does not say where its picture lies.
QByteArray epsAsPage(const QByteArray &eps, QString &error);

/// How far the conversion of a file is.
enum class EpsStep { Waiting, Preparing, Converting, Reading, Done };

struct EpsConversion {
    bool converted = false; ///< there is a PDF file beside the EPS file
    bool pdfKept = false;   ///< it was there before, and is as it was
    QStringList texts;      ///< of its symbols, as readPdfCodes() gives them
    QString error;
};

/// Makes a PDF file beside the EPS file and reads its codes. Several may run at the same time, each
/// with a folder of its own for temporary files. Nothing is left behind when it is stopped.
EpsConversion convertEps(const QString &fileName, const QString &ghostscript,
                         const QString &temporaryFolder, std::atomic<EpsStep> &step,
                         const std::atomic_bool &stop);

/// The Ghostscript program of this computer; empty when there is none that starts.
QString findGhostscript();
