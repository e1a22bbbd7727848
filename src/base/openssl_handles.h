/*
 * Gives OpenSSL objects an owner that frees them on every way out, through the free function named
 * in the handle's type.
 */
#pragma once

#include <openssl/bio.h>
#include <openssl/cms.h>
#include <openssl/evp.h>
#include <openssl/pkcs12.h>
#include <openssl/x509.h>

#include <memory>

/// Frees an OpenSSL object with the function made for it.
template <auto free>
struct OpenSslDeleter {
    template <typename T>
    void operator()(T *object) const
    {
        free(object);
    }
};
// Frees the certificates along with their list, so one that is still owned elsewhere needs a
// reference of its own before it is pushed.
inline void freeCertificates(STACK_OF(X509) * certificates)
{
    sk_X509_pop_free(certificates, X509_free);
}

using BioHandle = std::unique_ptr<BIO, OpenSslDeleter<BIO_free>>;
using CmsHandle = std::unique_ptr<CMS_ContentInfo, OpenSslDeleter<CMS_ContentInfo_free>>;
using KeyHandle = std::unique_ptr<EVP_PKEY, OpenSslDeleter<EVP_PKEY_free>>;
using Pkcs12Handle = std::unique_ptr<PKCS12, OpenSslDeleter<PKCS12_free>>;
using X509Handle = std::unique_ptr<X509, OpenSslDeleter<X509_free>>;
using X509ListHandle = std::unique_ptr<STACK_OF(X509), OpenSslDeleter<freeCertificates>>;
