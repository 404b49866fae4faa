#include "engine/sound/SoundClip.h"

#include "engine/base/Files.h"

#include <fmt/format.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <map>
#include <memory>
#include <optional>

namespace engine {
namespace {

constexpr size_t kMostSamples = 100'000'000; // 200 MB: nothing that is kept whole is longer

std::string PathOf(const std::string& name) { return "sounds/" + name + ".ogg"; }

size_t ReadBytes(void* to, size_t size, size_t count, void* source)
{
    std::string_view& rest = *static_cast<std::string_view*>(source);
    const size_t bytes = std::min(size * count, rest.size());
    std::memcpy(to, rest.data(), bytes);
    rest.remove_prefix(bytes);
    return bytes / size;
}

}

Ref<SoundClip> SoundClip::FromOgg(std::string_view ogg, std::string name)
{
    OggVorbis_File file;
    if (ov_open_callbacks(&ogg, &file, nullptr, 0, {ReadBytes, nullptr, nullptr, nullptr}) != 0)
        throw Error(fmt::format("sound {}: not an Ogg Vorbis file", name));
    const std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> closed(&file, ov_clear);

    const Ref<SoundClip> clip = MakeRef<SoundClip>();
    clip->Name = std::move(name);
    clip->Channels = file.vi->channels;
    clip->Rate = static_cast<int>(file.vi->rate);
    if (clip->Channels > 2 || clip->Rate <= 0)
        throw Error(fmt::format("sound {}: {} channels at {} Hz", clip->Name, clip->Channels, clip->Rate));

    int16_t part[4096];
    int section = 0;
    for (;;) {
        const long bytes = ov_read(&file, reinterpret_cast<char*>(part), sizeof part, 0, 2, 1, &section);
        if (bytes < 0 || section > 0 || clip->Samples.size() > kMostSamples)
            throw Error(fmt::format("sound {}: damaged or too long", clip->Name));
        if (bytes == 0)
            break;
        clip->Samples.insert(clip->Samples.end(), part, part + bytes / 2);
    }
    if (clip->Samples.empty())
        throw Error(fmt::format("sound {}: empty", clip->Name));
    return clip;
}

Ref<SoundClip> SoundClip::Load(const std::string& name)
{
    static std::map<std::string, Ref<SoundClip>> clips;
    Ref<SoundClip>& clip = clips[name];
    if (!clip) {
        if (const std::optional<std::string> ogg = content::Read(PathOf(name)))
            clip = FromOgg(*ogg, name);
    }
    return clip;
}

bool SoundClip::Exists(const std::string& name) { return content::Exists(PathOf(name)); }

}
