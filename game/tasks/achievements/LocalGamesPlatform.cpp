/*
 * Plays the part of a games platform on the local machine. Definitions come from the content
 * folder and the number kept for each achievement from a file in the data folder; GetAchievement
 * joins the two into what callers see. Initialize loads both, Activate must precede SignIn, and
 * the sign-in is answered at a later TimedUpdate. Until then GetAchievement returns nothing, so
 * progress reports have no effect and the list stays empty. Each accepted report goes through
 * Store, which writes the file at once.
 */
#include "tasks/achievements/LocalGamesPlatform.h"

#include "core/Localization.h"
#include "core/Logger.h"
#include "core/Updater.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "ui/Destinations.h"

#include <algorithm>
#include <map>
#include <utility>

namespace tasks {
namespace {

constexpr const char* kFileName = "platform_achievements.json"; // in content/ and in the data folder

struct PlatformDefinition {
    std::string Id;
    std::string NameKey;
    int TotalSteps = 0;

    static const engine::Table kTable;
};

const engine::Table PlatformDefinition::kTable = engine::Describe<PlatformDefinition>("PlatformDefinition",
    {
        {"id", &PlatformDefinition::Id},
        {"name", &PlatformDefinition::NameKey},
        {"total_steps", &PlatformDefinition::TotalSteps},
    });

// It keeps one number for each achievement: its steps, or 1 for an unlocked one that has none.
class LocalGamesPlatform final : public IGamesPlatform, public core::IUpdatable {
public:
    explicit LocalGamesPlatform(core::Service<core::IMessageBus> bus)
        : _bus(bus)
    {
    }

    void Initialize() override
    {
        _definitions =
            engine::FromJson<std::vector<PlatformDefinition>>(engine::content::Read(kFileName).value_or(""));
        // A missing file means no progress yet. One that cannot be parsed is set aside and _steps
        // keeps what it had, so a damaged file does not stop the start.
        try {
            _steps = engine::FromJson<std::map<std::string, int>>(engine::ReadFile(File()).value_or("{}"));
        } catch (const engine::JsonError&) {
            engine::SetAside(File());
        }
    }

    void SetDebugLogging(bool isOn) override { _isLogging = isOn; }
    void Activate() override { _isActive = true; }

    void SignIn(std::function<void(bool)> answered) override
    {
        if (!_isActive)
            throw engine::Error("the platform is not active");
        _signingIn.push_back(std::move(answered));
    }

    std::optional<PlatformUser> LocalUser() const override
    {
        return _isSignedIn ? std::optional(PlatformUser{"Local player", "local"}) : std::nullopt;
    }

    // The game's own popup announces a cup, so this platform shows none.
    void SetPopupPosition(PopupPosition) override { }

    std::optional<PlatformAchievement> GetAchievement(const std::string& id) const override
    {
        const auto definition = std::ranges::find(_definitions, id, &PlatformDefinition::Id);
        if (!_isSignedIn || definition == _definitions.end())
            return std::nullopt;
        // With 5 steps in total, a stored 5 gives 5 of 5 and unlocked. With none, a stored 1 is
        // clamped to 0 steps, yet passes the test against max(0, 1) and counts as unlocked. The
        // total must not be negative, since std::clamp needs its bounds in order.
        const int total = definition->TotalSteps, steps = _steps.contains(id) ? _steps.at(id) : 0;
        return PlatformAchievement{.Id = id,
            .Name = core::Loca::Get(definition->NameKey),
            .CurrentSteps = std::clamp(steps, 0, total),
            .TotalSteps = total,
            .IsUnlocked = steps >= std::max(total, 1)};
    }

    void IncrementAchievement(const std::string& id, int steps) override
    {
        const std::optional<PlatformAchievement> known = GetAchievement(id);
        // At 7 of 10, five more steps add min(5, 3) and end at 10. Limiting the addend before the
        // sum also keeps a huge count from overflowing.
        if (known && known->IsIncremental() && steps > 0)
            Store(id, known->CurrentSteps + std::min(steps, known->TotalSteps - known->CurrentSteps));
    }

    void ReportProgress(const std::string& id, double percent) override
    {
        // Anything below 100 is ignored. The stored number is the one GetAchievement takes as
        // unlocked: the total, or 1 where there are no steps.
        if (const std::optional<PlatformAchievement> known = GetAchievement(id); known && percent >= 100)
            Store(id, std::max(known->TotalSteps, 1));
    }

    void ShowAchievementsUI() override
    {
        const auto list = engine::MakeRef<PlatformAchievementsWindowAction>();
        for (const PlatformDefinition& definition : _definitions) {
            if (const std::optional<PlatformAchievement> known = GetAchievement(definition.Id))
                list->Achievements.push_back(*known);
        }
        ui::OpenWindow(*_bus, "PlatformAchievementsWindow", list, ui::WindowMode::ShowOverlay);
    }

    void SetUpdater(core::Service<core::IUpdater> updater) override { updater->AddUpdatable(*this); }
    bool OnFixedUpdate(float) override { return true; }

    bool TimedUpdate(float) override
    {
        // The queue is emptied before the answers run, so one that signs in again joins the next
        // round instead of changing the list under the loop. The flag is set first, because an
        // answer may ask for achievements at once.
        for (const auto& answered : std::exchange(_signingIn, {})) {
            _isSignedIn = true;
            answered(true);
        }
        return true;
    }

private:
    static std::filesystem::path File() { return engine::DataFolder() / kFileName; }

    void Store(const std::string& id, int steps)
    {
        if (_isLogging)
            core::Logger::Log(
                "[Platform] " + id + " stands at " + std::to_string(steps), core::LogLevel::Log);
        _steps[id] = steps;
        engine::WriteFile(File(), engine::ToJson(_steps));
    }

    core::Service<core::IMessageBus> _bus;
    std::vector<PlatformDefinition> _definitions;
    std::map<std::string, int> _steps;
    std::vector<std::function<void(bool)>> _signingIn;
    bool _isLogging = false, _isActive = false, _isSignedIn = false;
};

}

std::unique_ptr<IGamesPlatform> MakeLocalGamesPlatform(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<LocalGamesPlatform>(bus);
}

}
