#include "support/Network.h"

#include "core/Initializer.h"
#include "core/TerminateGameMessage.h"
#include "feedback/popups/PopupMessages.h"
#include "net/ServerMessages.h"

namespace test {
namespace {

// Does what the game's first component does for services: passes time on and runs their routines.
class Starter final : public engine::Component, public core::ICoroutineStarter {
public:
    static const engine::Table kTable;

    engine::RoutineHandle StartCoroutine(engine::Routine routine) override
    {
        return StartRoutine(std::move(routine));
    }
    void Update(float seconds) override
    {
        core::ServiceLocator::Instance()->GetService<core::IUpdater>()->Update(seconds);
    }
};
const engine::Table Starter::kTable = engine::Describe<Starter, engine::Component>("TestStarter");

std::unique_ptr<net::IHttpTransport> MakeTestTransport() { return std::make_unique<Transport>(); }

}

void Transport::Reply(size_t request, const std::string& body)
{
    Requests.at(request)->Result = body;
    Requests.at(request)->isDone = true;
}

void Transport::Fail(size_t request)
{
    Requests.at(request)->Error = "no connection";
    Requests.at(request)->isDone = true;
}

Network::Network()
    : Network("https://club.example/json", MakeTestTransport)
{
}

Network::Network(const std::string& endpoint, MakeTransport transport)
{
    Config["remote/endpoint"] = endpoint;
    core::ServiceLocator::SetInstance(Services);
    _tokens.push_back(core::ActivateRoles(Services, *this));
    engine::Object& object = Add(R"(
Start
    + TestStarter
    + HttpMessageQueue
)");
    Services.RegisterInstance<core::ICoroutineStarter>(*object.Get<core::ICoroutineStarter>());
    Services.RegisterInstance<net::IWebMessageQueue>(*object.Get<net::IWebMessageQueue>(), "WebMessageQueue");
    Services.RegisterSingleton(transport);
    Services.RegisterSingleton(core::MakeMessageBus);
    Services.RegisterSingleton(core::MakeApplicationUpdater);
    Services.RegisterSingleton(core::MakeApplicationInitializer);
    Services.RegisterSingleton(net::MakeRemoteServices);
    Services.LoadServices();
    Transport = dynamic_cast<test::Transport*>(Services.GetService<net::IHttpTransport>().Get());
    Bus = Services.GetService<core::IMessageBus>();

    _tokens.push_back(Bus->Subscribe<net::ServerTimeOutMessage>([this](auto& message) {
        _messages.push_back(message.ConnectionEstablished ? "connected" : "late");
    }));
    _tokens.push_back(Bus->Subscribe<core::TerminateGameMessage>([this](auto& message) {
        const std::string error = message.Error ? ": " + message.Error->message : "";
        _messages.push_back(engine::NameOf(message.ErrorType) + error);
    }));
    _tokens.push_back(Bus->Subscribe<feedback::ShowPopupMessage>(
        [this](auto& message) { _messages.push_back("popup: " + message.Config.Data->Content); }));
}

std::optional<std::string> Network::GetValue(std::string_view path) const
{
    const auto found = Config.find(path);
    return found == Config.end() ? std::nullopt : std::optional(found->second);
}

}
