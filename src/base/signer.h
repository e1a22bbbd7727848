#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QList>
#include <QString>

#include <functional>
#include <optional>

struct Certificate {
    QString thumbprint; ///< SHA-1, upper-case hexadecimal
    QString subjectName; ///< "CN=..., SN=..., G=..., ИНН ЮЛ=...", values quoted where they need it
    QString serialNumber; ///< hexadecimal
    QDateTime validTo;
};

struct Signature {
    QByteArray base64; ///< without line breaks; empty when there is none
    QString error;     ///< why there is none; empty when no certificate has the thumbprint
};

/// Asks the user for the pass phrase of a file; nothing when the user declines. `wasWrong`: he has
/// just given another one, which doesn't open it.
using AskPassPhrase = std::function<std::optional<QString>(const QString &fileName, bool wasWrong)>;

/// The user's certificates and what is signed with them.
class Signer
{
public:
    enum class Kind { Attached, Detached };

    virtual ~Signer() = default;

    /// Expired ones too.
    virtual QList<Certificate> certificates() = 0;

    /// What keeps certificates of the user from being used, for the user; empty when nothing does.
    virtual QString problem() { return {}; }

    /// Where the user puts his certificates; empty when they don't lie in a folder.
    virtual QString folder() const { return {}; }

    /// A CAdES-BES signature over exactly these bytes. Of several certificates with one thumbprint
    /// the last signs.
    virtual Signature sign(const QByteArray &data, const QString &thumbprint, Kind kind) = 0;

    /// Whether this certificate's key has stayed closed, since the user declined to give its pass
    /// phrase or gave wrong ones. His next command asks for it again; whatever signs without a
    /// command leaves it alone.
    virtual bool isDeclined(const QString &thumbprint)
    {
        Q_UNUSED(thumbprint)
        return false;
    }

    /// The same command of the user asks once more for what he declined: he has come to choose a
    /// certificate.
    virtual void retryDeclined() {}
};
