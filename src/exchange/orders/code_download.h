#pragma once

#include "code_file_names.h"
#include "kept_answer.h"

#include <functional>
#include <vector>

class OperatorExchange;
struct ProgramState;

/// What became of one request for codes.
struct CodeDownload {
    int code = 0;       ///< of the answer; 0 when none came
    QString file = {};  ///< holds the codes, complete and synced; empty when there is none
    int codes = 0;      ///< how many are in it
    QString error = {}; ///< why there is none
    bool asked = true;  ///< false when they could not have been saved
};

/// Takes the codes of a sub-order from the station, which hands them out once, into a file that is
/// named by how many have come. Should it not take them, they go under the usual name, or into the
/// folder "KIZ".
CodeDownload DownloadKodeSUZ(OperatorExchange &exchange, const SubOrder &subOrder,
                             const QString &folder,
                             const std::function<QString(int codes)> &fileName);

/// What became of several sub-orders.
struct DownloadReport {
    struct Failure {
        QString gtin;
        QString reason;
    };
    /// The station has given fewer codes than it had announced.
    struct Shortfall {
        int row; ///< of the journal, which tells what can still be had
        QString gtin;
        int codes;
        int wanted;
    };
    QStringList files;    ///< codes of goods, in the order of the download
    QStringList setFiles; ///< codes of sets
    QList<Failure> failures;
    QList<Shortfall> shortfalls = {};

    int saved() const { return int(files.size() + setFiles.size()); }
    /// Adds a later download, which has asked for the rest of these rows.
    void append(const DownloadReport &later, const std::vector<int> &rows);
};

struct DownloadTarget {
    QString folder;
    QString fileName; ///< the user's own, for a single sub-order; may be empty
};

/// Downloads what these rows of the journal have available and writes the outcome into them.
/// After a request without an answer the rest is not asked for: nobody would know what of it the
/// station has handed out.
DownloadReport downloadOrders(OperatorExchange &exchange, GridModel &list,
                              const std::vector<int> &rows, const DownloadTarget &target,
                              const std::function<void(int done, int row)> &progress = {});

/// "Logs/AllCode_...txt" with the codes of all files, when there are several.
void writeCollectionFile(const ProgramState &state, const DownloadReport &report);

/// The blocks of codes that the station has handed out before, once more. When all are saved, no
/// code of the sub-order is missing any longer.
struct RepeatedDownload {
    QStringList files; ///< one a block
    QString message;   ///< why not all blocks are there; empty when they are
    QString error;     ///< the same for the form's error label; may be empty
};
RepeatedDownload downloadAgain(OperatorExchange &exchange, const GridModel::Row &subOrder,
                               const QString &folder);
