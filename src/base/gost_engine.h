#pragma once

#include <QString>

/// Lends OpenSSL the GOST algorithms for as long as the object lives.
///
/// Not longer, because the TLS of this process would then offer GOST ciphers to the servers, and
/// they might answer with a certificate that nobody here can check. So no request is sent, and no
/// dialog shown, while one lives. They don't nest.
class GostEngine
{
public:
    GostEngine();
    ~GostEngine();
    GostEngine(const GostEngine &) = delete;
    GostEngine &operator=(const GostEngine &) = delete;

    /// What the user has to do before GOST certificates can sign; empty when nothing.
    static QString problem();
};
