#include "server/ServerKey.h"

#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"

#include <openssl/pem.h>
#include <openssl/ssl.h>

namespace server {
namespace {

namespace fs = std::filesystem;

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Memory = std::unique_ptr<BIO, decltype(&BIO_free)>;

constexpr long kCertificateLife = 10L * 365 * 86400; // seconds

// Returns what the function writes of the key, or nothing when it fails.
template <class F>
std::string Written(F write)
{
    const Memory memory(BIO_new(BIO_s_mem()), &BIO_free);
    if (!write(memory.get()))
        return {};
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &bytes);
    return {bytes, static_cast<size_t>(size)};
}

void MakeKey(const fs::path& file)
{
    const Key key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
    const std::string text = Written([&](BIO* to) {
        return PEM_write_bio_PrivateKey(to, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    });
    if (text.empty() || !engine::WriteFile(file, text, engine::Access::OwnerOnly))
        throw engine::Error("cannot write " + file.string());
}

Key ReadKey(const fs::path& file)
{
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
    const std::string text = engine::ReadFile(file).value_or("");
    const Memory memory(BIO_new_mem_buf(text.data(), static_cast<int>(text.size())), &BIO_free);
    Key key(PEM_read_bio_PrivateKey(memory.get(), nullptr, nullptr, nullptr), &EVP_PKEY_free);
    if (!key)
        throw engine::Error(
            file.string() + " is damaged. Put a copy of it back, or remove it and invite everybody anew.");
    return key;
}

// TLS wants a certificate around the key. It says nothing, and is made anew at every start.
bool UseKey(SSL_CTX* context, EVP_PKEY* key)
{
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
    X509* const made = certificate.get();
    X509_NAME* const name = X509_get_subject_name(made);
    return X509_NAME_add_entry_by_txt(
               name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Touchline"), -1, -1, 0)
        && X509_set_issuer_name(made, name) && X509_gmtime_adj(X509_getm_notBefore(made), 0)
        && X509_gmtime_adj(X509_getm_notAfter(made), kCertificateLife) && X509_set_pubkey(made, key)
        && X509_sign(made, key, EVP_sha256()) && SSL_CTX_use_certificate(context, made)
        && SSL_CTX_use_PrivateKey(context, key);
}

}

ServerKey::ServerKey(const fs::path& file)
    : _context(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free)
{
    if (!fs::exists(file))
        MakeKey(file);
    const Key key = ReadKey(file);
    _fingerprint = engine::Sha256(Written([&](BIO* to) { return i2d_PUBKEY_bio(to, key.get()); }));
    if (!_context || !SSL_CTX_set_min_proto_version(Context(), TLS1_3_VERSION)
        || !UseKey(Context(), key.get()))
        throw engine::Error("TLS cannot be used with " + file.string());
    SSL_CTX_set_num_tickets(Context(), 0); // Every connection shows the key.
    SSL_CTX_set_mode(Context(), SSL_MODE_RELEASE_BUFFERS);
    // Otherwise one read goes on for as long as records without data come, and nobody looks at the time.
    SSL_CTX_clear_mode(Context(), SSL_MODE_AUTO_RETRY);
}

}
