#pragma once

#include "core/Activation.h"
#include "core/CoroutineStarter.h"
#include "core/MessageBus.h"
#include "core/Updater.h"
#include "engine/scene/Component.h"
#include "net/HttpTransport.h"
#include "net/RemoteServices.h"
#include "support/Program.h"

#include <map>
#include <string>
#include <vector>

namespace test {

// A network that delivers only what the test says.
class Transport : public net::IHttpTransport {
public:
    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        Requests.push_back(request);
        if (Broken)
            Fail(Requests.size() - 1);
    }
    void Update() override { }

    std::vector<engine::Ref<net::WebRequest>> Requests; // all that were ever sent
    bool Broken = false; // refuses every connection

    // The newest, unless a number is given.
    net::WebRequest& Newest() { return *Requests.back(); }
    void Reply(const std::string& body) { Reply(Requests.size() - 1, body); }
    void Reply(size_t request, const std::string& body);
    void Fail(size_t request);
};

// A running program with the services that the road to the server needs, but for the network itself.
class Network : public Program, public core::IConfig {
public:
    using MakeTransport = std::unique_ptr<net::IHttpTransport> (*)();

    Network(); // over a test::Transport
    Network(const std::string& endpoint, MakeTransport transport);

    std::optional<std::string> GetValue(std::string_view path) const override;

    // What was published since the last call, in order: "TimeOut false", "Terminate ForceRestart".
    std::vector<std::string> TakeMessages() { return std::exchange(_messages, {}); }

    std::map<std::string, std::string, std::less<>> Config{{"remote/endpoint", "https://club.example/json"},
        {"remote/credentials", "coach:keepie-uppie"}, {"maxRetries", "3"}};
    core::ServiceManager Services;
    test::Transport* Transport = nullptr; // unless another one was asked for
    core::Service<core::IMessageBus> Bus;

private:
    std::vector<std::string> _messages;
    std::vector<engine::Subscription> _tokens;
};

}
