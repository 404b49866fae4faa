#pragma once

#include "net/LocalizationResponses.h"
#include "net/ZeJsonCall.h"

#include <memory>

namespace net {

// The server's service "util": texts, and the stamp that says how old they may be. Everybody who asks for it
// gets his own, and hears only of his own requests.
struct UtilService : BaseService {
    explicit UtilService(core::Service<IRemoteServices> remoting)
        : BaseService(remoting, "util")
    {
    }

    ZeJsonCall<GetLocalizationResponse> getLocalization{*this, "getLocalization"}; // the text's key
    // How many texts, from which on, a check sum or null.
    ZeJsonCall<GetLocalizationTableResponse> getLocalizationPart{*this, "getLocalizationPart"};
    ZeJsonCall<int> getLastRecacheDate{*this, "getLastRecacheDate"};
};

}
