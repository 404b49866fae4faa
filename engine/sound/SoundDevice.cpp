/*
 * Plays clips through OpenAL, each under a voice number that maps to one source. Decoded clips
 * share a buffer per clip, while long ones are handed to SoundStreams. Without a device there is
 * no Card, and Play, Change and Stop do nothing. Sources that ended are collected at the next
 * Play, so a caller may hold the number of a voice that is already gone.
 */
#include "engine/sound/SoundDevice.h"

#include "engine/base/Log.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundStreams.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <cmath>
#include <cstdlib>
#include <fcntl.h>
#include <map>
#include <optional>
#include <unistd.h>

namespace engine {
namespace {

SoundDevice* theDevice = nullptr;

// While it lasts, nothing that the sound's libraries print reaches the terminal.
class Silence {
public:
    Silence()
    {
        const int nowhere = ::open("/dev/null", O_WRONLY | O_CLOEXEC);
        ::dup2(nowhere, STDERR_FILENO);
        ::close(nowhere);
    }
    ~Silence()
    {
        ::dup2(_errors, STDERR_FILENO);
        ::close(_errors);
    }

private:
    // Initialised before the constructor's body runs, so it duplicates the real error output
    // before that is replaced.
    const int _errors = ::fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0);
};

}

struct SoundDevice::Card {
    ALCdevice* Device = nullptr;
    ALCcontext* Context = nullptr;
    // Holding the Ref keeps the clip alive, so its address cannot come to mean another clip while
    // it is a key here.
    std::map<const SoundClip*, std::pair<Ref<SoundClip>, ALuint>> Buffers;
    std::map<Voice, ALuint> Sources;
    Voice Last = 0;
    std::optional<SoundStreams> Streams; // once the context is there

    bool Open()
    {
        Device = alcOpenDevice(nullptr);
        Context = Device ? alcCreateContext(Device, nullptr) : nullptr;
        if (!Context || !alcMakeContextCurrent(Context))
            return false;
        Streams.emplace();
        return true;
    }

    // The order matters: streams end before their sources, and sources go before buffers, since
    // OpenAL does not delete a buffer that a source still uses. Each handle is checked because
    // Open may have failed halfway.
    ~Card()
    {
        Streams.reset();
        for (const auto& [voice, source] : Sources)
            alDeleteSources(1, &source);
        for (const auto& [clip, buffer] : Buffers)
            alDeleteBuffers(1, &buffer.second);
        alcMakeContextCurrent(nullptr);
        if (Context)
            alcDestroyContext(Context);
        if (Device)
            alcCloseDevice(Device);
    }

    ALuint BufferOf(const Ref<SoundClip>& clip)
    {
        auto& [kept, buffer] = Buffers[clip.Get()];
        if (!kept) {
            kept = clip;
            alGenBuffers(1, &buffer);
            alBufferData(buffer, clip->Channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                clip->Samples.data(), static_cast<ALsizei>(clip->Samples.size() * sizeof(int16_t)),
                clip->Rate);
        }
        return buffer;
    }

    void Apply(ALuint source, const Tone& tone)
    {
        alSourcef(source, AL_GAIN, tone.Gain);
        alSourcef(source, AL_PITCH, tone.Pitch);
        // Puts the sound on a half circle of radius 1 in front of the listener: a Pan of 0.6 gives
        // z = -0.8. Pan must stay within -1 and 1, or the root is NaN.
        alSource3f(source, AL_POSITION, tone.Pan, 0, tone.Pan == 0 ? 0 : -std::sqrt(1 - tone.Pan * tone.Pan));
        // A stream has to loop by its reader: AL_LOOPING would repeat the buffers queued on the
        // source, not the whole clip.
        if (Streams->Feeds(source))
            Streams->SetLoops(source, tone.Loops);
        else
            alSourcei(source, AL_LOOPING, tone.Loops);
    }

    void ForgetEnded()
    {
        std::erase_if(Sources, [this](const auto& entry) {
            // A streamed source is kept whatever its state, as long as Streams feeds it.
            if (Streams->Feeds(entry.second))
                return false;
            ALint state = AL_STOPPED;
            alGetSourcei(entry.second, AL_SOURCE_STATE, &state);
            if (state == AL_STOPPED)
                alDeleteSources(1, &entry.second);
            return state == AL_STOPPED;
        });
    }
};

SoundDevice::SoundDevice(Libraries libraries)
    : _card(std::make_unique<Card>())
{
    std::optional<Silence> silence;
    if (libraries == Libraries::Silent)
        silence.emplace();
    const bool isOpen = _card->Open();
    // The error output must be back before anything is logged.
    silence.reset();
    if (!isOpen) {
        _card.reset();
        Log(LogKind::Log, "no sound device: the game is silent");
    }
    theDevice = this;
    // A display that is lost ends the program at once. The sound must not go on while its library ends.
    [[maybe_unused]] static const int registered = std::atexit([] {
        if (theDevice)
            theDevice->_card.reset();
    });
}

SoundDevice::~SoundDevice() { theDevice = nullptr; }

SoundDevice* SoundDevice::Find() { return theDevice; }

SoundDevice::Voice SoundDevice::Play(const Ref<SoundClip>& clip, double fromSeconds, const Tone& tone)
{
    if (!_card)
        return 0;
    _card->ForgetEnded();
    // Clears an older error, so that the check below speaks of alGenSources alone.
    alGetError();
    ALuint source = 0;
    alGenSources(1, &source);
    if (alGetError() != AL_NO_ERROR) // more at once than the device can: this one is not heard
        return 0;
    // Makes the position that Apply sets count from the listener.
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(source, AL_GAIN, tone.Gain); // A stream starts by itself at any moment.
    // Counted up before use, so the first voice is 1 and 0 can mean that nothing plays.
    _card->Sources[++_card->Last] = source;
    if (clip->Ogg.empty()) {
        alSourcei(source, AL_BUFFER, static_cast<ALint>(_card->BufferOf(clip)));
        alSourcef(source, AL_SEC_OFFSET, static_cast<float>(fromSeconds));
        _card->Apply(source, tone);
        alSourcePlay(source);
    } else {
        _card->Streams->Play(source, clip, fromSeconds, tone.Loops);
        // Comes after Play here, because Apply asks Streams whether it feeds this source.
        _card->Apply(source, tone);
    }
    return _card->Last;
}

void SoundDevice::Change(Voice voice, const Tone& tone)
{
    if (!_card)
        return;
    // A voice of 0 or one that was collected is not found, and the call does nothing.
    if (const auto found = _card->Sources.find(voice); found != _card->Sources.end())
        _card->Apply(found->second, tone);
}

void SoundDevice::Stop(Voice voice)
{
    if (!_card)
        return;
    if (const auto found = _card->Sources.find(voice); found != _card->Sources.end()) {
        // Streams must let go of the source before it is deleted.
        _card->Streams->Stop(found->second);
        alDeleteSources(1, &found->second);
        _card->Sources.erase(found);
    }
}

}
