#pragma once

#include "json.h"
#include "reserved_file.h"

#include <QStringList>

/// A sub-order whose codes are wanted.
struct SubOrder {
    QString orderId;
    QString gtin;
    int quantity = 0;
};

/// The station's answer with codes, kept in the program's folder from before the question is sent
/// until the codes stand in their file.
///
/// An empty "order_..._ddmmyy_hhnn.txt.part" says that codes have been asked for. With the answer
/// in it the file loses its ".part". Whatever a program that died has left there, the next start
/// makes good: see restoreCodes().
class KeptAnswer
{
public:
    explicit KeptAnswer(const SubOrder &subOrder);

    /// Nothing may be asked for unless this is true.
    bool isReady() const { return m_ready; }
    const QString &error() const { return m_file.error(); }

    void keep(const QByteArray &answer);
    /// The codes are safe elsewhere.
    void discard();

private:
    QString m_fileName;
    ReservedFile m_file;
    bool m_ready = false;
    bool m_kept = false;
};

/// The codes of an answer, with the separators that some come with in writing.
QStringList receivedCodes(const Json &answer);
/// The content of a code file: a code a line.
QByteArray codeFileContent(const QStringList &codes);
/// Writes the codes into a new file of the folder, under the name or the next free one. The full
/// path; empty when it can't be.
QString saveCodes(const QString &folder, const QString &name, const QStringList &codes);

/// The room that a sub-order's codes may take as a file.
qint64 codeFileRoom(int quantity);
/// A name for a code file that is not complete yet.
QString unfinishedName(const QString &folder);

/// What became of the downloads that the program did not live to finish.
struct RestoredCodes {
    QStringList files;          ///< hold the codes now
    QList<SubOrder> unanswered; ///< the station may have handed them out; it gives them again
};
/// `folders` are those into which codes have been downloaded; what is restored goes to "KIZ".
RestoredCodes restoreCodes(QStringList folders);
