#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Digests, encodings and compression of byte strings.
namespace engine {

// Lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);
std::string Sha1(std::string_view bytes);
std::string Sha256(std::string_view bytes);
std::string Sha512(std::string_view bytes);

std::string ToHex(std::string_view bytes);
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

// Empty when the input is damaged or unpacks to more than `most` bytes.
std::string Gzip(std::string_view bytes);
std::optional<std::string> Gunzip(std::string_view bytes, size_t most = 64 << 20);
std::string PackLzma(std::string_view bytes); // .lzma
std::optional<std::string> UnpackLzma(std::string_view bytes, size_t most = 64 << 20); // .lzma and .xz

// From the system's generator, fit for secrets.
std::string RandomBytes(size_t count);

}
