#pragma once

#include "model/Club.h"
#include "model/net/TransferData.h"

#include <optional>
#include <string>
#include <vector>

namespace comeback {

// Something that the server has to tell a player, until he has seen it.
struct VOBackendNotification {
    core::MongoId Id;
    int Type = 0; // It selects the handler.
    engine::JsonText Params; // They depend on the type.

    std::string Param(
        const std::string& key) const; // Returns it as a text, which is empty when it is missing.

    static const engine::Table kTable;
};
using GetNotificationsResponse = std::vector<VOBackendNotification>;

// Only the server knows the effects of these two (server/News.cpp). This one is answered with all that wait.
struct GetNotificationsCommand {
    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

struct NotificationFetchedCommand {
    core::MongoId NotificationId;
    std::optional<net::TransferData> Param;

    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

}
