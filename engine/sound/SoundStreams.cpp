/*
 * Keeps OpenAL sources supplied with samples that are decoded shortly before they are heard. The
 * worker wakes when told to or after a pause, and has each stream take back the pieces that were
 * heard, refill them and queue them again. A stream with nothing left in its queue is dropped.
 * Callers and worker share the map under one mutex, which is held during decoding too, so no
 * stream is destroyed while it is being fed.
 */
#include "engine/sound/SoundStreams.h"

#include "engine/base/Errors.h"
#include "engine/sound/OggReader.h"
#include "engine/sound/SoundClip.h"

#include <AL/al.h>

#include <array>
#include <chrono>
#include <cmath>
#include <vector>

namespace engine {
namespace {

constexpr int kPieces = 8; // Together they last a second.
// Shorter than one piece of an eighth of a second, so the queue is topped up long before it runs
// dry.
constexpr auto kPause = std::chrono::milliseconds(60);

}

// The queue of one source. A loop is one run of samples, so nothing is heard where it begins anew.
class SoundStreams::Stream {
public:
    // One piece is an eighth of a second, rounded up by one sample per channel: at 48000 Hz in
    // stereo, 6001 * 2 = 12002 values.
    Stream(ALuint source, const Ref<SoundClip>& clip, double fromSeconds, bool loops)
        : Loops(loops)
        , _source(source)
        , _clip(clip)
        , _reader(clip->Ogg, clip->Name)
        , _samples(static_cast<size_t>((clip->Rate / kPieces + 1) * clip->Channels))
    {
        _reader.Seek(std::llround(fromSeconds * clip->Rate));
        alGenBuffers(kPieces, _buffers.data());
        _idle.assign(_buffers.begin(), _buffers.end());
    }

    ~Stream()
    {
        // OpenAL does not delete buffers that are still queued, so the source is stopped and its
        // queue detached first.
        alSourceStop(_source);
        alSourcei(_source, AL_BUFFER, 0);
        alDeleteBuffers(kPieces, _buffers.data());
    }

    // Returns false once everything has been heard.
    bool Feed()
    {
        // The state is asked first: a source that stops after it still has heard pieces in its queue.
        const bool isPlaying = Ask(AL_SOURCE_STATE) == AL_PLAYING;
        // Adds an empty entry to the idle list, into which OpenAL writes the number of the buffer
        // it gives back.
        for (ALint heard = Ask(AL_BUFFERS_PROCESSED); heard > 0; --heard)
            alSourceUnqueueBuffers(_source, 1, &_idle.emplace_back());
        while (!_idle.empty() && Queue(_idle.back()))
            _idle.pop_back();
        // All pieces are idle, so the queue is empty and nothing more could be read, be it at the
        // end or after an error.
        if (_idle.size() == kPieces)
            return false;
        // Starts the source the first time, and again if its queue ran dry before it was refilled.
        if (!isPlaying)
            alSourcePlay(_source);
        return true;
    }

    bool Loops;

private:
    ALint Ask(ALenum question) const
    {
        ALint answer = 0;
        alGetSourcei(_source, question, &answer);
        return answer;
    }

    bool Queue(ALuint buffer)
    {
        size_t count = 0;
        try {
            count = _reader.Read(_samples, Loops);
        } catch (const Error&) {
            return false;
        }
        if (count == 0)
            return false;
        alBufferData(buffer, _clip->Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, _samples.data(),
            static_cast<ALsizei>(count * sizeof(int16_t)), _clip->Rate);
        alSourceQueueBuffers(_source, 1, &buffer);
        return true;
    }

    const ALuint _source;
    const Ref<SoundClip> _clip;
    OggReader _reader;
    std::vector<int16_t> _samples; // of one piece
    std::array<ALuint, kPieces> _buffers{};
    std::vector<ALuint> _idle; // those that are not in the queue
};

SoundStreams::SoundStreams()
    : _thread([this] { Work(); })
{
}

SoundStreams::~SoundStreams()
{
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_one();
    _thread.join();
}

void SoundStreams::Play(unsigned source, const Ref<SoundClip>& clip, double fromSeconds, bool loops)
{
    // Opened before the lock is taken, so that the worker need not wait for it.
    auto stream = std::make_unique<Stream>(source, clip, fromSeconds, loops);
    const std::lock_guard lock(_mutex);
    // A former stream of this source is destroyed here and clears the source's queue. The new one
    // queues nothing before its first Feed, so its pieces are not lost.
    _streams[source] = std::move(stream);
    _changed.notify_one();
}

void SoundStreams::SetLoops(unsigned source, bool loops)
{
    const std::lock_guard lock(_mutex);
    if (const auto found = _streams.find(source); found != _streams.end())
        found->second->Loops = loops;
}

bool SoundStreams::Feeds(unsigned source) const
{
    const std::lock_guard lock(_mutex);
    return _streams.contains(source);
}

void SoundStreams::Stop(unsigned source)
{
    const std::lock_guard lock(_mutex);
    _streams.erase(source);
}

void SoundStreams::Work()
{
    for (std::unique_lock lock(_mutex); !_isEnding; _changed.wait_for(lock, kPause))
        std::erase_if(_streams, [](const auto& entry) { return !entry.second->Feed(); });
}

}
