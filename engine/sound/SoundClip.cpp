/*
 * Makes clips from Ogg data and keeps the loaded ones by name. OggReader checks the data and tells
 * its format; the length then decides whether the samples or the file's bytes are stored.
 */
#include "engine/sound/SoundClip.h"

#include "engine/base/Files.h"
#include "engine/base/KeptAssets.h"
#include "engine/sound/OggReader.h"

#include <optional>

namespace engine {
namespace {

constexpr double kLongestDecoded = 5; // seconds

std::string PathOf(const std::string& name) { return "sounds/" + name + ".ogg"; }

}

Ref<SoundClip> SoundClip::FromOgg(std::string_view ogg, std::string name)
{
    OggReader reader(ogg, name);
    const Ref<SoundClip> clip = MakeRef<SoundClip>();
    clip->Name = std::move(name);
    clip->Channels = reader.Channels();
    clip->Rate = reader.Rate();
    clip->Frames = reader.Frames();
    // Exactly 5 seconds is still decoded. SoundDevice tells the two kinds apart by whether Ogg is
    // empty.
    if (clip->Length() > kLongestDecoded) {
        clip->Ogg = ogg;
    } else {
        clip->Samples.resize(static_cast<size_t>(clip->Frames * clip->Channels));
        reader.Read(clip->Samples);
    }
    return clip;
}

Ref<SoundClip> SoundClip::Load(const std::string& name)
{
    // A reference, so that the assignment below fills the kept entry. A missing file leaves it
    // empty, and the next call looks again.
    Ref<SoundClip>& clip = KeptAssets<SoundClip>()[name];
    if (!clip) {
        if (const std::optional<std::string> ogg = content::Read(PathOf(name)))
            clip = FromOgg(*ogg, name);
    }
    return clip;
}

bool SoundClip::Exists(const std::string& name) { return content::Exists(PathOf(name)); }

}
