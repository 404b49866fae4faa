#include "model/online/RelayProtocol.h"

#include "engine/base/Table.h"

namespace online {

const engine::Table RelayRequest::kTable = engine::Describe<RelayRequest>("RelayRequest",
    {
        {"operation", &RelayRequest::Operation},
        {"link", &RelayRequest::Link},
        {"rules", &RelayRequest::Rules},
        {"game_version", &RelayRequest::GameVersion},
        {"app_id", &RelayRequest::AppId},
        {"user_id", &RelayRequest::UserId},
        {"room", &RelayRequest::Room},
        {"lobby", &RelayRequest::Lobby},
        {"properties", &RelayRequest::Properties},
        {"filter", &RelayRequest::Filter},
        {"publishes_user_ids", &RelayRequest::PublishesUserIds},
        {"open", &RelayRequest::IsOpen},
        {"visible", &RelayRequest::IsVisible},
        {"leaving", &RelayRequest::Leaving},
        {"event", &RelayRequest::Event},
        {"report", &RelayRequest::Report},
    });

const engine::Table RelayNews::kTable = engine::Describe<RelayNews>("RelayNews",
    {
        {"kind", &RelayNews::Kind},
        {"room", &RelayNews::Room},
        {"event", &RelayNews::Event},
        {"error", &RelayNews::Error},
        {"message", &RelayNews::Message},
    });

const engine::Table RelayReply::kTable = engine::Describe<RelayReply>("RelayReply",
    {
        {"status", &RelayReply::Status},
        {"others_about", &RelayReply::AreOthersAbout},
        {"news", &RelayReply::News},
    });

}
