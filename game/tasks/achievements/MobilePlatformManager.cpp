/*
 * Carries the progress of achievements from the game to a games platform. InitializeSelf sets the
 * platform up and asks for the sign-in; once the sign-in has succeeded and the achievements are
 * built, ReadAchievements picks the tasks with a platform id, syncs them and subscribes to their
 * progress. A progress event goes to the server as a command, and its acceptance leads to
 * ProgressResponseReceived. PlatformGamesManager answers the sync and each acceptance with Mirror,
 * which sends the steps the platform lacks, while IdlePlatformManager does nothing there. Platform
 * calls run inside Try, so an exception becomes a warning.
 */
#include "tasks/achievements/MobilePlatformManager.h"

#include "core/InitializableService.h"
#include "core/Logger.h"
#include "model/tasks/AchievementRules.h"
#include "net/Changes.h"
#include "tasks/achievements/AchievementManager.h"
#include "tasks/achievements/GamesPlatform.h"

#include <fmt/format.h>

#include <algorithm>

namespace tasks {
namespace {

void Log(const std::string& text, core::LogLevel level = core::LogLevel::Log)
{
    core::Logger::Log("[Mobile Platform] " + text, level);
}

// Runs calls of the platform, and returns whether none of them threw. Its failure is no error of the game.
bool Try(const std::function<void()>& calls)
{
    try {
        calls();
        return true;
    } catch (const std::exception& error) {
        Log(std::string("The platform has failed: ") + error.what(), core::LogLevel::Warning);
        return false;
    }
}

// Signs in and follows the achievements. What the platform hears of them is left to a derived class.
class AbstractMobilePlatformManager : public IMobilePlatformManager, public core::InitializableService {
public:
    AbstractMobilePlatformManager(core::Service<net::IChanges> changes,
        core::Service<IAchievementManager> achievements, core::Service<IGamesPlatform> platform)
        : _changes(changes)
        , _platform(platform)
        , _achievementManager(achievements)
    {
    }

    int PriorityNum() const override { return 15; }

    void ForceAuthenticate() override
    {
        if (_init && !_auth)
            Authenticate();
    }

    void ShowAchievementsUI() override
    {
        Try([this] { _platform->ShowAchievementsUI(); });
    }

protected:
    virtual void Init() { }
    virtual void OnAuthenticationSucess() { }
    virtual void SyncPlatformProgress() = 0;

    core::Service<net::IChanges> _changes;
    core::Service<IGamesPlatform> _platform;
    std::vector<AchievementRef> _activeAchievementTasks; // those that are followed

private:
    void InitializeSelf() override
    {
        On<AchievementsBuiltMessage>([this](auto&) { ReadAchievements(); });
        const model::Club& club = _changes->Club();
        // With a constant of 5, a club at level 5 is let in and one at level 4 is not. When Init
        // throws, _init stays false, so no sign-in follows and the next initialisation tries
        // again.
        if (!_init
            && club.Templates->Constant("mobile_achievements_min_level")
                <= static_cast<float>(club.User->CurrentLevel)) {
            Log("Init");
            _init = Try([this] { Init(); });
        }
        if (_init)
            Authenticate();
        IsInitializedSelf = true;
    }

    void DeInitializeSelf() override
    {
        _following.clear();
        _activeAchievementTasks.clear();
    }

    void Authenticate()
    {
        Log("Auth");
        // Try reports only that the request went out; success is known in OnSignInAnswered. That
        // answer arrives after this Try has ended, so it guards its own platform calls.
        if (!Try(
                [this] { _platform->SignIn([this](bool hasSucceeded) { OnSignInAnswered(hasSucceeded); }); }))
            _auth = false;
    }

    void OnSignInAnswered(bool hasSucceeded)
    {
        Log(std::string("Auth success: ") + (hasSucceeded ? "True" : "False"));
        _auth = hasSucceeded;
        if (_auth)
            Try([this] { OnAuthenticationSucess(); });
        ReadAchievements();
    }

    // It needs both the sign-in and the achievements, and either may come first.
    void ReadAchievements()
    {
        if (!_auth || !_achievementManager->AreAchievementsBuilt())
            return;
        Log("Get Achievements");
        _activeAchievementTasks = _achievementManager->AllActiveAchievements();
        std::erase_if(
            _activeAchievementTasks, [](auto& task) { return task->Template().PlatformId.empty(); });
        Log(fmt::format(
            "Found {} Active Achievements flagged for the platform", _activeAchievementTasks.size()));
        Log(fmt::format("Found {} Finished Achievements flagged for the platform",
            std::ranges::count_if(_activeAchievementTasks, &AchievementTask::Fulfilled)));
        SyncPlatformProgress();
        // This can run again after another sign-in or when the achievements are rebuilt. If the
        // old subscriptions were kept, each progress would send its command twice.
        _following.clear();
        for (const AchievementRef& task : _activeAchievementTasks)
            _following.push_back(task->OnProgressed.Subscribe([this, task] { OnAchievementProgress(task); }));
    }

