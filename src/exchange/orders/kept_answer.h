#pragma once

#include "reserved_file.h"

#include <QDateTime>
#include <QList>

class ProgramFolder;

/// A sub-order whose codes are wanted.
struct SubOrder {
    QString orderId;
    QString gtin;
    int quantity = 0;
    int passed = 0; ///< codes of it that had been handed out before
};

/// The station's answer with codes, kept in the program's folder from before the question is sent
/// until the codes stand in their file.
///
/// An empty "order_..._ddmmyy_hhnn.txt.PASSED.part" says that codes have been asked for. With the
/// answer in it the file is called "....txt". Whatever is left there, by a lost answer or by a
/// program that died, is a note that codes are paid for and in no file: see unsavedCodes().
class KeptAnswer
{
public:
    KeptAnswer(const ProgramFolder &folder, const SubOrder &subOrder);

    /// Nothing may be asked for unless this is true.
    bool isReady() const { return m_error.isEmpty(); }
    const QString &error() const { return m_error; }

    void keep(const QByteArray &answer);
    /// No file holds all the codes, and the answer is of no more use.
    void leaveNote();
    /// The codes are safe elsewhere, or have not been handed out.
    void discard();

private:
    QString m_fileName;
    QString m_noteName;
    ReservedFile m_file;
    QString m_error;
};

/// Codes that the station may have handed out while no file holds them. It gives them again until
/// the order is closed.
struct UnsavedCodes {
    SubOrder subOrder;
    QDateTime since;
    QString fileName; ///< the note, or the kept answer

    bool isOf(const QString &orderId, const QString &gtin) const;
    /// Codes that came long ago, or nobody knows when. Earlier versions left every answer beside
    /// the program: most of these codes have been printed.
    bool isOldAnswer() const;
};
/// Without old answers, and without those that are being taken at this moment.
QList<UnsavedCodes> unsavedCodes(const ProgramFolder &folder);
QList<UnsavedCodes> oldAnswers(const ProgramFolder &folder);
/// The codes are in a file now, or can't be had any more. An answer that could not be read goes to
/// "Logs" for support staff.
void forget(const ProgramFolder &folder, const UnsavedCodes &codes);
void forgetUnsavedCodes(const ProgramFolder &folder, const QString &orderId, const QString &gtin);
