#pragma once

#include <QDateTime>
#include <QList>
#include <QString>
#include <QStringList>

#include <optional>

/// A document that was sent, or may have been.
struct SentDocument {
    QString type;      ///< the service's own code
    QString purpose;   ///< what sets it apart from others of its type for the same codes
    QStringList codes; ///< none for one that names no codes
    QString id;        ///< empty: nobody knows whether the service has created it
    QDateTime time;
    QString status = {}; ///< what became of it, for the user, once that is known
    QString name = {};   ///< what the user knows it by, when that isn't its id: "УПД № 105"

    bool isUncertain() const { return id.isEmpty(); }
};

/// The documents of this run of the program, so that none goes out twice unnoticed.
class SentDocuments
{
public:
    void remember(const SentDocument &document) { m_documents << document; }
    void setStatus(const QString &id, const QString &status);

    struct Repeat {
        SentDocument last;       ///< of the documents that share codes
        qsizetype documents = 0; ///< how many do
        qsizetype codes = 0;     ///< how many of the asked ones have been sent
    };
    /// What a document would repeat: one with the same type and purpose that shares codes with it
    /// or, like it, has none.
    std::optional<Repeat> repeatOf(const QString &type, const QString &purpose,
                                   const QStringList &codes) const;

private:
    QList<SentDocument> m_documents; ///< the last one last
};
