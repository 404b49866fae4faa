#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

struct OggVorbis_File;

namespace engine {

// Decodes an Ogg Vorbis file piece by piece. The bytes must outlive it, and one thread at a time uses it.
// What is damaged throws an error with the name of the sound.
class OggReader {
public:
    OggReader(std::string_view ogg, std::string name);
    ~OggReader();
    OggReader(const OggReader&) = delete;
    OggReader& operator=(const OggReader&) = delete;

    int Channels() const; // 1 or 2
    int Rate() const; // samples a second
    int64_t Frames() const; // samples of one channel in the whole file

    void Seek(int64_t frame);
    // Fills `samples` with those of all channels in turn and returns their number, which is smaller only at
    // the end of the file. With `loops` the first sample follows the last.
    size_t Read(std::span<int16_t> samples, bool loops = false);

private:
    [[noreturn]] void Fail(const char* fault) const;

    const std::string_view _ogg;
    const std::string _name;
    size_t _position = 0; // within _ogg
    std::unique_ptr<OggVorbis_File, void (*)(OggVorbis_File*)> _file;
};

}
