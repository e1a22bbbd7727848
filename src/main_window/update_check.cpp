#include "update_check.h"

#include "hosts.h"
#include "http_client.h"
#include "ini_file.h"
#include "openssl_handles.h"
#include "whole_file.h"

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSaveFile>

#include <cstdio>

namespace
{
const uchar *data(const QByteArray &bytes)
{
    return reinterpret_cast<const uchar *>(bytes.constData());
}

HttpRequest request(const QString &url)
{
    HttpRequest request;
    request.url = url;
    request.keepAliveSeconds = 300;
    request.awaited = "сайт обновлений";
    request.logged = HttpRequest::Logged::Never;
    return request;
}

bool isSigned(const QByteArray &program, const QByteArray &signature, const QByteArray &publicKey)
{
    const QByteArray encoded = QByteArray::fromBase64(publicKey);
    const uchar *position = data(encoded);
    const KeyHandle key(d2i_PUBKEY(nullptr, &position, encoded.size()));
    if (!key || !EVP_PKEY_is_a(key.get(), "ED25519"))
        return false;
    const std::unique_ptr<EVP_MD_CTX, OpenSslDeleter<EVP_MD_CTX_free>> check(EVP_MD_CTX_new());
    return EVP_DigestVerifyInit(check.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(check.get(), data(signature), size_t(signature.size()), data(program),
                            size_t(program.size())) == 1;
}

bool renameFile(const QString &from, const QString &to)
{
    return std::rename(QFile::encodeName(from).constData(), QFile::encodeName(to).constData()) == 0;
}
} // namespace

QString FileVersionText()
{
    return QCoreApplication::applicationVersion();
}

UpdateCheck::UpdateCheck(const IniFile &settings, ExchangeLog &log, QString programFile)
    : m_log(log)
    , m_site(serviceUrl(settings, Service::Maker, {}))
    , m_publicKey(settings.ReadString("Maker", "PublicKey").toLatin1())
    , m_programFile(std::move(programFile))
{
}

QString UpdateCheck::inProgramFolder(const QString &name) const
{
    return QFileInfo(m_programFile).absolutePath() + '/' + name;
}

std::optional<QString> UpdateCheck::offeredVersion() const
{
    const HttpReply reply = HttpClient(m_log).send(request(m_site + "/files/VersionGondavel.txt"));
    // A network that wants a login answers every request with a page of its own.
    static const QRegularExpression version("^\\d+\\.\\d+\\.\\d+\\.\\d+\\s*$");
    if (reply.code != 200 || !version.match(reply.text()).hasMatch())
        return std::nullopt;
    return reply.text();
}

UpdateCheck::Download
UpdateCheck::download(const std::function<bool(qint64, qint64)> &progress) const
{
    // First of all, so that nobody waits for a program that can't be stored.
    QSaveFile file(inProgramFolder("GondavelNew.exe"));
    if (!file.open(QIODevice::WriteOnly))
        return Download::Failed;

    HttpClient client(m_log);
    HttpRequest wanted = request(m_site + "/files/Gondavel.exe");
    wanted.headers = {"Accept:application/exe"};
    wanted.progress = progress;
    wanted.wholeSeconds = 3600;
    wanted.mostBytes = 512 << 20;
    const HttpReply program = client.send(wanted);
    if (program.code != 200)
        return Download::Failed;
    wanted.url = m_site + "/files/Gondavel.exe.sig";
    wanted.headers.clear();
    const HttpReply signature = client.send(wanted);
    if (signature.code == 0)
        return Download::Failed;
    if (signature.code != 200 || !isSigned(program.body, signature.body, m_publicKey))
        return Download::NotSigned;

    file.write(program.body);
    const bool isUsable = file.setPermissions(QFile::permissions(m_programFile));
    return isUsable && commitWhole(file) ? Download::Ready : Download::Failed;
}

bool UpdateCheck::StartProgramSwap() const
{
    const QString old = inProgramFolder("GondavelOld");
    if (!renameFile(m_programFile, old))
        return false;
    if (renameFile(inProgramFolder("GondavelNew.exe"), m_programFile))
        return true;
    renameFile(old, m_programFile);
    return false;
}
