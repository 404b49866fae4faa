#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "ui/ViewModelBehavior.h"

#include <string>
#include <vector>

namespace engine {
class Label;
}
namespace ui {
class ListConfig;
}

// The fixed phrases that the two players of a match can say to each other. The id of an emote is also the key
// of its text.
namespace match_flow {

NAMED_ENUM(EmoteType, Ingame, Endgame, All)

struct ShowEmoteMessage : core::MessageBase {
    std::string Id;
    bool LocalPlayer = false; // The user said it, not his opponent.
};

namespace Emotes {

std::vector<std::string> GetEmotes(EmoteType type);
// Lets the computer opponent say one of them, chosen at random.
void Answer(core::IMessageBus& bus, EmoteType type);

}

// The list from which the user picks what to say. It closes when he has, or when he taps beside it.
class EmoteListViewModel final : public ui::ViewModelBehavior {
public:
    void Open(EmoteType type);
    void EmoteClicked(const std::string& emoteId);
    void OnCloseClicked();

    static const engine::Table kTable;

private:
    engine::Handle<ui::ListConfig> _chatOptionList;
};

// Shows what somebody said, for three seconds.
class EmoteBubbleViewModel final : public ui::ViewModelBehavior {
public:
    // An id that is none of the ten is ignored, because it may come from the opponent's machine.
    void SetEmoteId(const std::string& emoteId);
    void Hide();

    static const engine::Table kTable;

private:
    engine::Routine HideLater();

    engine::Handle<engine::Label> _text;
};

}
