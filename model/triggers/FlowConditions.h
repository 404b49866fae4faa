#pragma once

#include "model/triggers/VOCondition.h"

#include <string>
#include <vector>

// The conditions on what the player sees and on what other rules have done.
namespace triggers {

// The base of those that count how often something happens in the game after their registration.
struct CountedCondition : VOCondition {
    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club&) const override { return 0; }
    static const engine::Table kTable;

protected:
    CountedCondition() = default;
};

struct WindowOpenedCondition : CountedCondition {
    std::string WindowType;

    static const engine::Table kTable;
};

struct WindowClosedCondition : CountedCondition {
    std::string WindowType;

    static const engine::Table kTable;
};

struct PopupClosedCondition : CountedCondition {
    std::string PopupType;

    static const engine::Table kTable;
};

struct NotPlacableReasonShownCondition : CountedCondition {
    std::string Reason;

    static const engine::Table kTable;
};

struct GameStartCompletedCondition : CountedCondition {
    static const engine::Table kTable;
};

// It is meant for a server that generates tasks. In the game nothing ever counts for it.
struct ProbabilityCondition : CountedCondition {
    int Probability = 0;

    static const engine::Table kTable;
};

// The base of the two that wait for an end. The record has a dialogue or a cutscene from its start on, so the
// game looks there only when one has ended.
struct EndedCondition : VOCondition {
    Source ProgressSource() const override { return Source::Events; }
    bool MayBeFulfilled(const model::Club& club) const override
    {
        return NotCondition || CalcProgress(club) > 0;
    }
    static const engine::Table kTable;

protected:
    EndedCondition() = default;
};

struct DialogueFinishedCondition : EndedCondition {
    std::string DialogueId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct CutsceneFinishedCondition : EndedCondition {
    std::string CutsceneId;

    int CalcProgress(const model::Club& club) const override;
    static const engine::Table kTable;
};

// It starts at 1 for a trigger that is gone, and counts each execution.
struct TriggerExecutedCondition : VOCondition {
    std::string TriggerId;

    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club& club) const override;
    bool MayBeFulfilled(const model::Club& club) const override;
    static const engine::Table kTable;
};

struct AnyDialogueFinishedCondition : CountedCondition {
    std::vector<std::string> DialogueIds;

    static const engine::Table kTable;
};

struct NotInDialogueCondition : VOCondition {
    Source ProgressSource() const override { return Source::Events; }
    int CalcProgress(const model::Club&) const override { return 1; }
    static const engine::Table kTable;
};

}
