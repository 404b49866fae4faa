/*
 * Runs the icon and cache checks together and draws their progress over the whole screen. Created
 * builds the checks and the overlay, then waits for the message that everything is initialized.
 * Validate starts one routine for each check and shows the overlay, whose Draw asks each check for
 * its status. The checks are owned here and stay alive between runs, so their results remain
 * visible.
 */
#include "app/Launch.h"
#include "core/Initializer.h"
#include "devtools/checks/CacheValidator.h"
#include "devtools/checks/IconValidator.h"
#include "devtools/view/AbstractDebugMode.h"
#include "devtools/view/SharedOverlay.h"
#include "engine/base/Log.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Component.h"

namespace devtools {
namespace {

overlay::Style GetValidationGUIStyle(ValidationStyle style)
{
    // Every style other than error and success falls through to white.
    const engine::Colour colour = style == ValidationStyle::error ? colours::kRed
        : style == ValidationStyle::success                       ? colours::kGreen
                                                                  : colours::kWhite;
    return {.FontSize = 14, .IsBold = true, .Text = colour};
}

// Checks the icons and the disk cache side by side once the game has started, and lists the results over the
// whole screen: ./play --dev --scene scenes/validate
class Validator final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        if (!app::Launch::Current.IsDevelopment) {
            engine::Log(engine::LogKind::Warning, "The checks need --dev.");
            // Without the flag there are neither checks nor an overlay, which is why Validate
            // tests _overlay before it uses it.
            return;
        }
        _validations.push_back(std::make_unique<IconValidator>());
        _validations.push_back(std::make_unique<CacheValidator>());
        _overlay.emplace([this] { Draw(); });
        _started = core::EnsuredService<core::IMessageBus>()->Subscribe<core::AllInitializedMessage>(
            [this](auto&) { Validate(); });
    }

    void Destroyed() override
    {
        // The subscription ends first, so that a message cannot start the checks while the overlay
        // is being taken down.
        _started.End();
        _overlay.reset();
    }

    void Validate()
    {
        // Validate can also be called by name through kTable. Stopping the earlier routines keeps
        // two runs from changing the same check at once.
        StopAllRoutines();
        for (const auto& validation : _validations)
            StartRoutine(validation->StartValidation());
        if (_overlay)
            _overlay->Show(true);
    }

    void Draw()
    {
        const overlay::Area area({0, 0}, engine::Screen::Current().Size);
        // The area and the scroll view last until the end of Draw and so enclose all lines. The
        // position is a member because the scroll object is made anew each time.
        const overlay::Scroll scroll(_scrollPosition);
        for (const auto& validation : _validations)
            validation->DrawStatus();
    }

    std::vector<std::unique_ptr<IValidation>> _validations;
    glm::vec2 _scrollPosition{0};
    std::optional<SharedOverlay> _overlay;
    engine::Subscription _started;
};

const engine::Table Validator::kTable =
    engine::Describe<Validator, engine::Component>("Validator", {}, {{"Validate", &Validator::Validate}});

}

void IValidation::DrawLine(const std::string& text, ValidationStyle style)
{
    overlay::Label(text, GetValidationGUIStyle(style));
}

}
