#include "server/DailyTasks.h"

#include "engine/base/Text.h"
#include "model/Change.h"
#include "model/tasks/TaskChanges.h"
#include "model/triggers/RewardActions.h"
#include "server/Command.h"

#include <random>

// The sponsors' offers. The server picks them with random numbers of its own, which the game need not repeat.
namespace server {
namespace {

using tasks::VOTaskTemplate;

constexpr int kSizes = 3;
constexpr int kCoinsPerLevelAndSize = 5;

// The id of a daily template is its kind, followed by "_s", "_m" or "_l". One without an ending is small.
struct KindAndSize {
    std::string Kind;
    int Size; // from 1 to 3
};

KindAndSize Classify(const VOTaskTemplate& daily)
{
    const std::string& id = daily.Id.Value();
    int size = 1;
    for (const char* const ending : {"_s", "_m", "_l"}) {
        if (id.ends_with(ending))
            return {id.substr(0, id.size() - 2), size};
        ++size;
    }
    return {id, 1};
}

engine::Ref<tasks::VOTask> MakeOffer(const model::Club& club, const VOTaskTemplate& daily)
{
    const engine::Ref<tasks::VOTask> offer = tasks::MakeTask(daily, core::EpochTime::NOW());
    offer->Id = core::MongoId::CreateNew();
    offer->DailyTaskTemplateId = daily.Id;
    offer->Flags = {tasks::TaskFlag::Generated};
    for (const auto& reward : offer->RedeemInfo.Actions) {
        const auto money = engine::RefCast<triggers::GrantBalanceAction>(reward);
        if (money && money->Currency == economy::Currency::Default)
            money->Amount += kCoinsPerLevelAndSize * club.User->CurrentLevel * Classify(daily).Size;
    }
    return offer;
}

// Adds so many offers of different kinds, in the sizes small, medium, large, small and so on.
void Offer(model::Club& club, int count)
{
    std::random_device random;
    std::vector<engine::Ref<VOTaskTemplate>> left = club.Templates->Tasks->Daily;
    tasks::TaskRecords offers;
    for (int i = 0; i < count; ++i) {
        auto fitting = left;
        std::erase_if(fitting, [&](const auto& daily) { return Classify(*daily).Size != i % kSizes + 1; });
        if (fitting.empty())
            continue;
        const VOTaskTemplate& picked = *fitting[random() % fitting.size()];
        offers.push_back(MakeOffer(club, picked));
        std::erase_if(
            left, [&](const auto& daily) { return Classify(*daily).Kind == Classify(picked).Kind; });
    }
    tasks::AddOffers(club, offers);
}

const Command kRerollTasks("rerollTasks", [](Club& club, const engine::JsonValue& entry, Call&) {
    const economy::PaymentFailure failure = model::RepeatChange<tasks::RerollTasksRequest>(entry, club);
    if (failure != economy::PaymentFailure::None)
        return net::JsonOf(economy::PaymentResponse{economy::PaymentResultIdent::Fault, failure});
    const tasks::TaskRecords before = club.User->Tasks;
    Offer(club, engine::ToInt32(club.Templates->Constant("max_active_tasks")));
    return net::JsonOf(tasks::OffersSince(club, before));
});

const Command kCreateDailyTask("createDailyTask", [](Club& club, const engine::JsonValue& entry, Call& call) {
    if (!call.IsDevelopment)
        throw engine::Error("this change is for developers");
    const auto daily = core::FindById(club.Templates->Tasks->Daily, entry["task_id"].AsText());
    if (!daily)
        throw engine::Error("there is no such daily task");
    const tasks::TaskRecords before = club.User->Tasks;
    tasks::AddOffers(club, {MakeOffer(club, *daily)});
    return net::JsonOf(tasks::OffersSince(club, before));
});

}

void OfferDailyTasks(model::Club& club) { Offer(club, kSizes); }

}
