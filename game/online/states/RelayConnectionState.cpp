#include "online/states/RelayConnectionState.h"

#include "core/CoroutineStarter.h"
#include "core/Localization.h"
#include "engine/base/Clock.h"
#include "feedback/popups/PopupMessages.h"
#include "net/ServerAddress.h"
#include "ui/Navigator.h"

namespace online {
namespace {

constexpr double kBetweenAttempts = 2; // seconds

bool MayPass(DisconnectCause cause)
{
    using enum DisconnectCause;
    return cause == ExceptionOnConnect || cause == ClientTimeout || cause == ServerTimeout;
}

// It belongs to the context, and may outlast the state that has started it.
engine::Routine ReconnectAfterDelay(core::Service<IRelayClient> client)
{
    co_await engine::RealSeconds(kBetweenAttempts);
    if (client->KnowsLastServer())
        client->ReconnectAndRejoin();
}

}

AbstractRelayConnectionState::AbstractRelayConnectionState(ConnectionContext& context)
    : Context(context)
    , _bus(*context.Bus)
    , _client(*context.Client)
{
}

void AbstractRelayConnectionState::GiveUp(const std::string& reason)
{
    Context.Manager.DisconnectService();
    ShowPopup(reason); // It must be the first: on the way to the main window others may come.
    _bus.Publish(ui::ClearNavigatorHistoryMessage{this});
    _bus.Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
}

double AbstractRelayConnectionState::Now() { return engine::Clock::Current().Seconds(); }

engine::RoutineHandle AbstractRelayConnectionState::Start(engine::Routine routine)
{
    return core::EnsuredService<core::ICoroutineStarter>()->StartCoroutine(std::move(routine));
}

std::string AbstractRelayConnectionState::ReasonFor(const char* reason)
{
    return net::ServerAddress::IsAnothers() ? "popup_friends_server_gone" : reason;
}

void AbstractRelayConnectionState::ShowPopup(const std::string& reason) const
{
    _bus.Publish(feedback::ShowTextMessage(this, core::Loca::Get(reason + "_text"),
        core::Loca::Get(reason + "_title"), "icon_error", feedback::PopupFlag::ShowDuringMatch));
}

void AbstractRelayConnectionState::StopReconnecting()
{
    Context.ReconnectRoutine.Stop();
    Context.ReconnectRoutine = {};
    Context.ConnectionLostTimestamp.reset();
}

void ReconnectingState::OnFailedToConnectToRelay(DisconnectCause cause)
{
    if (MayPass(cause))
        Reconnect();
    else
        GiveUp("popup_relay_connection_failed");
}

void ReconnectingState::OnConnectionFail(DisconnectCause cause)
{
    if (MayPass(cause))
        Reconnect();
}

void ReconnectingState::Reconnect()
{
    if (Context.ReconnectRoutine.IsRunning())
        return;
    std::optional<double>& deadline = Context.ConnectionLostTimestamp;
    if (deadline && Now() >= *deadline)
        return FinalConnectionLost();
    if (!deadline)
        deadline = Now() + Patience();
    Context.ReconnectRoutine = Start(ReconnectAfterDelay(Context.Client));
}

}
