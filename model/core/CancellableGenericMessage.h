#pragma once

#include "model/core/Message.h"

#include <functional>
#include <utility>

namespace core {

// Announces something that a listener may call off.
template <class T>
struct CancellableGenericMessage : MessageBase {
    template <class Sender>
    CancellableGenericMessage(const Sender* sender, T content, std::function<void()> cancelAction)
        : MessageBase(sender)
        , Content(std::move(content))
        , Cancel(std::move(cancelAction))
    {
        if (!Cancel)
            throw engine::ArgumentError("cancelAction");
    }

    T Content;
    std::function<void()> Cancel;
};

}
