#pragma once

#include "file_version.h"

#include <QDateTime>
#include <QHash>
#include <QString>
#include <QStringList>

#include <functional>
#include <optional>

/// A settings file such as "Gondavel.ini": Windows-1251, CR LF, one "key=value" a line.
///
/// The files are shared with older installations and edited by hand, so everything that is not
/// written to stays as it is: order, comments, foreign lines. Sections and keys are found without
/// regard to case. An object reads what stands on the disk at that moment, so several objects may
/// work on one file. Every write reaches the disk at once and whole: after a power cut the file is
/// the old one or the new one.
class IniFile
{
public:
    explicit IniFile(QString fileName);

    const QString &fileName() const { return m_fileName; }

    /// The value, or the default when the key is missing. An existing empty value is "".
    QString ReadString(const QString &section, const QString &key,
                       const QString &defaultValue = {}) const;
    int ReadInteger(const QString &section, const QString &key, int defaultValue = 0) const;
    bool ReadBool(const QString &section, const QString &key, bool defaultValue = false) const;
    QDate ReadDate(const QString &section, const QString &key, QDate defaultValue = {}) const;
    QDateTime ReadDateTime(const QString &section, const QString &key,
                           const QDateTime &defaultValue = {}) const;
    double ReadFloat(const QString &section, const QString &key, double defaultValue = 0) const;
    QByteArray ReadBinaryStream(const QString &section, const QString &key) const;

    // Each write returns false when the file could not be written. The user has been told by then
    // (see setWriteFailureHandler); the caller only decides whether to go on.
    bool WriteString(const QString &section, const QString &key, const QString &value);
    bool WriteInteger(const QString &section, const QString &key, int value);
    bool WriteBool(const QString &section, const QString &key, bool value);
    bool WriteDate(const QString &section, const QString &key, QDate value);
    bool WriteDateTime(const QString &section, const QString &key, const QDateTime &value);
    bool WriteFloat(const QString &section, const QString &key, double value);
    bool WriteBinaryStream(const QString &section, const QString &key, const QByteArray &value);
    bool EraseSection(const QString &section);
    bool DeleteKey(const QString &section, const QString &key);

    /// A value to be written, or a key to be deleted when it has none.
    struct Change {
        QString section;
        QString key;
        std::optional<QString> value;
    };
    /// Many writes as one: all of them reach the disk, or none.
    bool WriteAll(const QList<Change> &changes);
    /// The same for values that depend on what the file holds: no other copy of the program writes
    /// between the reading and the writing.
    bool Revise(const std::function<QList<Change>()> &changes);

    /// Why the last write that failed did, for the user: "нет прав на запись".
    const QString &failure() const { return m_failure; }

    QStringList ReadSection(const QString &section) const; ///< key names in file order
    QStringList ReadSections() const;
    QStringList ReadSectionValues(const QString &section) const; ///< "key=value" lines

    /// Told the file whenever a write fails, in any object.
    static void setWriteFailureHandler(std::function<void(const QString &fileName)> handler);

protected:
    /// Tells the user; returns false for the caller to return.
    static bool tellWriteFailure(const QString &fileName);

private:
    struct Line {
        QString key;    // empty when the line is none of ours to read
        QByteArray raw; // as it stands in the file, with its line end
    };
    struct Section {
        QString name;
        QList<Line> lines; // the first one is its title, save for what stands above all sections
    };

    bool refresh() const;
    void parse(const QByteArray &bytes) const;
    Line *find(const QString &section, const QString &key) const;
    Section &madeSection(const QString &name);
    // Both tell whether they changed anything.
    bool put(const QString &section, const QString &key, const QString &value);
    bool drop(const QString &section, const QString &key);
    bool change(const std::function<bool()> &edit);
    bool save() const;

    QString m_fileName;
    mutable QList<Section> m_sections;
    mutable QHash<QString, qsizetype> m_sectionIndex; // by name without case
    mutable FileVersion m_version;                    // of the file that was read
    QString m_failure;
};
