#pragma once

#include "model/guidance/VODialogueTemplate.h"
#include "model/guidance/VOTip.h"

#include <string>
#include <string_view>

namespace model {
struct Club;
}

// What the player has heard, seen and read. Each change adds its id once.
namespace guidance {

// These return an empty Ref for an unknown id.
engine::Ref<VODialogueTemplate> FindDialogue(const model::Club& club, const core::MongoId& id);
engine::Ref<VOTip> FindTip(const model::Club& club, const core::MongoId& id);

// Returns whether the name has the form [a-z0-9_]{1,64}. No other name becomes a part of a path.
bool IsPlainName(std::string_view name);

// It is made when the dialogue starts.
struct DialogueFinishedCommand {
    core::MongoId DialogueId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

// It is made when the cutscene starts. The server does not know the cutscenes, so it only bounds the list.
struct CutsceneFinishedCommand {
    static constexpr size_t kMost = 100;

    std::string CutsceneId;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct TipReadCommand {
    core::MongoId Id;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

}
