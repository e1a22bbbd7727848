/*
 * Makes and checks password texts of the form "scrypt:salt:hash". Each hash gets a fresh random
 * salt, so equal passwords give different texts, and a check has to derive again with the stored
 * salt. The cost figures aren't part of the text: changing them makes all stored hashes fail.
 */
#include "password_hash.h"

#include <QByteArray>
#include <QRegularExpression>

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace
{
constexpr int saltLength = 16;
constexpr int hashLength = 32;

uchar *bytes(QByteArray &array)
{
    return reinterpret_cast<uchar *>(array.data());
}

/// Empty when it can't be made.
QByteArray derived(const QString &password, QByteArray salt)
{
    constexpr quint64 cost = 1 << 15;
    constexpr quint64 blockSize = 8;
    // scrypt needs about 128 * 32768 * 8 bytes here, 32 MiB; OpenSSL refuses to work when the
    // limit is lower than the need.
    constexpr quint64 mostMemory = 64 << 20;
    const QByteArray text = password.toUtf8();
    QByteArray hash(hashLength, '\0');
    if (EVP_PBE_scrypt(text.constData(), text.size(), bytes(salt), salt.size(), cost, blockSize, 1,
                       mostMemory, bytes(hash), hash.size()) != 1)
        return {};
    return hash;
}
} // namespace

QString passwordHash(const QString &password)
{
    QByteArray salt(saltLength, '\0');
    if (RAND_bytes(bytes(salt), saltLength) != 1)
        return {};
    const QByteArray hash = derived(password, salt);
    if (hash.isEmpty())
        return {};
    return "scrypt:" + QString::fromLatin1(salt.toHex() + ':' + hash.toHex());
}

bool isPasswordHash(const QString &stored)
{
    static const QRegularExpression form("^scrypt:[0-9a-f]{32}:[0-9a-f]{64}$");
    return form.match(stored).hasMatch();
}

bool fitsPasswordHash(const QString &password, const QString &hash)
{
    const QStringList parts = hash.split(':');
    const QByteArray stored = QByteArray::fromHex(parts.value(2).toLatin1());
    const QByteArray made = derived(password, QByteArray::fromHex(parts.value(1).toLatin1()));
    // The lengths come first, as the comparison reads 32 bytes from both; a malformed text fails
    // here.
    return stored.size() == hashLength && made.size() == hashLength &&
           CRYPTO_memcmp(stored.constData(), made.constData(), size_t(made.size())) == 0;
}
