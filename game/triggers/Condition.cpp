#include "triggers/Condition.h"

#include "feedback/popups/PopupMessages.h"
#include "friends/FriendNotices.h"
#include "friends/FriendsManager.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "guidance/dialogues/DialogueMessages.h"
#include "model/app/LevelChanges.h"
#include "model/economy/OfferChanges.h"
#include "model/park/NotPlacableReason.h"
#include "model/tasks/TaskRules.h"
#include "model/triggers/ClubConditions.h"
#include "model/triggers/EconomyConditions.h"
#include "model/triggers/FlowConditions.h"
#include "model/triggers/TaskConditions.h"
#include "model/triggers/TriggerRules.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"
#include "ui/BaseWindow.h"
#include "ui/LoadingScreenMessages.h"

#include <algorithm>
#include <utility>

namespace triggers {
namespace {

bool CountsFriends(const VOCondition& kind)
{
    return dynamic_cast<const FriendsInListCondition*>(&kind)
        || dynamic_cast<const FriendsInvitedCondition*>(&kind);
}

int ProgressOf(const VOCondition& kind, const model::Club& club)
{
    const core::EnsuredService<friends::IFriendsManager> manager;
    if (!CountsFriends(kind) || !manager.Ensured())
        return kind.CalcProgress(club);
    const bool wantsAccepted = dynamic_cast<const FriendsInListCondition*>(&kind);
    return static_cast<int>(std::ranges::count_if(manager->Friends(), [=](const friends::FriendRef& other) {
        const friends::FriendState state = other->State();
        return state != friends::FriendState::Deleted
            && (state == friends::FriendState::Accepted) == wantsAccepted;
    }));
}

}

Condition::Condition(engine::Ref<const VOCondition> condition)
    : _template(std::move(condition))
    , _startCount(_template->CalcStartCount ? _template->StartCount : 0)
{
}

template <class M, class F>
void Condition::On(F handler)
{
    _tokens.push_back(_bus->Subscribe<M>(std::move(handler)));
}

template <class M, class F>
void Condition::Count(F counts)
{
    On<M>([this, counts](const M& message) {
        if (counts(message))
            SetProgress(_progress + 1);
    });
}

void Condition::Register()
{
    DeRegister();
    if (_template->ProgressSource() == VOCondition::Source::Record)
        On<net::ClubChangedMessage>([this](auto&) { RefreshProgress(); });
    else
        ListenToEvents();
    // The condition of a task has got its start count since it was offered.
    if (_startCount == VOCondition::kNotTaken)
        _startCount = _template->StartCount;
    if (_startCount == VOCondition::kNotTaken)
        _startCount = ProgressOf(*_template, _changes->Club());
    RefreshProgress();
}

void Condition::StopAtTarget()
{
    DeRegister();
    SetProgress(Target() + std::max(_startCount, 0));
}

void Condition::ListenToEvents()
{
    const VOCondition* const kind = &*_template;
    if (const auto opened = dynamic_cast<const WindowOpenedCondition*>(kind)) {
        Count<ui::WindowOpenedMessage>(
            [=](auto& message) { return message.WindowType == opened->WindowType; });
    } else if (const auto closed = dynamic_cast<const WindowClosedCondition*>(kind)) {
        Count<ui::WindowClosedMessage>(
            [=](auto& message) { return message.WindowType == closed->WindowType; });
    } else if (const auto popup = dynamic_cast<const PopupClosedCondition*>(kind)) {
        Count<feedback::PopupClosedMessage>(
            [=](auto& message) { return message.PopupType == popup->PopupType; });
    } else if (const auto refusal = dynamic_cast<const NotPlacableReasonShownCondition*>(kind)) {
        Count<park::NotPlacableReasonsShownMessage>([=](auto& message) {
            return std::ranges::any_of(
                message.Reasons, [=](auto reason) { return engine::NameOf(reason) == refusal->Reason; });
        });
    } else if (dynamic_cast<const GameStartCompletedCondition*>(kind)) {
        Count<ui::LoadingScreenHiddenMessage>([](auto&) { return true; });
    } else if (dynamic_cast<const DialogueFinishedCondition*>(kind)) {
        On<guidance::DialogueFinishedMessage>([this](auto&) { RefreshProgress(); });
    } else if (dynamic_cast<const CutsceneFinishedCondition*>(kind)) {
        On<guidance::CutsceneFinishedMessage>([this](auto&) { RefreshProgress(); });
    } else if (const auto any = dynamic_cast<const AnyDialogueFinishedCondition*>(kind)) {
        On<guidance::DialogueFinishedMessage>([this, any](auto& message) {
            const auto listed = std::ranges::count(any->DialogueIds, message.Dialogue->Id.Value());
            if (message.Dialogue->Type != guidance::DialogueType::Debug)
                SetProgress(_progress + static_cast<int>(listed));
        });
    } else if (dynamic_cast<const NotInDialogueCondition*>(kind)) {
        On<guidance::DialoguePlayerStartedMessage>([this](auto&) { SetProgress(0); });
        On<guidance::DialogueStoppedMessage>([this](auto&) { SetProgress(1); });
    } else if (const auto chained = dynamic_cast<const TriggerExecutedCondition*>(kind)) {
        Count<TriggerExecutedMessage>(
            [=](auto& message) { return message.Trigger->Id.Value() == chained->TriggerId; });
    } else if (const auto failed = dynamic_cast<const TaskFailedCondition*>(kind)) {
        Count<tasks::TaskFailedMessage>(
            [=](auto& message) { return message.Task->TaskTemplateId == failed->TaskTemplateId; });
    } else if (const auto levels = dynamic_cast<const RepeatingLevelReachedCondition*>(kind)) {
        On<app::LevelUp>([this, levels](auto& message) {
            if (levels->IsPassed(message.OldLevel, message.NewLevel.Level))
                SetProgress(1);
        });
    } else if (CountsFriends(*kind)) {
        On<friends::FriendsChangedMessage>([this](auto&) { RefreshProgress(); });
    } else if (const auto offer = dynamic_cast<const SpecialOfferActiveCondition*>(kind)) {
        // An offer that was found once stays found, unless its absence is what counts.
        On<economy::SpecialOffersChangedMessage>([this, offer](auto&) {
            if (const bool isFound = offer->CalcProgress(_changes->Club()) > 0;
                isFound || offer->NotCondition)
                SetProgress(isFound);
        });
    }
}

void Condition::RefreshProgress() { SetProgress(ProgressOf(*_template, _changes->Club())); }

int Condition::Progress() const { return _progress - std::max(_startCount, 0); }

int Condition::ShownProgress() const { return std::min(std::max(0, Progress()), Target()); }

std::string Condition::ToString() const
{
    return _template->Type() + ":Progress:" + std::to_string(Progress()) + "/" + std::to_string(Target())
        + (_fulfilled ? " fulfilled" : " open");
}

void Condition::SetProgress(int count)
{
    const int startCount = std::max(_startCount, 0);
    const int old = std::exchange(_progress, count);
    if (old != count && std::min(old, count) < int64_t{Target()} + startCount)
        OnProgressChanged();
    const bool was = std::exchange(_fulfilled, _template->IsFulfilledBy(_progress, startCount));
    if (_fulfilled && !was)
        OnFullfilled();
}

}
