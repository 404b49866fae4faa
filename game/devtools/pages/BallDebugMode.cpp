/*
 * Prints the ball's fixed-point position and rotation next to those of its model, so that
 * differences between physics and picture can be seen, and draws the border of the pitch. The
 * running match is looked up at each drawing, so the page copes with matches that begin or end
 * while it is open. It listens for ball inputs only between Show and Hide.
 */
#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/overlay/Marks.h"
#include "engine/physics/FixedForms.h"
#include "match/GenerateKey.h"
#include "match/actions/DebugBallInputMessage.h"
#include "match/pieces/BallBehaviourModule.h"
#include "park_view/entities/MeshRenderModule.h"

#include <fmt/format.h>

namespace devtools {
namespace {

std::string TextOf(const glm::vec3& vector)
{
    // One decimal is kept: 1, 0 and -2.5 become "(1.0, 0.0, -2.5)".
    return fmt::format("({:.1f}, {:.1f}, {:.1f})", vector.x, vector.y, vector.z);
}

// Shows where the physics has the ball and where its picture is, and outlines the pitch.
class BallDebugMode final : public AbstractDebugMode {
public:
    BallDebugMode()
        : AbstractDebugMode("Ball", "Debug Ball behaviour", 100)
    {
    }

private:
    void Show() override
    {
        AbstractDebugMode::Show();
        if (_bus.Ensured())
            _token = _bus->Subscribe<match::DebugBallInputMessage>(
                [this](auto& message) { _ballInput = message.Input; });
    }

    void Hide() override
    {
        AbstractDebugMode::Hide();
        _token.End();
        // Lets go of the input, so that a hidden page does not keep it alive.
        _ballInput = nullptr;
    }

    void PrintScrollViewContent() override
    {
        const engine::Ref<match::Game> game = RunningMatch();
        // Without a match the handle is null, so one check covers both a missing match and a
        // missing ball.
        const engine::Handle<match::BallBehaviourModule> ball = game ? game->GetBall() : nullptr;
        if (!ball) {
            overlay::Label("No match is running.");
            return;
        }
        const match::FixedPointPositionModule& body = ball->RootPosition();
        overlay::Label(fmt::format("Fixed Transform: \npos: {} rot: {}",
                           engine::Form<engine::FixedVector2>::Write(body.Position()),
                           engine::Form<engine::Fixed>::Write(body.Rotation())),
            LABEL_STYLE);
        // The model may be missing; then the physics alone is printed.
        if (const engine::Handle<engine::Object> model = park_view::ModelOf(*ball->Owner())) {
            const engine::Transform& picture = model->Transform();
            overlay::Label(fmt::format("Engine Transform: \npos: {} rot: {}", TextOf(picture.Position()),
                               TextOf(glm::degrees(glm::eulerAngles(picture.Rotation())))),
                LABEL_STYLE);
        }
        // The keys are made from the fixed-point values themselves and not from the text above.
        // For the rotation it is the raw number behind it.
        overlay::Label("Position hash: " + match::GenerateKey(body.Position()));
        overlay::Label("Rotation hash: " + match::GenerateKey(body.Rotation().Raw));
    }

    void DrawGizmos() override
    {
        const auto [x, y, width, height] = match::PitchDimension;
        engine::marks::SetColour(colours::kCyan);
        // The pitch is flat, so its y becomes the z of the world. A pitch at (-10, -5), 20 wide
        // and 10 high, gives the corners (-10, 0, -5) and (10, 0, 5).
        engine::marks::WireBox({{x, 0, y}, {x + width, 0, y + height}});
    }

    core::EnsuredService<core::IMessageBus> _bus;
    engine::Subscription _token;
    engine::Ref<match::BallInput> _ballInput; // The last turn's kick, to be looked at in a debugger.
};

const RegisteredPage<BallDebugMode> kPage(PagePlace::Ball);

}
}
