#include "model/app/StoredTimes.h"

#include "model/app/GetUserResponse.h"
#include "model/boosters/VOBooster.h"
#include "model/club/VOPlayer.h"
#include "model/economy/VOPaymentPackage.h"
#include "model/economy/VOSpecialOffer.h"
#include "model/feedback/Entry.h"
#include "model/park/VOEmployee.h"
#include "model/park/VOIncome.h"
#include "model/products/VOUserProduct.h"
#include "model/tasks/VOTask.h"

namespace app {

void ForEachStoredTime(GetUserResponse& user, const std::function<void(core::EpochTime&, Tense)>& visit)
{
    const auto past = [&](core::EpochTime& time) {
        if (time)
            visit(time, Tense::Past);
    };
    const auto future = [&](core::EpochTime& time) {
        if (time)
            visit(time, Tense::Future);
    };

    past(user.LastChange);
    past(user.Income->LastCollectedTimestamp);
    for (const auto& player : user.Players)
        past(player->LastStaminaRefill);
    for (const auto& pack : user.Boosters) {
        for (const auto& card : pack->Items) {
            if (card->Specialinfo)
                past(card->Specialinfo->LastStaminaRefill);
        }
    }
    for (const auto& product : user.Warehouse)
        past(product->LastUpdated);
    for (const auto& entry : user.Systemlog)
        past(entry->Time);

    future(user.FriendBuffActiveTime);
    for (const auto& offer : user.SpecialOffers)
        future(offer->OfferExpirationTime);
    for (const auto& package : user.UnlockedPaymentPackages)
        future(package->PackageExpirationTime);
    for (const auto& employee : user.Employees)
        future(employee->ExpirationTime);
    for (const auto& task : user.Tasks)
        future(task->ChallengeExpirationTime);
}

}
