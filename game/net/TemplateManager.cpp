#include "net/TemplateManager.h"

#include "core/ExceptionExtensions.h"
#include "core/InitializableService.h"
#include "core/TerminateGameMessage.h"

#include <fmt/format.h>

#include <algorithm>

namespace net {
namespace {

class TemplateManager final : public ITemplateManager, public core::InitializableService {
public:
    TemplateManager(core::Service<TemplateService> service, core::Service<core::ICoroutineStarter> starter,
        core::Service<ITemplateCache> cache)
        : _service(service)
        , _starter(starter)
        , _cache(cache)
    {
    }

    int PriorityNum() const override { return -1; }

    void RegisterTemplateProvider(ITemplateRequester& requester) override
    {
        const core::Service<ITemplateRequester> provider = requester;
        if (std::ranges::find(_templateProvider, provider) == _templateProvider.end())
            _templateProvider.push_back(provider);
    }

private:
    void InitializeSelf() override
    {
        AddSubscribtionForCleanup(
            _service->getTemplates.OnComplete.Subscribe([this](const std::vector<engine::JsonText>& sets) {
                _routine = _starter->StartCoroutine(ProcessTemplates(sets));
            }));
        _requests.clear();
        _routine = _starter->StartCoroutine(LoadTemplates());
    }

    void DeInitializeSelf() override { _routine.Stop(); }

    // One module a frame, so that the loading screen keeps moving.
    engine::Routine LoadTemplates()
    {
        for (size_t i = 0; i < _templateProvider.size(); ++i) {
            _requests.push_back(_templateProvider[i]->GetRequest());
            if (_cache)
                _requests.back()->TryLoadFromCache(*_cache);
            co_await engine::EndOfFrame();
        }
        if (_requests.empty()) {
            IsInitializedSelf = true;
            co_return;
        }
        AskForTemplates();
    }

    void AskForTemplates()
    {
        std::vector<TemplateSetName> missing;
        for (const auto& request : _requests) {
            if (!request->Name.LoadedFromCache)
                missing.push_back(request->Name);
        }
        _asked = missing.size();
        _service->getTemplates.Send(missing);
    }

    engine::Routine ProcessTemplates(std::vector<engine::JsonText> sets)
    {
        if (sets.size() < _asked)
            throw engine::Error(fmt::format("the server sent {} of {} template sets", sets.size(), _asked));
        size_t next = 0;
        for (const auto& request : _requests) {
            try {
                if (request->Name.LoadedFromCache)
                    request->ProcessResult({}, _cache);
                else
                    request->ProcessResult(sets[next++], _cache);
            } catch (const OtherVersion& error) {
                _bus->Publish(core::TerminateGameMessage{
                    this, core::TerminateError::OtherVersion, WebError{core::GetFormatted(error)}});
                co_return;
            }
            co_await engine::EndOfFrame();
        }
        co_await engine::EndOfFrame();
        IsInitializedSelf = true;
    }

    core::Service<TemplateService> _service;
    core::Service<core::ICoroutineStarter> _starter;
    core::Service<ITemplateCache> _cache;
    core::EnsuredService<core::IMessageBus> _bus;
    std::vector<core::Service<ITemplateRequester>> _templateProvider; // in the order of their registration
    std::vector<std::unique_ptr<ITemplateRequest>> _requests;
    size_t _asked = 0;
    engine::RoutineHandle _routine;
};

}

std::unique_ptr<ITemplateManager> MakeTemplateManager(core::Service<TemplateService> service,
    core::Service<core::ICoroutineStarter> starter, core::Service<ITemplateCache> cache)
{
    return std::make_unique<TemplateManager>(service, starter, cache);
}

engine::Subscription RegisterTemplateProviders(core::ServiceManager& services)
{
    return services.Activated.Subscribe([&services](core::IService& built) {
        if (const auto requester = dynamic_cast<ITemplateRequester*>(&built))
            services.GetService<ITemplateManager>()->RegisterTemplateProvider(*requester);
    });
}

}
