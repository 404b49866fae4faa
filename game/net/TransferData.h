#pragma once

#include "engine/base/OrderedMap.h"
#include "net/WebMessagePostData.h"

namespace net {

// What a command tells the server, in the order in which it was added:
//     {"command_name": "raisePlayerStat", "player_id": "5a0b...", "amount": 3}
struct TransferData : engine::OrderedMap<std::string, engine::JsonText> {
    template <class T>
    void Add(const std::string& key, const T& value)
    {
        (*this)[key] = JsonOf(value);
    }
};

}

template <>
struct engine::TypeOf<net::TransferData> : engine::TypeOf<engine::OrderedMap<std::string, engine::JsonText>> {
};
