/*
 * Encrypts secrets with AES-256-GCM into text that settings can hold, under a key kept in a file
 * of its own. seal() has the key made when there is none and returns marked Base64; open()
 * reverses this and passes unmarked text through. Both get the key from key(), which reads the
 * file anew on each call. replaceLostKey() makes a new key when the file is gone but sealed values
 * remain.
 */
#include "secrets.h"

#include "file_rights.h"
#include "ini_file.h"

#include <QFile>
#include <QFileInfo>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <memory>

#include <fcntl.h>
#include <unistd.h>

namespace
{
// Stored values are recognised by this mark; with another one, open() would return those sealed
// before as if they were plain text.
const QLatin1String mark("sealed:");
const int keyLength = 32;
// GCM expects 12 bytes unless told otherwise, so the length is never set; another value here would
// need a call for that.
const int nonceLength = 12;
const int tagLength = 16;

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

Cipher cipher()
{
    return {EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free};
}

uchar *bytes(QByteArray &array, qsizetype from = 0)
{
    return reinterpret_cast<uchar *>(array.data()) + from;
}

const uchar *bytes(const QByteArray &array, qsizetype from = 0)
{
    return reinterpret_cast<const uchar *>(array.constData()) + from;
}

/// Gives the file its name only if there is none: a key that was replaced takes all secrets with
/// it.
bool nameIfFree(const QByteArray &from, const QByteArray &to)
{
    // Some disks of foreign systems know no links.
    return ::link(from.constData(), to.constData()) == 0 ||
           (errno != EEXIST && ::renameat2(AT_FDCWD, from.constData(), AT_FDCWD, to.constData(),
                                           RENAME_NOREPLACE) == 0);
}

/// Written aside, so that a process that dies leaves no key without its end.
bool makeKeyFile(const QString &fileName, const QByteArray &key, const FileRights &rights)
{
    const QByteArray path = QFile::encodeName(fileName);
    // Lies in the same folder because neither a link nor a rename works across file systems.
    QByteArray aside = path + ".XXXXXX";
    const int file = ::mkostemp(aside.data(), O_CLOEXEC); // for the owner only
    if (file < 0)
        return false;
    rights.giveTo(file);
    const bool written = ::write(file, key.constData(), key.size()) == key.size();
    const bool kept = ::fsync(file) == 0;
    // close() comes first so that the descriptor is released even when writing failed. The name is
    // given last, once the whole key has reached the disk.
    const bool made = ::close(file) == 0 && written && kept && nameIfFree(aside, path);
    ::unlink(aside.constData());
    return made;
}
} // namespace

Secrets::Secrets(QString keyFileName, QString settingsFileName)
    : m_keyFileName(std::move(keyFileName))
    , m_settingsFileName(std::move(settingsFileName))
{
}

/// Empty when there is no usable key.
QByteArray Secrets::key(bool create) const
{
    // An earlier version that was killed could leave an empty file, with which nothing was sealed.
    if (const QFileInfo present(m_keyFileName); create && present.exists() && present.size() == 0)
        QFile::remove(m_keyFileName);
    if (create && !QFile::exists(m_keyFileName)) {
        QByteArray made(keyLength, '\0');
        const FileRights rights = m_settingsFileName.isEmpty()
                                      ? FileRights()
                                      : FileRights::of(m_settingsFileName).forReaders();
        if (RAND_bytes(bytes(made), keyLength) == 1)
            makeKeyFile(m_keyFileName, made, rights);
    }
    // Read back even after making a key: if another process named its file first, makeKeyFile()
    // fails and the other key is the one to use.
    QFile file(m_keyFileName);
    if (!file.open(QIODevice::ReadOnly) || file.size() != keyLength)
        return {};
    const QByteArray key = file.read(keyLength);
    return key.size() == keyLength ? key : QByteArray();
}

std::optional<QString> Secrets::seal(const QString &secret)
{
    // An empty secret needs no key and stays empty; nullopt is kept for failures.
    if (secret.isEmpty())
        return QString("");
    const QByteArray secretKey = key(true);
    if (secretKey.isEmpty())
        return std::nullopt;

    // Nonce, encrypted text, tag.
    const QByteArray text = secret.toUtf8();
    // A secret of 10 bytes takes 12 + 10 + 16 = 38, which become 52 Base64 characters after the
    // mark.
    QByteArray sealed(nonceLength + text.size() + tagLength, '\0');
    const Cipher context = cipher();
    int length = 0;
    // The nonce is drawn first because the initialisation reads it from the buffer. It must be new
    // for each secret, since GCM loses its protection when one repeats under the same key. The tag
    // exists only after the final step.
    const bool done =
        RAND_bytes(bytes(sealed), nonceLength) == 1 &&
        EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, bytes(secretKey),
                           bytes(sealed)) == 1 &&
        EVP_EncryptUpdate(context.get(), bytes(sealed, nonceLength), &length, bytes(text),
                          int(text.size())) == 1 &&
        EVP_EncryptFinal_ex(context.get(), bytes(sealed, nonceLength + length), &length) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagLength,
                            bytes(sealed, nonceLength + text.size())) == 1;
    if (!done)
        return std::nullopt;
    return mark + QLatin1String(sealed.toBase64());
}

std::optional<QString> Secrets::open(const QString &stored) const
{
    if (!stored.startsWith(mark))
        return stored;
    const QByteArray secretKey = key(false);
    QByteArray sealed = QByteArray::fromBase64(stored.sliced(mark.size()).toLatin1());
    // seal() never encrypts an empty text, so a length of 0 or less means that the value was cut
    // short or damaged.
    const qsizetype textLength = sealed.size() - nonceLength - tagLength;
    if (secretKey.isEmpty() || textLength <= 0)
        return std::nullopt;

    QByteArray text(textLength, '\0');
    const Cipher context = cipher();
    int length = 0;
    // The tag must be set before the final step, which checks it. Only when that succeeds do key,
    // nonce and text belong together, so nothing decrypted is returned earlier.
    const bool done = EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr,
                                         bytes(secretKey), bytes(sealed)) == 1 &&
                      EVP_DecryptUpdate(context.get(), bytes(text), &length,
                                        bytes(sealed, nonceLength), int(textLength)) == 1 &&
                      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagLength,
                                          bytes(sealed, nonceLength + textLength)) == 1 &&
                      EVP_DecryptFinal_ex(context.get(), bytes(text, length), &length) == 1;
    if (!done)
        return std::nullopt;
    return QString::fromUtf8(text);
}

bool Secrets::replaceLostKey() const
{
    if (QFile::exists(m_keyFileName))
        return false;
    const IniFile settings(m_settingsFileName);
    const QStringList sections = settings.ReadSections();
    const bool hasSecrets =
        std::any_of(sections.begin(), sections.end(), [&](const QString &section) {
            // The equals sign ties the mark to the beginning of a value, so that one further
            // inside doesn't count.
            return !settings.ReadSectionValues(section).filter('=' + mark).isEmpty();
        });
    // No key is made when nothing is sealed. The new key can't decrypt the old values: open()
    // returns nothing for them until they are sealed again.
    return hasSecrets && !key(true).isEmpty();
}
