/*
 * Reads state machines from their text and keeps the loaded ones by name. A Reader goes through
 * the text twice: first it collects the names of the states, then it fills in parameters, clips
 * and transitions. Indented lines are transitions and belong to the state or "any" last read above
 * them, to which _transitions points. States may be named before their own line, but a parameter
 * must be declared above its first use.
 */
#include "engine/movement/StateMachine.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/movement/Lines.h"

#include <algorithm>
#include <map>

namespace engine {
namespace {

std::string FileOf(const std::string& name) { return "animators/" + name + ".animator"; }

// Gives an index rather than a pointer, because an index stays right while the vector grows.
template <class T>
std::optional<size_t> FindByName(const std::vector<T>& items, std::string_view name)
{
    const auto found = std::ranges::find(items, name, &T::Name);
    return found == items.end() ? std::nullopt : std::optional<size_t>(found - items.begin());
}

// Good for one text, as the machine and the current state stay in its members.
class Reader {
public:
    Ref<StateMachine> Read(std::string_view text, const std::string& file)
    {
        // States may go to later ones: all names first.
        ReadLines(text, file, [&](std::string_view line, bool isIndented) {
            if (!isIndented && !IsParameter(line) && line != "any")
                AddState(line);
        });
        if (_machine->States.empty())
            throw MovementError(file + ": there is no state");
        ReadLines(text, file, [&](std::string_view line, bool isIndented) {
            if (isIndented)
                ReadTransition(line);
            else if (IsParameter(line))
                ReadParameter(line);
            else if (line == "any")
                _transitions = &_machine->FromAny;
            else
                ReadState(line);
        });
        return _machine;
    }

private:
    // "Open = OpenDoor" gives "Open". Without '=' the search yields npos, and substr then takes
    // the whole line.
    static std::string_view NameIn(std::string_view line) { return Trim(line.substr(0, line.find('='))); }

    static bool IsParameter(std::string_view line)
    {
        // The blank belongs to the test: a state may be called "boolean" or even "float".
        return line.starts_with("bool ") || line.starts_with("float ") || line.starts_with("trigger ");
    }

    void AddState(std::string_view line)
    {
        // Names must be unique, since transitions and the second pass find a state by its name
        // alone.
        if (_machine->FindState(NameIn(line)))
            throw ArgumentError("there are two states '" + std::string(NameIn(line)) + "'");
        _machine->States.push_back({std::string(NameIn(line))});
    }

    void ReadParameter(std::string_view line)
    {
        const std::vector<std::string_view> words = SplitWords(line);
        // There is a second word: the line is trimmed, so something follows the blank that
        // IsParameter found.
        StateMachine::Parameter parameter{std::string(words[1])};
        if (words[0] == "float")
            parameter.Kind = StateMachine::Kind::Float;
        else if (words[0] == "trigger")
            parameter.Kind = StateMachine::Kind::Trigger;
        if (words.size() > 2)
            parameter.Value = words[2] == "on" ? 1 : words[2] == "off" ? 0 : ToNumber(words[2]);
        _machine->Parameters.push_back(std::move(parameter));
    }

    void ReadState(std::string_view line)
    {
        // The first pass has added this state, so the search cannot fail. It has also added all
        // others, so the vector no longer grows and the pointer taken below stays valid.
        StateMachine::State& state = _machine->States[*_machine->FindState(NameIn(line))];
        _transitions = &state.Transitions;
        const size_t equals = line.find('=');
        if (equals == line.npos)
            return;
        std::string_view clips = Trim(line.substr(equals + 1));
        if (clips == "placeholder") {
            // Named after the state and, unlike other clips, not checked for existence, so the
            // text can be read before the clip is there.
            state.Parts.push_back({0, Asset<Clip>(state.Name)});
            return;
        }
        if (clips.find(' ') == clips.npos) {
            state.Parts.push_back({0, Existing(clips)});
            return;
        }
        // "velocity 0 Idle, 2 Walk" is mixed by velocity, with Idle at 0 and Walk at 2. The blank
        // after the parameter separates this form from a single clip's name.
        const size_t blank = clips.find(' ');
        state.MixedBy = Parameter(clips.substr(0, blank));
        for (const std::string_view part : Split(clips.substr(blank), ',')) {
            const std::vector<std::string_view> words = SplitWords(part);
            if (words.size() != 2)
                throw ArgumentError("each clip that is mixed needs a number and its name");
            state.Parts.push_back({ToNumber(words[0]), Existing(words[1])});
        }
        if (!std::ranges::is_sorted(state.Parts, {}, &StateMachine::Part::At))
            throw ArgumentError("the numbers must rise");
    }

