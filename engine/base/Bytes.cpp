/*
 * Wraps libcrypto, zlib and liblzma behind functions that take and return whole byte strings. The
 * digests share one helper that ends in hexadecimal text, and both unpackers feed a common loop
 * that collects output chunk by chunk and enforces the caller's limit. Bad input to a decoder
 * gives an empty optional, whereas a library that cannot start or do its work raises an exception.
 * No state outlives a call.
 */
#include "engine/base/Bytes.h"

#include "engine/base/Errors.h"

#include <lzma.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <algorithm>
#include <functional>
#include <memory>

namespace engine {
namespace {

constexpr size_t kChunk = 64 << 10;
constexpr uint64_t kLzmaMemory = 256 << 20; // a damaged header may ask for any amount

const unsigned char* Data(std::string_view bytes)
{
    return reinterpret_cast<const unsigned char*>(bytes.data());
}

// The buffer has room for the largest digest libcrypto knows, and only the `size` bytes actually
// written are turned into digits. A refusal is possible for a single kind, for example where the
// system's policy forbids MD5.
std::string Digest(const EVP_MD* kind, std::string_view bytes)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr))
        throw Error("this machine's libcrypto refuses a digest");
    return ToHex({reinterpret_cast<const char*>(digest), size});
}

// What one call of an unpacker achieved. The chunk counts with End as well as with More, so the
// last bytes may arrive together with End; Damaged discards everything unpacked so far.
enum class Step { More, End, Damaged };

// `unpack` fills the chunk and says how many bytes it put there.
std::optional<std::string> UnpackAll(
    size_t most, const std::function<Step(unsigned char* chunk, size_t& size)>& unpack)
{
    std::string unpacked;
    const auto chunk = std::make_unique<unsigned char[]>(kChunk);
    for (Step step = Step::More; step != Step::End;) {
        size_t size = 0;
        step = unpack(chunk.get(), size);
        // Tested before appending, so `unpacked` never exceeds `most` and the subtraction cannot
        // wrap. With a limit of 100000, a full first chunk of 65536 leaves 34464, and a second
        // chunk of 40000 ends the work.
        if (step == Step::Damaged || size > most - unpacked.size())
            return std::nullopt;
        unpacked.append(reinterpret_cast<const char*>(chunk.get()), size);
    }
    return unpacked;
}

}

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }

std::string Sha1(std::string_view bytes) { return Digest(EVP_sha1(), bytes); }

std::string Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

std::string Sha512(std::string_view bytes) { return Digest(EVP_sha512(), bytes); }

uint32_t Crc32(std::string_view bytes)
{
    return static_cast<uint32_t>(crc32_z(0, Data(bytes), bytes.size()));
}

std::string ToHex(std::string_view bytes)
{
    constexpr char kDigits[] = "0123456789abcdef";
    std::string hex;
    hex.reserve(bytes.size() * 2);
    // The byte must be unsigned: as a signed char, 0xAF would be negative and its shifted value
    // would index before the digits. Here it gives 10 and 15, hence "af".
    for (const unsigned char byte : bytes) {
        hex += kDigits[byte >> 4];
        hex += kDigits[byte & 15];
    }
    return hex;
}

