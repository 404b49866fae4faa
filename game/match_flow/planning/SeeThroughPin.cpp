#include "engine/canvas/Group.h"
#include "engine/canvas/Rect.h"
#include "engine/scene/Object.h"
#include "match/pictures/FigureOnScreen.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/GameManager.h"
#include "park_view/marks/Pin.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace match_flow {
namespace {

constexpr float kSeeThrough = 0.6f;
constexpr float kFadeRate = 5; // alpha a second
constexpr float kRim = 0.1f; // A pin is round, so this share of its box at each side covers next to nothing.

// Stands beside the Group of a pin's holder, and fades the pin while it covers another footballer or a ghost.
class SeeThroughPin final : public engine::Component {
public:
    void Update(float seconds) override
    {
        engine::Group& group = *GetObject().Get<engine::Group>();
        const float step = kFadeRate * seconds;
        const float alpha = std::clamp(group.Alpha() + (CoversFigure() ? -step : step), kSeeThrough, 1.f);
        if (alpha != group.Alpha())
            group.SetAlpha(alpha);
    }

    static const engine::Table kTable;

private:
    bool CoversFigure() const
    {
        const engine::Ref<match::Game> game = _gameManager->GetCurrentGame();
        const auto owner = engine::HandleCast<world::IGameEntityModule>(_pin->Config()->PinProvider);
        if (!game || !owner)
            return false;
        const engine::Rect& rect = engine::Rect::Of(_pin->GetObject());
        const glm::vec2 corner = rect.ToScreen({kRim, 1 - kRim}), other = rect.ToScreen({1 - kRim, kRim});
        const engine::Box pin = engine::Box::At(glm::min(corner, other), glm::abs(other - corner));
        const auto isCovered = [&](const engine::Handle<match::BasePlayerDataProvider>& piece) {
            return piece && piece->Owner() != owner->Owner()
                && !pin.Within(match::FigureOnScreen(*piece)).IsEmpty();
        };
        return std::ranges::any_of(game->GetFootballers(),
            [&](auto& footballer) { return isCovered(footballer) || isCovered(footballer->GetGhost()); });
    }

    engine::Handle<park_view::Pin> _pin;
    core::EnsuredService<IGameManager> _gameManager;
};

const engine::Table SeeThroughPin::kTable =
    engine::Describe<SeeThroughPin, engine::Component>("SeeThroughPin", {{"Pin", &SeeThroughPin::_pin}});

}
}
