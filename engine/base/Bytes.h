#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Digests, encodings and compression of byte strings.
namespace engine {

// The digests are returned as lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);
std::string Sha1(std::string_view bytes);
std::string Sha256(std::string_view bytes);
std::string Sha512(std::string_view bytes);
uint32_t Crc32(std::string_view bytes); // finds damage, but no forgery

std::string ToHex(std::string_view bytes);
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);

// Unpacking returns nothing when the input is damaged or grows to more than `most` bytes.
std::string Gzip(std::string_view bytes);
std::optional<std::string> Gunzip(std::string_view bytes, size_t most = 64 << 20);
std::string PackLzma(std::string_view bytes); // .lzma
std::optional<std::string> UnpackLzma(std::string_view bytes, size_t most = 64 << 20); // .lzma and .xz

// Returns bytes from the system's generator, which are fit for secrets.
std::string RandomBytes(size_t count);

}
