/*
 * Decorates the dialog for a new friendship level with nine fireworks, set off one after another.
 * LateInit starts a routine that copies a hidden template into one quarter of the screen after
 * another, and DeInit destroys the copies kept in a shared list.
 */
#include "engine/canvas/Rect.h"
#include "engine/scene/Prefab.h"
#include "feedback/Icons.h"
#include "friends/FriendNotificationData.h"
#include "geometry/Rnd.h"

#include <utility>

namespace friends {
namespace {

// The pause also comes before the first firework, so the nine go off from 0.4 to 3.6 seconds after
// the start.
constexpr double kSecondsBetweenFireworks = 0.4;
// The quarter of the screen in which each firework goes off.
constexpr std::pair<float, float> kQuarters[] = {
    {-1, -1}, {1, 1}, {-1, 1}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}, {1, 1}, {-1, 1}};

// A friendship has reached another level.
class FriendLevelUpNotification final : public feedback::AbstractNotification<FriendLevelUpNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const FriendLevelUpNotificationData&) override
    {
        _frame->SetIcon(feedback::Icons::ICON_HELP_ALL_FRIENDS);
    }

    void LateInit() override
    {
        BaseNotification::LateInit();
        StartRoutine(ShowFireworks());
    }

    void DeInit() override
    {
        BaseNotification::DeInit();
        // The list is emptied as it is taken, so a repeated DeInit finds no copy to destroy again.
        for (const engine::Handle<engine::Object>& firework : std::exchange(_effects, {}))
            firework->Destroy();
    }

    engine::Routine ShowFireworks()
    {
        for (const std::pair<float, float>& quarter : kQuarters) {
            co_await engine::Seconds(kSecondsBetweenFireworks);
            ShowFirework(quarter.first, quarter.second);
        }
    }

    void ShowFirework(float right, float up)
    {
        // The signs choose the quarter, the random parts the distance. On a sky of 1000 by 500,
        // the quarter -1, 1 with 0.2 and 0.4 gives the position -200, 200.
        std::uniform_real_distribution<float> fromMiddle(0.15f, 0.42f); // of the screen
        const float x = right * fromMiddle(core::CosmeticRandom());
        const float y = up * fromMiddle(core::CosmeticRandom());
        engine::Object& sky = *_firework->Parent();
        // The copy starts hidden and is activated only after it has its place, so it never shows
        // at the position of the template.
        engine::Object& firework = engine::Instantiate(*_firework, sky, engine::Start::Hidden);
        engine::Rect::Of(firework).SetPosition(glm::vec2(x, y) * engine::Rect::Of(sky).Size());
        firework.SetActive(true);
        _effects.emplace_back(&firework);
    }

    engine::Handle<engine::Object> _firework; // the inactive one that is copied
    std::vector<engine::Handle<engine::Object>> _effects;
};

const engine::Table FriendLevelUpNotification::kTable =
    engine::Describe<FriendLevelUpNotification, feedback::BaseNotification>(
        "FriendLevelUpNotification", {{"Firework", &FriendLevelUpNotification::_firework}});

}
}
