#pragma once

#include "core/CoroutineStarter.h"
#include "net/TemplateRequest.h"
#include "net/ZeJsonCall.h"

#include <memory>

namespace net {

// The server's service "templates".
struct TemplateService : BaseService {
    explicit TemplateService(core::Service<IRemoteServices> remoting)
        : BaseService(remoting, "templates")
    {
    }
    ZeJsonCall<std::vector<engine::JsonText>> getTemplates{*this, "getTemplates"}; // list of TemplateSetName
};

// Fetches the template sets of all modules in one call, before any other service starts.
class ITemplateManager : public core::IService {
public:
    virtual void RegisterTemplateProvider(ITemplateRequester& requester) = 0; // twice counts once
};

// Without a cache every set comes from the server.
std::unique_ptr<ITemplateManager> MakeTemplateManager(
    core::Service<TemplateService>, core::Service<core::ICoroutineStarter>, core::Service<ITemplateCache>);

// While it lasts, each requester that the container builds is registered.
[[nodiscard]] engine::Subscription RegisterTemplateProviders(core::ServiceManager& services);

}
