#pragma once

#include "core/MessageBus.h"
#include "model/economy/BalanceRules.h"
#include "net/Changes.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>

namespace economy {

// The server has confirmed a purchase.
struct PaymentSuccessMessage : core::MessageBase {
    std::string Request; // the name under which it travelled, such as "buyItem"
};

// The other ends of a purchase. The payment manager sends none of them: it tells the player and `performed`.
struct PaymentFailMessage : core::MessageBase { };
struct PaymentPerformedMessage : core::MessageBase { };
struct PaymentCanceledMessage : core::MessageBase { };

// The question before a purchase. The popup adds the price.
struct Confirmation {
    std::string Title; // Title and content are in the player's language.
    std::string Content;
    std::string Icon;
    std::string ButtonKey = "alert_button_yes";
    std::function<void()> OnClose; // It runs when the popup closes, whatever the answer was.
};

// Makes the changes that cost something, or tells the player why he cannot have them. What the club owns and
// could pay is answered by the functions of model/economy/BalanceRules.h.
class IPaymentManager : public core::IService {
public:
    using Send = net::IChanges::Send;
    using Performed = std::function<void(const PaymentResponse&)>;

    // Returns the change as it was made, or nothing after it has shown the player why not. `performed` hears
    // the server's verdict; after a Fault the player has been told and the game keeps what it has done.
    template <std::derived_from<Paid> C>
    std::optional<C> ExecuteRequest(C request, Send send = Send::WithTheOthers, Performed performed = {})
    {
        const model::Club& club = _changes->Club();
        const PaymentFailure forbidden = request.Check(club);
        const Price price = forbidden == PaymentFailure::None ? Price(request.Price(club)) : Price();
        const PaymentFailure failure =
            forbidden == PaymentFailure::None ? CheckPrice(club, price) : forbidden;
        if (failure != PaymentFailure::None) {
            ShowFailMessage(failure, price);
            return std::nullopt;
        }
        return _changes->Make(std::move(request), send, Verdict(price, std::move(performed)));
    }

    // Asks the player first and executes the request when he agrees. `made` hears of it if it could be paid.
    template <std::derived_from<Paid> C>
    void ShowConfirmationPopup(const C& request, const Confirmation& question,
        std::type_identity_t<std::function<void(const C&)>> made = {}, Send send = Send::WithTheOthers)
    {
        if (const PaymentFailure forbidden = request.Check(_changes->Club());
            forbidden != PaymentFailure::None) {
            ShowFailMessage(forbidden, {});
            return;
        }
        Ask(question, request.Price(_changes->Club()), [this, request, made, send] {
            if (const std::optional<C> done = ExecuteRequest(request, send); done && made)
                made(*done);
        });
    }

    // Tells the player why he cannot have something. For missing money the popup shows the way to more.
    virtual void ShowFailMessage(PaymentFailure failure, const Price& price) = 0;

protected:
    explicit IPaymentManager(core::Service<net::IChanges> changes)
        : _changes(changes)
    {
    }

    core::Service<net::IChanges> _changes;

private:
    virtual net::IChanges::Answer Verdict(const Price& price, Performed performed) = 0;
    virtual void Ask(const Confirmation& question, const Price& price, std::function<void()> confirmed) = 0;
};

std::unique_ptr<IPaymentManager> MakePaymentManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>);

}
