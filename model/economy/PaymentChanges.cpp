#include "model/economy/PaymentChanges.h"

#include "model/Change.h"
#include "model/economy/BalanceRules.h"

namespace economy {

const engine::Table VOUserPayment::kTable = engine::Describe<VOUserPayment>("VOUserPayment",
    {
        {"_id", &VOUserPayment::Id},
        {"amount", &VOUserPayment::Amount},
        {"has_payed_premium", &VOUserPayment::Payed},
        {"granted_rewards", &VOUserPayment::Rewards},
        {"package", &VOUserPayment::PackageId},
    });

void UnlockPaymentPackage(model::Club& club, const std::string& packageId)
{
    const GetPaymentPrototypesResponse& catalogue = *club.Templates->Payments;
    const auto package = catalogue.GetPackageTemplate(packageId);
    if (!package)
        return;
    club.User->UnlockedPaymentPackages.push_back(engine::MakeRef<VOPaymentPackage>(VOPaymentPackage{
        packageId, core::EpochTime(club.Now.ToLong() + package->Duration), package->OriginalPrice}));
    const auto entry = catalogue.GetPaymentConfig(packageId);
    const bool listed = entry && entry->PackageType == PaymentItemCategory::package;
    club.Tell(UnlockedPaymentPackagesChangedMessage{&club, listed ? entry : nullptr});
}

void RemovePaymentPackage(model::Club& club, const std::string& packageId)
{
    auto& packages = club.User->UnlockedPaymentPackages;
    std::erase(packages, core::FindById(packages, packageId));
    club.Tell(UnlockedPaymentPackagesChangedMessage{&club});
}

const engine::Table FetchPaymentCommand::kTable = model::DescribeChange<FetchPaymentCommand>(
    "fetchPayedPremium",
    {{"payment_id", &FetchPaymentCommand::PaymentId}, {"action_params", &FetchPaymentCommand::ActionParams}});

void FetchPaymentCommand::Apply(model::Club& club)
{
    const engine::Ref<VOUserPayment> payment = core::FindById(club.User->PendingPayments, PaymentId);
    if (!payment)
        return;
    std::erase(club.User->PendingPayments, payment);
    ChangeBalance(club, Currency::Premium, payment->Amount);
    club.Tell(PaymentFetchedMessage{&club, payment});
    RemovePaymentPackage(club, payment->PackageId);
    triggers::RunActions(club, payment->Rewards, ActionParams);
}

const engine::Table PaymentPackageExpiredCommand::kTable =
    model::DescribeChange<PaymentPackageExpiredCommand>(
        "paymentPackageExpired", {{"package_id", &PaymentPackageExpiredCommand::PackageId}});

}
