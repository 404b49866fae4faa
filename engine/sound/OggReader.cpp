/*
 * Lets vorbisfile decode a sound that lies in memory, through callbacks that read, seek and tell
 * within _ogg. The constructor opens the file and refuses what the rest cannot handle, so the
 * other methods can count on one stream with samples in it. The library keeps the address of this
 * reader for its callbacks, so the reader must stay where it was made.
 */
#include "engine/sound/OggReader.h"

#include "engine/base/Errors.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstdio>

namespace engine {
namespace {

void Close(OggVorbis_File* file)
{
    ov_clear(file);
    delete file;
}

}

OggReader::OggReader(std::string_view ogg, std::string name)
    : _ogg(ogg)
    , _name(std::move(name))
    , _file(new OggVorbis_File{}, Close)
{
    const auto read = [](void* to, size_t size, size_t count, void* source) {
        OggReader& self = *static_cast<OggReader*>(source);
        // Copies at most what is left; at the end this is 0 bytes, which the library takes as the
        // end of the file.
        const size_t bytes = self._ogg.copy(static_cast<char*>(to), size * count, self._position);
        self._position += bytes;
        return bytes / size;
    };
    const auto seek = [](void* source, ogg_int64_t offset, int from) {
        OggReader& self = *static_cast<OggReader*>(source);
        const size_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? self._position : self._ogg.size();
        // A negative offset wraps round and comes out right: 100 with -30 gives 70. A place before
        // the beginning becomes a huge number and is refused below.
        const size_t position = start + static_cast<size_t>(offset);
        if (position > self._ogg.size())
            return -1;
        self._position = position;
        return 0;
    };
    const auto tell = [](void* source) {
        return static_cast<long>(static_cast<OggReader*>(source)->_position);
    };
    if (ov_open_callbacks(this, _file.get(), nullptr, 0, {read, seek, nullptr, tell}) != 0)
        Fail("not an Ogg Vorbis file");
    // With a single stream, channels and rate hold for the whole file.
    if (ov_streams(_file.get()) != 1 || Channels() > 2 || Rate() <= 0)
        Fail("not one stream of one or two channels");
    if (Frames() <= 0)
        Fail("empty");
}

OggReader::~OggReader() = default;

int OggReader::Channels() const { return _file->vi->channels; }
int OggReader::Rate() const { return static_cast<int>(_file->vi->rate); }
int64_t OggReader::Frames() const { return ov_pcm_total(_file.get(), -1); }

void OggReader::Seek(int64_t frame)
{
    if (ov_pcm_seek(_file.get(), std::clamp<int64_t>(frame, 0, Frames())) != 0)
        Fail("damaged");
}

size_t OggReader::Read(std::span<int16_t> samples, bool loops)
{
    constexpr size_t kMostAtOnce = 4096;
    size_t done = 0;
    bool isRewound = false;
    // ov_read may give less than was asked for, so it is called until the samples are full. A
    // result of 0 is the end of the file.
    while (done < samples.size()) {
        const auto room = static_cast<int>(std::min(samples.size() - done, kMostAtOnce) * sizeof(int16_t));
        const long bytes =
            ov_read(_file.get(), reinterpret_cast<char*>(&samples[done]), room, 0, 2, 1, nullptr);
        // An end straight after a rewind means that nothing can be decoded; without this check a
        // loop would go on forever.
        if (bytes < 0 || (bytes == 0 && isRewound))
            Fail("damaged");
        if (bytes == 0 && !loops)
            break;
        isRewound = bytes == 0;
        if (isRewound)
            Seek(0);
        done += static_cast<size_t>(bytes) / sizeof(int16_t);
    }
    return done;
}

void OggReader::Fail(const char* fault) const { throw Error("sound " + _name + ": " + fault); }

}
