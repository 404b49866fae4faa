/*
 * Makes a Clip of each animation in a model, with one track for each channel that belongs to a
 * node. Stepped and straight channels keep their keys, while AddSmooth replaces cubic ones by
 * samples dense enough to be joined by straight lines. Tracks name their bones rather than point
 * to them, so that they are looked up only when a clip is bound to an object.
 */
#include "engine/movement/ModelClips.h"

#include "engine/draw/Gltf.h"

#include <cmath>

namespace engine {
namespace {

// The curve that the file describes by tangents, as straight pieces of a frame each.
void AddSmooth(const Gltf::Channel& channel, float frameRate, Clip::Track& track)
{
    // Each key has three values: arriving tangent, the value itself, leaving tangent. Key i
    // therefore has its value at 3 * i + 1.
    for (size_t i = 0; i + 1 < channel.Times.size(); ++i) {
        const float length = channel.Times[i + 1] - channel.Times[i];
        const glm::vec4 &from = channel.Values[3 * i + 1], &leaving = channel.Values[3 * i + 2];
        const glm::vec4 &arriving = channel.Values[3 * i + 3], &to = channel.Values[3 * i + 4];
        // Half a second at 30 frames a second gives 15 pieces. At least one is made, so that a
        // very short stretch keeps its first key.
        const int pieces = std::max(1, static_cast<int>(std::ceil(length * frameRate)));
        for (int piece = 0; piece < pieces; ++piece) {
            const float t = static_cast<float>(piece) / static_cast<float>(pieces), t2 = t * t, t3 = t2 * t;
            track.Times.push_back(channel.Times[i] + t * length);
            track.Values.push_back(from * (2 * t3 - 3 * t2 + 1) + leaving * (length * (t3 - 2 * t2 + t))
                + to * (3 * t2 - 2 * t3) + arriving * (length * (t3 - t2)));
        }
    }
    // The loop leaves out the end of each stretch, since the next one starts with it; only the
    // last key is still to be added.
    track.Times.push_back(channel.Times.back());
    track.Values.push_back(channel.Values[channel.Values.size() - 2]);
}

const char* NameOf(Gltf::Path path)
{
    switch (path) {
    case Gltf::Path::Position:
        return ":position";
    case Gltf::Path::Rotation:
        return ":rotation";
    case Gltf::Path::Scale:
        return ":scale";
    }
    return "";
}

}

std::vector<Ref<Clip>> ReadModelClips(const Gltf& model)
{
    std::vector<Ref<Clip>> clips;
    for (const Gltf::Animation& animation : model.Animations) {
        const Ref<Clip>& clip = clips.emplace_back(MakeRef<Clip>());
        clip->Name = animation.Name;
        // At least one frame long, as Playhead divides event times by the length.
        clip->Length = std::max(animation.Length, 1 / clip->FrameRate);
        for (const Gltf::Channel& channel : animation.Channels) {
            if (channel.Node < 0)
                continue;
            Clip::Track track{
                PropertyName::Parse("@" + model.Nodes.at(channel.Node).Name + NameOf(channel.Path))};
            if (channel.Between == Gltf::Between::Cubic) {
                AddSmooth(channel, clip->FrameRate, track);
            } else {
                track.Times = channel.Times;
                track.Values = channel.Values;
                if (channel.Between == Gltf::Between::Step)
                    track.Ways.assign(track.Times.size(), Ease::None);
            }
            clip->Tracks.push_back(std::move(track));
        }
    }
    return clips;
}

}
