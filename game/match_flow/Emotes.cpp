#include "match_flow/Emotes.h"

#include "core/Collections.h"
#include "core/Localization.h"
#include "engine/canvas/Label.h"
#include "engine/movement/Tween.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>

namespace match_flow {
namespace {

constexpr double kBubbleSeconds = 3;
constexpr const char* kHiding = "Hiding";

class EmoteButtonViewModel final : public engine::Component {
public:
    void SetEmoteId(const std::string& emoteId)
    {
        _emoteId = emoteId;
        _buttonText->SetText(core::Loca::Get(emoteId));
    }

    void OnClick() { GetObject().GetAbove<EmoteListViewModel>()->EmoteClicked(_emoteId); }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _buttonText;
    std::string _emoteId;
};

const engine::Table EmoteButtonViewModel::kTable =
    engine::Describe<EmoteButtonViewModel, engine::Component>("EmoteButtonViewModel",
        {{"ButtonText", &EmoteButtonViewModel::_buttonText}}, {{"OnClick", &EmoteButtonViewModel::OnClick}});

}

std::vector<std::string> Emotes::GetEmotes(EmoteType type)
{
    std::vector<std::string> ids;
    if (type != EmoteType::Endgame) {
        ids = {"emote_ingame_good_round", "emote_ingame_got_you", "emote_ingame_not_as_planned",
            "emote_ingame_faster", "emote_ingame_goal"};
    }
    if (type != EmoteType::Ingame) {
        ids.insert(ids.end(),
            {"emote_endgame_good_game", "emote_endgame_nice_win", "emote_endgame_luck", "emote_endgame_grats",
                "emote_endgame_thanks"});
    }
    return ids;
}

void Emotes::Answer(core::IMessageBus& bus, EmoteType type)
{
    bus.Publish(ShowEmoteMessage{&bus, core::Randomized(GetEmotes(type)).front()});
}

const engine::Table EmoteListViewModel::kTable = engine::Describe<EmoteListViewModel, ui::ViewModelBehavior>(
    "EmoteListViewModel", {{"ChatOptionList", &EmoteListViewModel::_chatOptionList}},
    {{"OnCloseClicked", &EmoteListViewModel::OnCloseClicked}});

void EmoteListViewModel::Open(EmoteType type)
{
    GetObject().SetActive(true);
    _chatOptionList->Show<EmoteButtonViewModel>(
        Emotes::GetEmotes(type), [](auto& button, auto& id) { button.SetEmoteId(id); });
}

void EmoteListViewModel::EmoteClicked(const std::string& emoteId)
{
    _bus->Publish(ShowEmoteMessage{this, emoteId, true});
    OnCloseClicked();
}

void EmoteListViewModel::OnCloseClicked() { GetObject().SetActive(false); }

const engine::Table EmoteBubbleViewModel::kTable =
    engine::Describe<EmoteBubbleViewModel, ui::ViewModelBehavior>(
        "EmoteBubbleViewModel", {{"Text", &EmoteBubbleViewModel::_text}});

void EmoteBubbleViewModel::SetEmoteId(const std::string& emoteId)
{
    if (std::ranges::count(Emotes::GetEmotes(EmoteType::All), emoteId) == 0)
        return;
    _text->SetText(core::Loca::Get(emoteId));
    GetObject().SetActive(true);
    Transform().SetLocalScale(glm::vec3(0.6f));
    engine::Tween::Scale(GetObject(), glm::vec3(1), 0.2f).With(engine::Ease::BackOut);
    StopRoutines(kHiding);
    StartRoutine(HideLater(), kHiding);
}

void EmoteBubbleViewModel::Hide() { GetObject().SetActive(false); }

engine::Routine EmoteBubbleViewModel::HideLater()
{
    co_await engine::Seconds(kBubbleSeconds);
    Hide();
}

}