std::string ToBase64(std::string_view bytes)
{
    // Every started group of three bytes becomes four digits: 4 bytes need 8 digits, so 9
    // characters are reserved and the resize keeps 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // and the zero that ends a C text
    text.resize(EVP_EncodeBlock(
        reinterpret_cast<unsigned char*>(text.data()), Data(bytes), static_cast<int>(bytes.size())));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text)
{
    constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    // Without a '=' the search yields npos, which the minimum turns into the whole length, so the
    // padding is 0.
    const size_t digits = std::min(text.find('='), text.size());
    const size_t padding = text.size() - digits;
    // The text is checked in full here because EVP_DecodeBlock tolerates surrounding blanks and
    // does not report how much padding there was. Up to two '=' may stand at the very end; empty
    // text passes and gives empty bytes.
    if (text.size() % 4 || padding > 2 || text.substr(digits) != std::string_view("==").substr(0, padding)
        || text.substr(0, digits).find_first_not_of(kDigits) != std::string_view::npos)
        return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    EVP_DecodeBlock(
        reinterpret_cast<unsigned char*>(bytes.data()), Data(text), static_cast<int>(text.size()));
    // The decoder writes a zero byte for each '=', which must go: "TQ==" decodes to three bytes,
    // of which only "M" stays.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string Gzip(std::string_view bytes)
{
    z_stream stream{};
    // Adding 16 to the window bits asks zlib for a gzip header and trailer instead of its own
    // format.
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS + 16, 8, Z_DEFAULT_STRATEGY)
        != Z_OK)
        throw std::bad_alloc();
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = const_cast<unsigned char*>(Data(bytes));
    stream.avail_in = static_cast<unsigned int>(bytes.size());
    stream.next_out = reinterpret_cast<unsigned char*>(packed.data());
    stream.avail_out = static_cast<unsigned int>(packed.size());
    deflate(&stream, Z_FINISH); // in one go, since the bound leaves room for all
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> Gunzip(std::string_view bytes, size_t most)
{
    z_stream stream{};
    if (inflateInit2(&stream, MAX_WBITS + 16) != Z_OK)
        throw std::bad_alloc();
    // Releases the decoder's memory on every way out, including the early return for damaged input
    // and an exception while the result grows.
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);
    stream.next_in = const_cast<unsigned char*>(Data(bytes));
    stream.avail_in = static_cast<unsigned int>(bytes.size());
    return UnpackAll(most, [&](unsigned char* chunk, size_t& size) {
        stream.next_out = chunk;
        stream.avail_out = kChunk;
        // Input that stops too early ends the loop too: once inflate can make no progress it
        // returns Z_BUF_ERROR, which counts as damaged. Empty input takes the same path.
        const int result = inflate(&stream, Z_NO_FLUSH);
        size = kChunk - stream.avail_out;
        // The reset keeps the input position, so the next call starts at the following gzip
        // header. Trailing bytes that are no gzip data therefore make the whole input damaged.
        if (result == Z_STREAM_END && stream.avail_in) // several files one after another count as one
            return inflateReset(&stream) == Z_OK ? Step::More : Step::Damaged;
        return result == Z_STREAM_END ? Step::End : result == Z_OK ? Step::More : Step::Damaged;
    });
}

std::string PackLzma(std::string_view bytes)
{
    lzma_options_lzma options;
    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT) || lzma_alone_encoder(&stream, &options) != LZMA_OK)
        throw std::bad_alloc();
    const std::unique_ptr<lzma_stream, decltype(&lzma_end)> end(&stream, &lzma_end);
    std::string packed(bytes.size() + bytes.size() / 2 + 256, '\0'); // more than it can need
    stream.next_in = Data(bytes);
    stream.avail_in = bytes.size();
    stream.next_out = reinterpret_cast<unsigned char*>(packed.data());
    stream.avail_out = packed.size();
    // All input is offered at once, so anything but the end of the stream, a full output buffer
    // included, is a failure.
    if (lzma_code(&stream, LZMA_FINISH) != LZMA_STREAM_END)
        throw Error("LZMA cannot pack");
    packed.resize(stream.total_out);
    // The length stands in bytes 5 to 12, lowest byte first: 300 bytes are written as 0x2C, 0x01
    // and six zeros.
    for (size_t i = 0; i < 8; ++i) // the header's length, which the encoder leaves open
        packed[5 + i] = static_cast<char>(uint64_t{bytes.size()} >> (8 * i));
    return packed;
}

std::optional<std::string> UnpackLzma(std::string_view bytes, size_t most)
{
    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_auto_decoder(&stream, kLzmaMemory, LZMA_CONCATENATED) != LZMA_OK)
        throw std::bad_alloc();
    const std::unique_ptr<lzma_stream, decltype(&lzma_end)> end(&stream, &lzma_end);
    stream.next_in = Data(bytes);
    stream.avail_in = bytes.size();
    return UnpackAll(most, [&](unsigned char* chunk, size_t& size) {
        stream.next_out = chunk;
        stream.avail_out = kChunk;
        // LZMA_FINISH is right from the first call since the whole input is present, and with
        // LZMA_CONCATENATED the decoder needs it to report the end. Truncated input and a header
        // that asks for more than kLzmaMemory both come back as errors, hence Damaged.
        const lzma_ret result = lzma_code(&stream, LZMA_FINISH);
        size = kChunk - stream.avail_out;
        return result == LZMA_STREAM_END ? Step::End : result == LZMA_OK ? Step::More : Step::Damaged;
    });
}

std::string RandomBytes(size_t count)
{
    std::string bytes(count, '\0');
    // Only 1 means success; any other result must throw, or the caller would get the zeros the
    // string was filled with.
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1)
        throw Error("the system gives no random numbers");
    return bytes;
}

}
