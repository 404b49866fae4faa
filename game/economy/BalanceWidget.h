#pragma once

#include "core/MessageBus.h"
#include "model/economy/Currency.h"

#include <glm/vec3.hpp>

#include <cstdint>

// The money in the corner of the screen, as effects see it. Places are in world space.
namespace economy {

// Returns where the currency's icon is. Currencies that the corner does not show land on the default one.
glm::vec3 GetDropLocationForCurrency(Currency currency);

// Tells that money has reached the corner.
struct MoneyLandedMessage : core::MessageBase { };

// Returns whether money is on its way to the corner.
bool IsMoneyFlying();

// Lets money fly to the corner, which has counted it already.
void PlayMoneyEffect(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& from);

// Lets money that has been paid fly out of the corner.
void PlayPaymentEffect(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& to);

// Leaves credited money out of the count, until it is called again with the negative amount.
void WithholdMoney(Currency currency, int64_t amount);

// Lets money that was credited in this frame fly to the corner, which counts it when it lands.
void CollectMoney(core::IMessageBus& bus, Currency currency, int64_t amount, const glm::vec3& from);

}
