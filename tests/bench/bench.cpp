#include "bench_cards.h"
#include "bench_documents.h"
#include "bench_files.h"
#include "bench_labels.h"
#include "bench_notes.h"
#include "bench_pdf.h"
#include "bench_table.h"
#include "bench_upd.h"
#include "measure.h"

#include <QApplication>
#include <QTemporaryDir>

#include <cstdio>

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() == 3 && arguments.at(1) == "--show")
        return showCodes(arguments.at(2));
    if (arguments.size() == 4 && arguments.at(1) == "--labels")
        return writeLabels(arguments.at(2), arguments.at(3).toInt());

    const QTemporaryDir folder;
    std::printf("%-46s %-32s %s\n", "150 000 codes", "measured", "limit");
    const int broken = benchCards() + benchLabels(folder.path()) + benchPdf(folder.path()) +
                       benchFiles(folder.path()) + benchUpd() + benchDocuments() +
                       benchNotes(folder.path()) +
                       benchTable(writeStationFile(folder.path(), codeCount),
                                  writeStationFile(folder.path(), codeCount / 8));
    return broken == 0 ? 0 : 1;
}
