// OpenSSL 3 calls engines deprecated, but the GOST provider that should follow can't sign yet.
#define OPENSSL_SUPPRESS_DEPRECATED

#include "gost_engine.h"

#include <openssl/engine.h>
#include <openssl/err.h>

namespace
{
void withdraw(ENGINE *engine)
{
    ENGINE_unregister_pkey_asn1_meths(engine);
    ENGINE_unregister_pkey_meths(engine);
    ENGINE_unregister_digests(engine);
    ENGINE_unregister_ciphers(engine);
}

/// Loaded when first needed and kept for the run; null when it isn't installed.
ENGINE *gost()
{
    static ENGINE *engine = nullptr;
    if (engine)
        return engine;
    ENGINE *found = ENGINE_by_id("gost");
    if (found && ENGINE_init(found))
        engine = found;
    if (found)
        withdraw(found); // it registers itself when it is loaded
    ERR_clear_error();
    return engine;
}
} // namespace

GostEngine::GostEngine()
{
    if (ENGINE *engine = gost()) {
        ENGINE_register_pkey_asn1_meths(engine);
        ENGINE_register_pkey_meths(engine);
        ENGINE_register_digests(engine);
        ENGINE_register_ciphers(engine);
    }
}

GostEngine::~GostEngine()
{
    if (ENGINE *engine = gost())
        withdraw(engine);
    // A library that looks at the error queue later would take these errors for its own.
    ERR_clear_error();
}

QString GostEngine::problem()
{
    if (gost())
        return {};
    return "Не установлен модуль OpenSSL для алгоритмов ГОСТ. "
           "Установите пакет libengine-gost-openssl.";
}
