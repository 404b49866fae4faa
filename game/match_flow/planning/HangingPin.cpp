#include "engine/canvas/Rect.h"
#include "engine/draw/Screen.h"
#include "engine/scene/ActiveList.h"
#include "engine/scene/Object.h"
#include "match/pictures/FigureOnScreen.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park_view/marks/Pin.h"
#include "world/GameEntity.h"

#include <glm/gtc/quaternion.hpp>

#include <algorithm>

namespace match_flow {
namespace {

using engine::Box;

constexpr float kGap = 4; // Canvas units that stay free between a pin and a control.
// Where the head of a figure is, and how wide, as shares of the figure's height.
constexpr float kHeadBelowCrown = 0.18f, kHeadRadius = 0.18f;

// Stands beside the Rect of a control that the ball's pin may not cover.
class PinObstacle final : public engine::ActiveList<PinObstacle> {
public:
    static const engine::Table kTable;
};

const engine::Table PinObstacle::kTable = engine::Describe<PinObstacle, engine::Component>("PinObstacle");

// Stands beside a pin with the ball. Where a control leaves no room above the footballer's head, the pin
// hangs beside it, towards the middle of the window.
class HangingPin final : public engine::Component {
public:
    // The manager of the pins has already moved the pin's holder.
    void LateUpdate(float) override
    {
        const engine::Handle<match::BasePlayerDataProvider> player = Player();
        if (!player)
            return;
        engine::Rect& pin = engine::Rect::Of(GetObject());
        const glm::vec2 size = pin.Size();
        glm::vec2 tip(0);
        int side = 0; // It is 1 for a pin that hangs to the right.
        Box room = Box::At({-size.x / 2, 0}, size);
        if (DepthInControls(room) > 0) {
            const Box figure = match::FigureOnScreen(*player);
            const glm::vec2 head(figure.Middle().x, figure.Bottom + kHeadBelowCrown * figure.Height());
            const glm::vec2& window = engine::Screen::Current().Size;
            if (Box::At({0, 0}, window).Contains(head)) {
                side = head.x < window.x / 2 ? 1 : -1;
                const float ear = kHeadRadius * figure.Height() * static_cast<float>(side);
                tip = Holder().FromScreen(head + glm::vec2(ear, 0));
                room = Box::At(tip - glm::vec2(side > 0 ? 0 : size.y, size.x / 2), {size.y, size.x});
            }
            tip.y -= DepthInControls(room);
        }
        pin.SetPosition(tip);
        const glm::quat turn =
            glm::angleAxis(glm::radians(-90.f * static_cast<float>(side)), glm::vec3(0, 0, 1));
        if (turn != Transform().LocalRotation())
            Transform().SetLocalRotation(turn);
    }

    static const engine::Table kTable;

private:
    const engine::Rect& Holder() const { return engine::Rect::Of(*GetObject().Parent()); }

    engine::Handle<match::BasePlayerDataProvider> Player() const
    {
        const auto provider = engine::HandleCast<world::IGameEntityModule>(
            GetObject().Get<park_view::Pin>()->Config()->PinProvider);
        return provider && provider->Owner() ? provider->Owner()->GetModule<match::BasePlayerDataProvider>()
                                             : nullptr;
    }

    // Returns how far that room, in the holder's space, has to go down to be clear of all controls.
    float DepthInControls(const Box& room) const
    {
        float depth = 0;
        for (const PinObstacle* const obstacle : PinObstacle::All()) {
            const engine::Rect& rect = engine::Rect::Of(obstacle->GetObject());
            const glm::vec2 corner = Holder().FromScreen(rect.ToScreen({0, 0}));
            const Box control =
                Box::At(corner, Holder().FromScreen(rect.ToScreen({1, 1})) - corner).Grown(kGap);
            if (!room.Within(control).IsEmpty())
                depth = std::max(depth, room.Top - control.Bottom);
        }
        return depth;
    }
};

const engine::Table HangingPin::kTable = engine::Describe<HangingPin, engine::Component>("HangingPin");

}
}
