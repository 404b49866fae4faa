#pragma once

#include "model/core/Message.h"
#include "model/economy/PaymentCatalogue.h"

#include <string>

namespace economy {

// Money that the server has booked for the club. It waits in the record until the game fetches it.
struct VOUserPayment {
    core::MongoId Id;
    int Amount = 0; // premium currency
    bool Payed = false;
    triggers::Actions Rewards;
    std::string PackageId; // the catalogue entry, if it belongs to one

    static const engine::Table kTable;
};

struct UnlockedPaymentPackagesChangedMessage : core::MessageBase {
    engine::Ref<VOPaymentConfig> NewPackage; // It is empty when a package was removed.
};

struct PaymentFetchedMessage : core::MessageBase {
    engine::Ref<VOUserPayment> Payment;
};

// Opens a package for the time that its template names. An unknown id opens nothing.
void UnlockPaymentPackage(model::Club& club, const std::string& packageId);
void RemovePaymentPackage(model::Club& club, const std::string& packageId); // Removes the first with this id.

// Credits a pending payment and erases it, so a repetition finds nothing and does nothing.
struct FetchPaymentCommand {
    core::MongoId PaymentId;
    triggers::ActionParams ActionParams;

    void Apply(model::Club& club);
    static const engine::Table kTable;
};

struct PaymentPackageExpiredCommand {
    std::string PackageId;

    void Apply(model::Club& club) { RemovePaymentPackage(club, PackageId); }
    static const engine::Table kTable;
};

}