    void OnAchievementProgress(const AchievementRef& task)
    {
        // The platform hears of the progress only after the server has accepted the command, so a
        // refused one is logged and not mirrored here. The command carries the game's id, not the
        // platform's.
        _changes->Make(
            ProgressMobilePlatformAchievementCommand{task->Template().Id}, net::IChanges::Send::WithTheOthers,
            [this, task](auto&) { ProgressResponseReceived(*task); }, net::LogRefusal);
    }

    core::Service<IAchievementManager> _achievementManager;
    std::vector<engine::Subscription> _following;
    bool _init = false, _auth = false; // Both outlast a de-initialisation.
};

class PlatformGamesManager final : public AbstractMobilePlatformManager {
public:
    using AbstractMobilePlatformManager::AbstractMobilePlatformManager;

    void ProgressResponseReceived(const AchievementTask& task) override
    {
        Log("Progress: " + task.Template().PlatformId);
        Mirror(task);
    }

    // The steps between two cups are added now, so that the list agrees with the game's own window.
    void ShowAchievementsUI() override
    {
        // Finished achievements are passed over, as the sync and the accepted commands see to
        // those. Before the first sign-in the list is empty and nothing is mirrored.
        for (const AchievementRef& task : _activeAchievementTasks) {
            if (!task->Fulfilled())
                Mirror(*task);
        }
        AbstractMobilePlatformManager::ShowAchievementsUI();
    }

private:
    void Init() override
    {
        _platform->Initialize();
        _platform->SetDebugLogging(_changes->Club().IsDevelopment);
        _platform->Activate();
    }

    void OnAuthenticationSucess() override
    {
        _platform->SetPopupPosition(IGamesPlatform::PopupPosition::Top);
    }

    void SyncPlatformProgress() override
    {
        // Each Mirror has a Try of its own, so one achievement that fails does not hold up the
        // rest.
        for (const AchievementRef& task : _activeAchievementTasks)
            Mirror(*task);
    }

    // An unlock cannot be undone, so the last step is kept for the last level.
    void Mirror(const AchievementTask& task)
    {
        Try([&] {
            const std::optional<PlatformAchievement> known =
                _platform->GetAchievement(task.Template().PlatformId);
            if (!known || known->IsUnlocked)
                return;
            // Take 10 steps with the platform at 7. A sum of 14 in an unfinished achievement is
            // cut to 9 and sends 2; a finished one sends 3 and unlocks. A platform that is ahead
            // gets nothing, as steps are only added. Without steps the total is 0, so an
            // unfinished one comes to at most -1 and sends nothing, and a finished one goes
            // through ReportProgress.
            const int steps =
                task.Fulfilled() ? known->TotalSteps : std::min(StepsOf(task), known->TotalSteps - 1);
            if (!known->IsIncremental() && task.Fulfilled()) {
                _platform->ReportProgress(known->Id, 100.0);
            } else if (steps > known->CurrentSteps) {
                Log("Correcting the platform's progress for " + known->Name + " (" + known->Id + ")");
                _platform->IncrementAchievement(known->Id, steps - known->CurrentSteps);
            }
        });
    }

    static int StepsOf(const AchievementTask& task)
    {
        // Mirror asks for this sum only while the achievement is unfinished. A level without
        // conditions gives 0.
        int sum = 0;
        for (const AchievementTask::ConditionRef& condition :
            task.ConditionsByLevel(task.NextAchievementLevel()))
            sum += condition->Progress();
        return sum;
    }
};

class IdlePlatformManager final : public AbstractMobilePlatformManager {
public:
    using AbstractMobilePlatformManager::AbstractMobilePlatformManager;

    void ProgressResponseReceived(const AchievementTask&) override { }

private:
    void SyncPlatformProgress() override { }
};

}

std::unique_ptr<IMobilePlatformManager> MakePlatformGamesManager(core::Service<net::IChanges> changes,
    core::Service<IAchievementManager> achievements, core::Service<IGamesPlatform> platform)
{
    return std::make_unique<PlatformGamesManager>(changes, achievements, platform);
}

std::unique_ptr<IMobilePlatformManager> MakeIdlePlatformManager(core::Service<net::IChanges> changes,
    core::Service<IAchievementManager> achievements, core::Service<IGamesPlatform> platform)
{
    return std::make_unique<IdlePlatformManager>(changes, achievements, platform);
}

}
