#pragma once

#include <QDateTime>
#include <QSet>
#include <QStringList>

/// Which codes have gone out since the program was started, so that nobody sends them twice
/// unawares.
class SentCodes
{
public:
    /// `document` is what the user knows it by: "УПД № 105". In doubt when no answer came.
    void add(const QString &document, const QStringList &codes, bool isInDoubt = false);

    /// What to ask before these codes go; empty when none of them has gone yet.
    QString question(const QStringList &codes) const;

private:
    struct Sending {
        QString document;
        QSet<QString> codes;
        QDateTime time;
        bool isInDoubt;
    };
    QList<Sending> m_sendings; ///< the last one first
};
