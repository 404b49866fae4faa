#include "model/online/RelayRoom.h"

#include "engine/base/Json.h"
#include "engine/base/Table.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

namespace online {

const engine::Table RelayLobby::kTable =
    engine::Describe<RelayLobby>("RelayLobby", {{"name", &RelayLobby::Name}, {"type", &RelayLobby::Type}});

const engine::Table RoomProperties::kTable = engine::Describe<RoomProperties>("RoomProperties",
    {
        {"tid", &RoomProperties::TemplateId},
        {"C0", &RoomProperties::Rating},
        {"C1", &RoomProperties::Key},
        {"C2", &RoomProperties::ReservedFor},
    });

void RoomProperties::Merge(const RoomProperties& other)
{
    if (other.TemplateId)
        TemplateId = other.TemplateId;
    if (other.Rating)
        Rating = other.Rating;
    if (!other.Key.empty())
        Key = other.Key;
    if (other.ReservedFor)
        ReservedFor = other.ReservedFor;
}

const engine::Table RoomFilter::kTable = engine::Describe<RoomFilter>("RoomFilter",
    {
        {"template_id", &RoomFilter::TemplateId},
        {"lowest_rating", &RoomFilter::LowestRating},
        {"highest_rating", &RoomFilter::HighestRating},
        {"key", &RoomFilter::Key},
        {"reserved_for", &RoomFilter::ReservedFor},
    });

const engine::Table RelayPlayer::kTable = engine::Describe<RelayPlayer>("RelayPlayer",
    {
        {"actor", &RelayPlayer::ActorNumber},
        {"user_id", &RelayPlayer::UserId},
        {"local", &RelayPlayer::IsLocal},
        {"master", &RelayPlayer::IsMasterClient},
        {"inactive", &RelayPlayer::IsInactive},
    });

std::string RelayPlayer::ToString() const
{
    return fmt::format("#{}{}{}{}{}", ActorNumber, UserId ? " " + UserId.Value() : "",
        IsLocal ? " (local)" : "", IsMasterClient ? " (master)" : "", IsInactive ? " (inactive)" : "");
}

const engine::Table RelayRoom::kTable = engine::Describe<RelayRoom>("RelayRoom",
    {
        {"name", &RelayRoom::Name},
        {"lobby", &RelayRoom::Lobby},
        {"properties", &RelayRoom::Properties},
        {"open", &RelayRoom::IsOpen},
        {"visible", &RelayRoom::IsVisible},
        {"players", &RelayRoom::Players},
    });

std::vector<core::MongoId> RelayRoom::ExpectedUsers() const
{
    return Properties.ReservedFor ? std::vector{Properties.ReservedFor} : std::vector<core::MongoId>();
}

std::string RelayRoom::ToString() const
{
    return fmt::format("Room '{}': {}, {}, {} of {} players, {}", Name, IsOpen ? "open" : "closed",
        IsVisible ? "visible" : "hidden", PlayerCount(), kPlacesInRoom, engine::ToJson(Properties));
}

std::string RelayRoom::PlayersToString() const
{
    std::vector<std::string> texts;
    for (const RelayPlayer& player : Players)
        texts.push_back(player.ToString());
    return engine::Join(texts, ", ");
}

}
