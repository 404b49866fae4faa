#pragma once

#include "engine/base/Values.h"

#include <string>

namespace model {
struct Club;
}

namespace triggers {

// A count that must reach a target, which templates name by its "type". It belongs to its template and never
// changes, but a task has copies, which get their start counts. game/triggers/Condition.h follows one while
// the game runs.
struct VOCondition {
    static constexpr int kNotTaken = -1;

    // Where the progress comes from.
    enum class Source {
        Record, // It follows the club's record, so the server can check it.
        Registration, // It is computed once, when somebody begins to follow it.
        Events, // The game counts what happens, and the server must believe it.
    };

    virtual ~VOCondition() = default;

    int Target = 0; // 0 counts as 1.
    bool CalcStartCount = false; // Only what is added after the registration counts.
    int StartCount = kNotTaken;
    bool NotCondition = false; // It is fulfilled as long as the target is not reached.

    virtual Source ProgressSource() const { return Source::Record; }
    virtual int CalcProgress(const model::Club& club) const = 0; // Returns the count, with its start count.
    // Returns false when the record proves that the condition is not fulfilled.
    virtual bool MayBeFulfilled(const model::Club& club) const;

    int EffectiveTarget() const { return Target == 0 ? 1 : Target; }
    bool IsFulfilledBy(int progress, int startCount) const;
    std::string Type() const; // Returns the name of the class, such as "MatchesWonCondition".

    static const engine::Table kTable;
};

}
