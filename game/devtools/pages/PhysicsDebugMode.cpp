#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "engine/physics/FixedForms.h"
#include "match/GenerateKey.h"
#include "match/pieces/PlayerDataProvider.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

// Shows a digest of where each footballer stands. Two games that play the same match show the same lines.
class PhysicsDebugMode final : public AbstractDebugMode {
public:
    PhysicsDebugMode()
        : AbstractDebugMode("Fixed-point Physics", "", 0)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        const engine::Ref<match::Game> game = RunningMatch();
        if (!game || !game->IsInitialized()) {
            overlay::Label("No match is running.");
            return;
        }
        match::Footballers footballers = game->GetFootballers();
        std::ranges::stable_sort(
            footballers, {}, [](const auto& footballer) { return footballer->Team().IsHomeTeam; });
        for (size_t number = 0; number < footballers.size(); ++number) {
            const match::FixedPointPositionModule& transform = footballers[number]->Transform();
            PrintKey(number, "Position", match::GenerateKey(transform.Position()));
            PrintKey(number, "Rotation", match::GenerateKey(transform.Rotation().Raw));
        }
    }

    static void PrintKey(size_t number, const char* what, const std::string& key)
    {
        overlay::Label(fmt::format("Player {} {}: {}", number, what, key), {.Align = overlay::Align::Right});
        overlay::Space(-5);
    }
};

const RegisteredPage<PhysicsDebugMode> kPage(PagePlace::Physics);

}
}
