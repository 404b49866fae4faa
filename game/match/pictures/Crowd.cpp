#include "engine/movement/ClipPlayer.h"
#include "engine/scene/Object.h"
#include "match/GameMessages.h"
#include "ui/ViewModelBehavior.h"

namespace match {
namespace {

// Lets the people of a stand jump from a goal until the next turn, and after the whistle. Their clip plays on
// the same object.
class Crowd final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void OnAwake() override { _idle = GetObject().Get<engine::ClipPlayer>()->Clip; }

    void Init() override
    {
        On<GoalScoredMessage>([this](auto&) { _cheers = true; });
        On<GameEndedMessage>([this](auto&) { _cheers = true; });
        On<TurnStartedEndedMessage>([this](auto&) { _cheers = false; });
    }

    void Update(float) override
    {
        engine::ClipPlayer& player = *GetObject().Get<engine::ClipPlayer>();
        const engine::Asset<engine::Clip>& wanted = _cheers ? _cheering : _idle;
        if (player.Clip.Name != wanted.Name) {
            player.Stop();
            player.Clip = wanted;
        }
        player.Play();
    }

    engine::Asset<engine::Clip> _idle, _cheering;
    bool _cheers = false;
};

const engine::Table Crowd::kTable =
    engine::Describe<Crowd, ui::ViewModelBehavior>("Crowd", {{"Cheering", &Crowd::_cheering}});

}
}
