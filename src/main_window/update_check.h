#pragma once

#include <QByteArray>
#include <QCoreApplication>
#include <QString>

#include <functional>
#include <optional>

class ExchangeLog;
class IniFile;

/// The running program's version, "1.0.0.0".
QString FileVersionText();

/// Looks for another version of the program on the maker's site and puts it in place of the present
/// one.
///
/// A program is only taken with the maker's signature: beside "Gondavel.exe" the site has
/// "Gondavel.exe.sig", the 64 bytes of an Ed25519 signature over it. The settings' "PublicKey" in
/// section "Maker" is the key as the middle line of its PEM file.
class UpdateCheck
{
public:
    UpdateCheck(const IniFile &settings, ExchangeLog &log,
                QString programFile = QCoreApplication::applicationFilePath());

    bool hasSite() const { return !m_site.isEmpty(); }
    bool hasKey() const { return !m_publicKey.isEmpty(); }
    QString changesPage() const { return m_site + "/files/Changes.html"; }

    /// The version on the site as it stands there; nothing when the site does not tell one.
    std::optional<QString> offeredVersion() const;

    enum class Download { Ready, Failed, NotSigned };
    /// Puts the signed program beside the present one. May run in any thread. The progress, in
    /// bytes, comes from that thread too, and false from it stops the download.
    Download download(const std::function<bool(qint64 received, qint64 total)> &progress) const;

    /// Replaces the present program by the downloaded one. The present one becomes "GondavelOld",
    /// or stays what it was when this fails.
    bool StartProgramSwap() const;

private:
    QString inProgramFolder(const QString &name) const;

    ExchangeLog &m_log;
    QString m_site;
    QByteArray m_publicKey;
    QString m_programFile;
};
