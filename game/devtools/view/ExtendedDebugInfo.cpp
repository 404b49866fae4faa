#include "devtools/view/Debugging.h"
#include "devtools/view/FrameRates.h"
#include "devtools/view/SharedOverlay.h"
#include "engine/draw/Screen.h"
#include "model/app/ClientLoginData.h"
#include "net/BatchManager.h"

#include <cmath>

namespace devtools {
namespace {

namespace overlay = engine::overlay;

constexpr double kFlashSeconds = 2;

// Writes version, server, user and frame rates over the game, and a line for each batch that is sent.
class ExtendedDebugInfo final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Started() override
    {
        const app::ConfigData config = Debugging::Instance->Config().value_or(app::ConfigData());
        _basics = "\nVersion " + std::string(app::kGameVersion)
            + "\nServer:" + config.Cdn.BaseURL.value_or(config.Remote.EndPoint.value_or(""));
        _overlay.emplace([this] { Draw(); });
        _overlay->Show(true);
        _batches = core::EnsuredService<net::IBatchManager>()->LazyBatch().ExecutionDelegate.Subscribe(
            [this](auto&, auto&) { StartRoutine(OnBatchExecuted()); });
    }

    void Destroyed() override
    {
        _batches.End();
        _overlay.reset();
    }

    void Update(float) override { _rates.CountFrame(); }

    engine::Routine OnBatchExecuted()
    {
        ++_flashes;
        co_await engine::Seconds(kFlashSeconds);
        --_flashes;
    }

    void Draw() const
    {
        const float size = std::max(std::floor(engine::Screen::Current().Size.y / 50), 1.f);
        overlay::Caption(_basics + "\nUser: " + CurrentUserId() + "\n" + _rates.Live + "\n" + _rates.Average,
            {.FontSize = size});
        std::string flashes;
        for (int i = 0; i < _flashes; ++i)
            flashes += "sending batch\n";
        if (!flashes.empty())
            overlay::Caption(
                flashes, {.FontSize = size, .Align = overlay::Align::Centre, .Text = {1, 1, 1, 0.8f}});
    }

    std::string _basics;
    FrameRates _rates;
    int _flashes = 0;
    std::optional<SharedOverlay> _overlay;
    engine::Subscription _batches;
};

const engine::Table ExtendedDebugInfo::kTable =
    engine::Describe<ExtendedDebugInfo, engine::Component>("ExtendedDebugInfo");

}
}
