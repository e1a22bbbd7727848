/*
 * Collects certificates with private keys from the PEM and PKCS#12 files of one folder. A PKCS#12
 * file yields certificate and key at once, while a PEM entry gets its key only in unlock().
 * PKCS#12 files and encrypted PEM keys go through open(), which tries the remembered pass phrase,
 * asks if allowed, and keeps either the one that worked or the refusal. Refusals last until the
 * timer sees the command end or retryDeclined() is called.
 */
#include "key_folder.h"

#include "activity.h"
#include "gost_engine.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QThread>

#include <openssl/pem.h>

#include <chrono>

using namespace std::chrono_literals;

namespace
{
constexpr int attempts = 3;
constexpr auto commandEndCheck = 100ms;

QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

BioHandle reader(const QByteArray &bytes)
{
    // The BIO reads the array's own memory without copying it, so the bytes must outlive the
    // handle.
    return BioHandle(BIO_new_mem_buf(bytes.constData(), int(bytes.size())));
}

bool holdsKey(const QByteArray &pem)
{
    // Only the end of the heading is compared, so "BEGIN PRIVATE KEY", "BEGIN ENCRYPTED PRIVATE
    // KEY" and "BEGIN RSA PRIVATE KEY" all count.
    return pem.contains("PRIVATE KEY-----");
}

int givePassPhrase(char *buffer, int size, int, void *passPhrase)
{
    const auto &bytes = *static_cast<const QByteArray *>(passPhrase);
    const int length = int(qMin<qsizetype>(bytes.size(), size));
    memcpy(buffer, bytes.constData(), size_t(length));
    return length;
}

bool opens(PKCS12 *file, const QByteArray &passPhrase)
{
    // PKCS#12 derives different MAC keys from an empty pass phrase and from none at all, and files
    // without protection come in both kinds, so an empty one is tried both ways.
    return PKCS12_verify_mac(file, passPhrase.constData(), -1) ||
           (passPhrase.isEmpty() && PKCS12_verify_mac(file, nullptr, 0));
}
} // namespace

KeyFolder::KeyFolder(QString folder, AskPassPhrase ask, OSSL_LIB_CTX *library)
    : m_folder(std::move(folder))
    , m_ask(std::move(ask))
    , m_library(library)
{
    m_commandEnd.callOnTimeout([this] { checkCommandEnd(); });
}

std::vector<KeyEntry> KeyFolder::entries(Asking asking)
{
    m_problem.clear();
    std::vector<KeyEntry> entries;
    if (m_folder.isEmpty())
        return entries;
    const QFileInfoList files = QDir(m_folder).entryInfoList(
        {"*.pem", "*.crt", "*.p12", "*.pfx"}, QDir::Files | QDir::Readable, QDir::Name);
    for (const QFileInfo &file : files) {
        const QString suffix = file.suffix().toLower();
        const bool isPem = suffix == "pem" || suffix == "crt";
        if (auto entry = isPem ? readPem(file.filePath()) : readPkcs12(file.filePath(), asking))
            entries.push_back(std::move(*entry));
    }
    return entries;
}

std::optional<KeyEntry> KeyFolder::readPem(const QString &file) const
{
    const QByteArray pem = contentOf(file);
    const QFileInfo info(file);
    // A file without a key of its own is paired with its neighbour: shop.crt goes with shop.key,
    // and is left out when that is missing.
    const QString keyFile =
        holdsKey(pem) ? file : info.dir().filePath(info.completeBaseName() + ".key");
    if (!QFileInfo::exists(keyFile))
        return {};

    const GostEngine gost;
    KeyEntry entry{nullptr, X509ListHandle(sk_X509_new_null()), nullptr, keyFile};
    const BioHandle bio = reader(pem);
    while (true) {
        X509 *certificate = X509_new_ex(m_library, nullptr);
        // The first failed read ends the loop, and the end of the data is such a failure too; the
        // object made for that read is then freed.
        if (!PEM_read_bio_X509(bio.get(), &certificate, nullptr, nullptr)) {
            X509_free(certificate);
            break;
        }
        // The order in the file matters: the first certificate is taken as the key's own, those
        // after it as issuers.
        if (!entry.certificate)
            entry.certificate.reset(certificate);
        else
            sk_X509_push(entry.issuers.get(), certificate);
    }
    if (!entry.certificate)
        return {};
    return entry;
}

