#include "engine/base/Table.h"
#include "model/economy/OfferChanges.h"
#include "model/net/TransferData.h"
#include "server/Command.h"

// The changes of special offers are repeated like all others. When one of them shows that the game has other
// offers than the server, its answer also has "new_offers", which replace the game's whole list.
namespace server {
namespace {

const Command kBuySpecialOffer("buySpecialOffer", [](Club& club, const engine::JsonValue& entry, Call&) {
    const economy::PaymentFailure failure = Repeat(economy::BuySpecialOfferRequest::kTable.Name, entry, club);
    if (failure == economy::PaymentFailure::None)
        return engine::JsonText{R"({"payment_response":{"result":"Success"}})"};
    net::TransferData answer;
    answer.Add("payment_response", economy::PaymentResponse{economy::PaymentResultIdent::Fault, failure});
    answer.Add("new_offers", club.User->SpecialOffers);
    return net::JsonOf(answer);
});

const Command kOfferExpired("specialOfferExpired", [](Club& club, const engine::JsonValue& entry, Call&) {
    const size_t before = club.User->SpecialOffers.size();
    Repeat(economy::SpecialOfferExpiredCommand::kTable.Name, entry, club);
    net::TransferData answer;
    if (before - club.User->SpecialOffers.size() != entry["offers"].Count())
        answer.Add("new_offers", club.User->SpecialOffers);
    return net::JsonOf(answer);
});

}
}
