#pragma once

#include <filesystem>
#include <memory>
#include <string>

struct ssl_ctx_st;

namespace server {

// The key with which a server speaks TLS 1.3. Nobody has signed it: a game knows it by the fingerprint in its
// invitation. Any thread may use it.
class ServerKey {
public:
    // Makes the key when the file is missing, and lets only its owner read it. Throws when the file is
    // damaged or cannot be written, because another key would lock all guests out.
    explicit ServerKey(const std::filesystem::path& file);

    const std::string& Fingerprint() const { return _fingerprint; } // the SHA-256 of the public key
    ssl_ctx_st* Context() const { return _context.get(); }

private:
    std::string _fingerprint;
    std::shared_ptr<ssl_ctx_st> _context;
};

}