    // "IsOpen and not Animate and velocity > 2 and end -> Opening over 0.2 at 1"
    void ReadTransition(std::string_view line)
    {
        const size_t arrow = line.find("->");
        if (!_transitions || arrow == line.npos)
            throw ArgumentError("expected 'condition -> State' below a state");
        StateMachine::Transition transition;
        const std::vector<std::string_view> when = SplitWords(line.substr(0, arrow));
        // In the example above, "IsOpen" makes a plain condition, "not Animate" takes two words
        // and tests for Off, and "velocity > 2" takes three and tests for Above with 2. "end" only
        // sets AtEnd, and "and" is skipped because all conditions land in one list anyway.
        for (size_t i = 0; i < when.size(); ++i) {
            if (when[i] == "and")
                continue;
            if (when[i] == "end") {
                transition.AtEnd = true;
                continue;
            }
            StateMachine::Condition condition;
            // A "not" with nothing behind it is looked up as a parameter's name.
            if (when[i] == "not" && i + 1 < when.size()) {
                condition.Test = StateMachine::Test::Off;
                ++i;
            }
            condition.Parameter = Parameter(when[i]);
            if (i + 2 < when.size() && (when[i + 1] == ">" || when[i + 1] == "<")) {
                condition.Test = when[i + 1] == ">" ? StateMachine::Test::Above : StateMachine::Test::Below;
                condition.Than = ToNumber(when[i + 2]);
                i += 2;
            }
            transition.Conditions.push_back(condition);
        }
        if (transition.Conditions.empty() && !transition.AtEnd)
            throw ArgumentError("a transition needs a condition");

        // "Opening over 0.2 at 1" gives the state, then pairs of word and number: Seconds becomes
        // 0.2 and Place 1. The pairs may come in either order or be left out.
        const std::vector<std::string_view> where = SplitWords(line.substr(arrow + 2));
        const std::optional<size_t> to = where.empty() ? std::nullopt : _machine->FindState(where[0]);
        if (!to)
            throw ArgumentError("there is no state '" + std::string(Trim(line.substr(arrow + 2))) + "'");
        transition.To = *to;
        for (size_t i = 1; i < where.size(); i += 2) {
            // The first test catches a last word that has no number after it.
            if (i + 1 == where.size() || (where[i] != "over" && where[i] != "at"))
                throw ArgumentError("after the state come 'over' seconds and 'at' a place");
            (where[i] == "over" ? transition.Seconds : transition.Place) = ToNumber(where[i + 1]);
        }
        _transitions->push_back(std::move(transition));
    }

    size_t Parameter(std::string_view name) const
    {
        // Knows only the parameters read so far. The index stays right because later ones are
        // added at the end.
        const std::optional<size_t> parameter = _machine->FindParameter(name);
        if (!parameter)
            throw ArgumentError("there is no parameter '" + std::string(name) + "'");
        return *parameter;
    }

    static Asset<Clip> Existing(std::string_view name)
    {
        Asset<Clip> clip{std::string(name)};
        if (!Clip::Exists(clip.Name))
            throw ArgumentError("there is no clip '" + clip.Name + "'");
        return clip;
    }

    Ref<StateMachine> _machine = MakeRef<StateMachine>();
    // Null until the first state or "any" is read, by which ReadTransition notices an indented
    // line that belongs to nothing.
    std::vector<StateMachine::Transition>* _transitions = nullptr; // of the state being read
};

}

std::optional<size_t> StateMachine::FindParameter(std::string_view name) const
{
    return FindByName(Parameters, name);
}

std::optional<size_t> StateMachine::FindState(std::string_view name) const
{
    return FindByName(States, name);
}

Ref<StateMachine> StateMachine::Parse(std::string_view text, const std::string& file)
{
    return Reader().Read(text, file);
}

bool StateMachine::Exists(const std::string& name) { return content::Exists(FileOf(name)); }

Ref<StateMachine> StateMachine::Load(const std::string& name)
{
    // Lives as long as the program, so callers that ask for the same name share one machine and
    // the file is parsed once.
    static std::map<std::string, Ref<StateMachine>> kept;
    // A reference into the map, so the assignment below fills the entry. When the file cannot be
    // read or parsed, the entry stays null and the next call tries again.
    Ref<StateMachine>& machine = kept[name];
    if (!machine) {
        if (const std::optional<std::string> text = content::Read(FileOf(name)))
            machine = Parse(*text, "content/" + FileOf(name));
    }
    return machine;
}

}
