/*
 * Keeps track on disk of codes that were asked for, with the details held in the file names. The
 * constructor of KeptAnswer reserves the note before the request, and afterwards keep(),
 * leaveNote() or discard() settles it. Later allAnswers() reads the names back through readName(),
 * and unsavedCodes() and oldAnswers() select from them. The names that the constructor builds must
 * therefore match the pattern in readName().
 */
#include "kept_answer.h"

#include "code_file.h"
#include "code_file_names.h"
#include "dates.h"
#include "file_name.h"
#include "program_folder.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

namespace
{
const QString timeFormat = "ddMMyy_HHmm";

/// What the names of one sub-order's answers begin with.
QString nameOf(const QString &orderId, const QString &gtin)
{
    return checkedFileName("order_" + orderId + "_gtin_" + gtin);
}

std::optional<UnsavedCodes> readName(const ProgramFolder &folder, const QString &name)
{
    // The groups are order ID, GTIN, quantity, time and the codes passed before. A name that ends
    // in "(1).txt.40.part" gives 40 passed; a kept answer has no such number, and toInt() makes 0
    // of the missing group. Nine digits at most keep both numbers within an int.
    static const QRegularExpression pattern(
        R"(\Aorder_(.+)_gtin_(.*)_quantity_(\d{1,9})_(\d{6}_\d{4})(?:\(\d+\))?\.txt)"
        R"((?:(?:\.(\d{1,9}))?\.part)?\z)");
    const QRegularExpressionMatch match = pattern.match(name);
    if (!match.hasMatch())
        return std::nullopt;
    // A year of two digits is one of the last century, when summer time left out other hours.
    const QDateTime time =
        QDateTime::fromString(match.captured(4).insert(4, "20"), "ddMMyyyy_HHmm");
    return UnsavedCodes{.subOrder = {.orderId = match.captured(1),
                                     .gtin = match.captured(2),
                                     .quantity = match.captured(3).toInt(),
                                     .passed = match.captured(5).toInt()},
                        .since = time,
                        .fileName = folder.file(name)};
}

/// All notes and kept answers, whoever works on them.
QList<UnsavedCodes> allAnswers(const ProgramFolder &folder)
{
    QList<UnsavedCodes> all;
    for (const QString &name :
         QDir(folder.path())
             .entryList({"order_*.txt", "order_*.txt*.part"}, QDir::Files, QDir::Name)) {
        const std::optional<UnsavedCodes> codes = readName(folder, name);
        if (codes && QFileInfo(codes->fileName).isFile()) // a link may lead to a device
            all << *codes;
    }
    return all;
}
} // namespace

KeptAnswer::KeptAnswer(const ProgramFolder &folder, const SubOrder &subOrder)
{
    // A file that nobody holds does not stop a new try. One that is held does, and the early
    // return leaves nothing reserved.
    for (const UnsavedCodes &other : allAnswers(folder)) {
        if (other.isOf(subOrder.orderId, subOrder.gtin) && ReservedFile::isHeld(other.fileName)) {
            m_error = "Этот подзаказ уже получает другая запущенная программа";
            return;
        }
    }
    // The time goes down to the minute, so two tries within one minute can share this stem; the
    // loop below then adds a number.
    const QString stem =
        folder.file(nameOf(subOrder.orderId, subOrder.gtin) + "_quantity_" +
                    QString::number(subOrder.quantity) + '_' + now().toString(timeFormat));
    // Both names get the same number, so a note and its answer stay recognisable as a pair.
    const auto setName = [&](const QString &number) {
        m_fileName = stem + number + ".txt";
        m_noteName = m_fileName + '.' + QString::number(subOrder.passed) + ".part";
    };
    setName({});
    // The note of an earlier try may still be there.
    for (int i = 1; QFile::exists(m_fileName) || QFile::exists(m_noteName); ++i)
        setName('(' + QString::number(i) + ')');
    // Twice the room of the code file, as an answer may write its separators out.
    if (!m_file.reserve(m_noteName, 2 * codeFileRoom(subOrder.quantity)))
        m_error = m_file.error();
}

void KeptAnswer::keep(const QByteArray &answer)
{
    // What can't be written still notes that the codes have been handed out.
    if (!m_file.finish(m_fileName, answer))
        m_file.leave();
}

void KeptAnswer::leaveNote()
{
    // Finished under its own name with no content: forget() deletes an empty file, and
    // isOldAnswer() does not count it as old.
    m_file.finish(m_noteName, {});
}

void KeptAnswer::discard()
{
    m_file.remove();
}

bool UnsavedCodes::isOf(const QString &orderId, const QString &gtin) const
{
    // The values read from disk have been through checkedFileName(), so both sides are compared in
    // that form rather than raw.
    return nameOf(subOrder.orderId, subOrder.gtin) == nameOf(orderId, gtin);
}

bool UnsavedCodes::isOldAnswer() const
{
    constexpr int newForDays = 14;
    // An answer from 14 calendar days ago is still new, one from 15 is old. An unreadable time
    // counts as not new.
    const bool isNew = since.isValid() && since.daysTo(now()) <= newForDays;
    return !isNew && QFileInfo(fileName).size() > 0;
}

QList<UnsavedCodes> unsavedCodes(const ProgramFolder &folder)
{
    QList<UnsavedCodes> unsaved = allAnswers(folder);
    unsaved.removeIf([](const UnsavedCodes &codes) {
        return codes.isOldAnswer() || ReservedFile::isHeld(codes.fileName);
    });
    return unsaved;
}

QList<UnsavedCodes> oldAnswers(const ProgramFolder &folder)
{
    // Unlike unsavedCodes(), this does not leave out files that are held.
    QList<UnsavedCodes> old = allAnswers(folder);
    old.removeIf([](const UnsavedCodes &codes) { return !codes.isOldAnswer(); });
    return old;
}

void forget(const ProgramFolder &folder, const UnsavedCodes &codes)
{
    const QFileInfo file(codes.fileName);
    // rename() does not overwrite a file, hence the free name in the folder.
    const QString logs = folder.subfolder("Logs");
    if (file.size() == 0)
        QFile::remove(codes.fileName);
    else
        QFile::rename(codes.fileName, logs + '/' + freeFileName(logs, file.fileName()));
}

void forgetUnsavedCodes(const ProgramFolder &folder, const QString &orderId, const QString &gtin)
{
    // Goes by unsavedCodes(), so old answers and files held at this moment stay where they are.
    for (const UnsavedCodes &codes : unsavedCodes(folder)) {
        if (codes.isOf(orderId, gtin))
            forget(folder, codes);
    }
}
