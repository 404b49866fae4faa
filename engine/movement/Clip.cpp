/*
 * Reads clips from text or from a model and works out the value of a track at a moment. Load looks
 * among the kept clips first; for a name with '#' it reads the model and keeps all its clips,
 * otherwise it gives the text to Parse, which uses ReadKey, ReadEvent and TakeOver for the lines.
 * TakeOver calls Load again, so one clip can build on another. Kept clips are shared: a change to
 * one reaches everybody who holds it.
 */
#include "engine/movement/Clip.h"

#include "engine/base/Files.h"
#include "engine/base/KeptAssets.h"
#include "engine/base/Text.h"
#include "engine/draw/Gltf.h"
#include "engine/movement/Lines.h"
#include "engine/movement/ModelClips.h"

#include <algorithm>
#include <map>

namespace engine {
namespace {

// A model's file cannot say which of its clips go round, so a text beside it names them, one in each line.
std::vector<std::string> LoopsOf(const std::string& model)
{
    const std::string file = model + ".loops";
    std::vector<std::string> names;
    ReadLines(content::Read(file).value_or(""), "content/" + file,
        [&](std::string_view line, bool) { names.emplace_back(line); });
    return names;
}

std::string FileOf(const std::string& name) { return "clips/" + name + ".clip"; }

// "0.4 1 1 1 BackOut": time, value, and how it is reached.
void ReadKey(std::string_view text, Clip::Track& track)
{
    std::vector<std::string_view> words = SplitWords(text);
    Ease way = Ease::Linear;
    // A curve can only follow a value: '0.4 1 BackOut' loses its last word and leaves a time and
    // one number, while '0.2 1' is too short to have one.
    if (words.size() > 2 && !IsNumber(words.back()) && words.back().front() != '#') {
        const std::optional<Ease> named = ParseEnum<Ease>(words.back());
        if (!named)
            throw ArgumentError("there is no curve '" + std::string(words.back()) + "'");
        way = *named;
        words.pop_back();
    }
    if (words.size() < 2)
        throw ArgumentError("a key is a time and a value, not '" + std::string(text) + "'");

    const float time = ToNumber(words[0]);
    // An equal time is allowed: '0.2 0, 0.2 1' jumps at 0.2 s.
    if (time < 0 || (!track.Times.empty() && time < track.Times.back()))
        throw ArgumentError("times must rise");
    glm::vec4 value{0};
    if (Colour colour; words[1].front() == '#') {
        if (words.size() > 2 || !Form<Colour>::Read(words[1], colour))
            throw ArgumentError("'" + std::string(words[1]) + "' is no colour");
        value = ToNumbers(colour);
    } else if (words.size() == 2) {
        value = glm::vec4(ToNumber(words[1])); // one number for all parts
    } else if (words.size() - 1u == track.Property.Parts) {
        for (int i = 0; i < track.Property.Parts; ++i)
            value[i] = ToNumber(words[i + 1]);
    } else {
        throw ArgumentError("the value has " + std::to_string(track.Property.Parts) + " parts");
    }
    track.Times.push_back(time);
    track.Values.push_back(value);
    track.Ways.push_back(way);
}

// "0.1 PlaySound(swoosh)"
Clip::Event ReadEvent(std::string_view text)
{
    const size_t blank = std::min(text.find(' '), text.size());
    const std::string_view call = Trim(text.substr(blank));
    const size_t open = call.find('(');
    Clip::Event event{ToNumber(text.substr(0, blank)), std::string(Trim(call.substr(0, open)))};
    if (event.Operation.empty() || event.Time < 0 || (open != call.npos && call.back() != ')'))
        throw ArgumentError("'at' needs a time and an operation");
    if (open != call.npos) {
        // Leaves out both brackets: in 'PlaySound(swoosh)' open is 9 and the size 17, so 6 letters
        // from 10 on remain. 'PlaySound()' has a constant too, an empty one.
        event.Constant = Trim(call.substr(open + 1, call.size() - open - 2));
        event.HasConstant = true;
    }
    return event;
}

void TakeOver(Clip& clip, const std::string& from)
{
    // The assignment below replaces the whole clip and would drop tracks and events read before.
    // It copies, so lines added later leave the kept clip as it is.
    if (!clip.Tracks.empty() || !clip.Events.empty())
        throw ArgumentError("'from' comes first");
    const Ref<Clip> base = Clip::Load(from);
    if (!base)
        throw ArgumentError("there is no clip '" + from + "'");
    const std::string name = clip.Name;
    clip = *base;
    clip.Name = name;
}

}

glm::vec4 Clip::Track::At(float seconds) const
{
    // The first key later than seconds. Of keys with equal times the last one counts, and the
    // division below is never by 0, because Times[next] is greater than Times[next - 1].
    const size_t next = std::upper_bound(Times.begin(), Times.end(), seconds) - Times.begin();
    if (next == 0)
        return Values.front();
    if (next == Times.size())
        return Values.back();
    // Between '0 0' and '0.2 1', 0.05 s gives 0.25. The curve is that of the key being reached;
    // None holds the old value until then.
    float part = (seconds - Times[next - 1]) / (Times[next] - Times[next - 1]);
    if (!Ways.empty() && Ways[next] != Ease::Linear)
        part = Ways[next] == Ease::None ? 0 : static_cast<float>(Eased(Ways[next], part));
    const glm::vec4& from = Values[next - 1];
    glm::vec4 to = Values[next];
    if (Property.Is == PropertyName::Kind::Rotation && glm::dot(from, to) < 0)
        to = -to; // the same rotation, reached the short way
    return from + (to - from) * part;
}

Ref<Clip> Clip::Parse(std::string_view text, const std::string& file)
{
    const Ref<Clip> clip = MakeRef<Clip>();
    clip->Name = file;
    // Kept apart from clip->Length, which tracks raise as they are read, so that a given length
    // can win at the end.
    float length = 0;
    ReadLines(text, file, [&](std::string_view line, bool) {
        const size_t blank = std::min(line.find(' '), line.size());
        const std::string_view word = line.substr(0, blank), rest = Trim(line.substr(blank));
        if (word == "from") {
            TakeOver(*clip, std::string(rest));
        } else if (word == "length") {
            length = ToNumber(rest);
            if (length <= 0)
                throw ArgumentError("a clip lasts longer than 0 seconds");
        } else if (word == "loop") {
            clip->Loops = true;
        } else if (word == "at") {
            clip->Events.push_back(ReadEvent(rest));
        } else {
            Track track{PropertyName::Parse(word)};
            for (const std::string_view key : Split(rest, ','))
                ReadKey(key, track);
            clip->Length = std::max(clip->Length, track.Times.back());
            clip->Tracks.push_back(std::move(track));
        }
    });
    // Stable, so that events of the same time keep the order of the text.
    std::ranges::stable_sort(clip->Events, {}, &Event::Time);
    const float lastEvent = clip->Events.empty() ? 0 : clip->Events.back().Time;
    if (length > 0 && lastEvent > length)
        throw MovementError(file + ": " + clip->Events.back().Operation + " comes after the end");
    // A given length wins even over later keys: 'length 0.4' with a last key at 0.6 gives 0.4.
    // Otherwise the last key or event decides, but it is at least one frame, since players divide
    // by it.
    clip->Length = length > 0 ? length : std::max({clip->Length, lastEvent, 1 / clip->FrameRate});
    return clip;
}

bool Clip::Exists(const std::string& name)
{
    // Which clips a model has shows only once it is read, so such a name is loaded.
    return name.find('#') == name.npos ? content::Exists(FileOf(name)) : Load(name) != nullptr;
}

Ref<Clip> Clip::Load(const std::string& name)
{
    std::map<std::string, Ref<Clip>>& kept = KeptAssets<Clip>();
    if (const auto known = kept.find(name); known != kept.end())
        return known->second;

    const size_t mark = name.find('#');
    if (mark != name.npos) {
        const std::string file = name.substr(0, mark);
        const Ref<Gltf> model = Gltf::Load(file);
        if (!model)
            return nullptr;
        const std::vector<std::string> loops = LoopsOf(file);
        for (const Ref<Clip>& clip : ReadModelClips(*model)) {
            // The list has bare names, so this compares before the file is put in front: 'Run'
            // becomes 'models/footballer#Run'.
            clip->Loops = std::ranges::count(loops, clip->Name) > 0;
            clip->Name = file + "#" + clip->Name;
            kept.emplace(clip->Name, clip);
        }
    } else if (const std::optional<std::string> text = content::Read(FileOf(name))) {
        const Ref<Clip> clip = Parse(*text, "content/" + FileOf(name));
        clip->Name = name;
        kept.emplace(name, clip);
    }
    // Looked up again, since the model may lack the clip asked for. A miss is not kept, so the
    // next call tries again.
    const auto loaded = kept.find(name);
    return loaded == kept.end() ? nullptr : loaded->second;
}

}