std::optional<KeyEntry> KeyFolder::readPkcs12(const QString &file, Asking asking)
{
    const QByteArray bytes = contentOf(file);
    PKCS12 *read = PKCS12_init_ex(NID_pkcs7_data, m_library, nullptr);
    const bool isPkcs12 = d2i_PKCS12_bio(reader(bytes).get(), &read);
    // Owned only from here on, because a failed read may have freed the object and set the pointer
    // to null.
    const Pkcs12Handle pkcs12(read);
    if (!isPkcs12)
        return {};

    EVP_PKEY *key = nullptr;
    X509 *certificate = nullptr;
    STACK_OF(X509) *issuers = nullptr;
    // Kept apart from the callback's answer, which only says whether the pass phrase fits. A file
    // that fits but can't be parsed must not make open() ask again.
    bool isRead = false;
    const bool isOpen = open(file, asking, [&](const QByteArray &passPhrase) {
        const GostEngine gost;
        if (!opens(pkcs12.get(), passPhrase))
            return false;
        isRead = PKCS12_parse(pkcs12.get(), passPhrase.constData(), &key, &certificate, &issuers);
        return true;
    });
    KeyEntry entry{X509Handle(certificate), X509ListHandle(issuers), KeyHandle(key), file};
    if (isOpen && !isRead)
        m_problem = GostEngine::problem();
    if (!entry.certificate || !entry.key)
        return {};
    return entry;
}

bool KeyFolder::unlock(KeyEntry &entry, Asking asking)
{
    m_problem.clear();
    if (entry.key)
        return true;

    const QByteArray pem = contentOf(entry.keyFile);
    const auto readKey = [&](QByteArray passPhrase) {
        const GostEngine gost;
        entry.key.reset(PEM_read_bio_PrivateKey_ex(reader(pem).get(), nullptr, givePassPhrase,
                                                   &passPhrase, m_library, nullptr));
        return entry.key != nullptr;
    };
    // PEM names the encryption in clear text, so a key without it is read at once and no question
    // is asked.
    if (pem.contains("ENCRYPTED"))
        return open(entry.keyFile, asking, readKey);
    if (!readKey({}))
        m_problem = "Не удалось прочитать ключ из файла " + QFileInfo(entry.keyFile).fileName();
    return entry.key != nullptr;
}

/// Tries the pass phrase known from before, or none, and then those that the user gives.
bool KeyFolder::open(const QString &file, Asking asking, const TryPassPhrase &opens)
{
    if (opens(m_passPhrases.value(file)))
        return true;
    if (asking == Asking::No)
        return false;

    const QString name = QFileInfo(file).fileName();
    // A file declined earlier in this command skips the loop and only reports the stored reason.
    // The second and third questions pass true to m_ask, as an answer has failed by then.
    for (int i = 0; i < attempts && !m_declined.contains(file); ++i) {
        const std::optional<QString> passPhrase = m_ask(name, i > 0);
        if (!passPhrase) {
            decline(file, "Пароль к файлу " + name + " не введён");
        } else if (opens(passPhrase->toUtf8())) {
            m_passPhrases.insert(file, passPhrase->toUtf8());
            m_hasDeclined = false;
            return true;
        }
    }
    if (!m_declined.contains(file))
        decline(file, "Пароль к файлу " + name + " неверен");
    m_problem = m_declined.value(file);
    return false;
}

/// One command may sign many times, and the user has answered for all of them.
void KeyFolder::decline(const QString &file, const QString &problem)
{
    m_declined.insert(file, problem);
    m_hasDeclined = true;
    m_commandLevel = QThread::currentThread()->loopLevel();
    m_commandEnd.start(commandEndCheck);
}

/// The command has ended when the event loop in which it began goes on, with nothing running.
void KeyFolder::checkCommandEnd()
{
    // A refusal at loop level 2 stays while a nested loop runs at level 3, and goes at the first
    // tick at level 2 or lower when no activity is running.
    if (!Activity::instance().isRunning() &&
        QThread::currentThread()->loopLevel() <= m_commandLevel)
        retryDeclined();
}

void KeyFolder::retryDeclined()
{
    m_commandEnd.stop();
    // m_hasDeclined stays set on purpose of its meaning: it falls only when a pass phrase that was
    // asked for works.
    m_declined.clear();
}
