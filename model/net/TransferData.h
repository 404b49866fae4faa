#pragma once

#include "engine/base/OrderedMap.h"
#include "model/net/WebMessagePostData.h"

namespace net {

// What a command tells the server, in the order in which it was added:
//     {"command_name": "raisePlayerStat", "player_id": "5a0b...", "amount": 3}
struct TransferData : engine::OrderedMap<std::string, engine::JsonText> {
    template <class T>
    void Add(const std::string& key, const T& value)
    {
        (*this)[key] = JsonOf(value);
    }

    // Returns what was added under the key, or an empty T when nothing was.
    template <class T>
    T Get(const std::string& key) const
    {
        const engine::JsonText* const found = Find(key);
        return found ? engine::FromJson<T>(found->Text) : T();
    }
};

}

template <>
struct engine::TypeOf<net::TransferData> : engine::TypeOf<engine::OrderedMap<std::string, engine::JsonText>> {
};
