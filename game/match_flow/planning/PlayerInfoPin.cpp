#include "club/players/PlayerCard.h"
#include "engine/base/Text.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"
#include "geometry/Colours.h"
#include "match/Game.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/planning/PlayerStatLayout.h"
#include "match_flow/planning/PlayerStatSlotAssigner.h"
#include "park_view/marks/Pin.h"
#include "ui/lists/ListProvider.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace match_flow {
namespace {

using club::PlayerStat;

constexpr glm::vec2 kFigure{40, 64}; // The room that a footballer takes on the canvas, around his pin.
constexpr float kGap = 10; // between him and his panel
constexpr std::array<glm::vec2, 8> kSides{
    {{0, 1}, {0, -1}, {1, 0}, {-1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}}};

// The name of a footballer and the four stats that count in his position, with a line that leads to him.
class PlayerInfoPin final : public park_view::Pin {
public:
    glm::vec2 Place() const { return engine::Rect::Of(*GetObject().Parent()).Position(); }

    PlayerStatSlotCollection Slots() const
    {
        PlayerStatSlotCollection slots;
        for (size_t side = 0; side < kSides.size(); ++side) {
            const glm::vec2 size = _statBase->AskedSize();
            slots.push_back({engine::Box::At(Place() + OffsetOf(side) - size / 2.f, size).Grown(2),
                static_cast<int>(kSides.size() - side)});
        }
        return slots;
    }

    void SetActiveSlot(size_t side)
    {
        const glm::vec2 offset = OffsetOf(side), start = glm::normalize(offset) * kFigure / 2.f;
        const glm::vec2 way = offset - start;
        _statBase->SetPosition(offset);
        engine::Rect& line = _line->Rect();
        line.SetPosition(start);
        line.SetSize({line.AskedSize().x, glm::length(way)});
        line.Transform().SetLocalAngles({0, 0, glm::degrees(std::atan2(-way.x, way.y))});
    }

    static const engine::Table kTable;

private:
    glm::vec2 OffsetOf(size_t side) const
    {
        const bool isCorner = kSides[side].x != 0 && kSides[side].y != 0;
        return kSides[side] * ((kFigure + _statBase->AskedSize()) / 2.f + (isCorner ? 3 : kGap));
    }

    void Refresh() override
    {
        const auto* const data = std::any_cast<match::VOPlayerData>(&Config()->Data);
        if (!data)
            return;
        _playerName->SetText(club::LastNameOf(*data->Player));
        for (engine::Image* const mark : {_line.Get(), _side.Get()})
            mark->SetColour(data->Team.Get() == &data->Game->UserTeam() ? _ownColour : _opponentColour);

        const std::array stats = data->Player->PlayerType == club::PlayerType::Goalkeeper
            ? std::array{PlayerStat::Diving, PlayerStat::Passing, PlayerStat::Catching, PlayerStat::Kickout}
            : std::array{PlayerStat::Pace, PlayerStat::Passing, PlayerStat::Shooting, PlayerStat::Tackling};
        for (size_t i = 0; i < stats.size(); ++i) {
            const engine::Object& row = *_statList->Children().at(i);
            row.GetBelow<engine::Image>()->SetSprite(
                ui::IconUtils::GetIcon("player_card_icon_stat_" + engine::ToLower(engine::NameOf(stats[i]))));
            row.GetBelow<engine::Label>()->SetText(std::to_string(match::StatOf(*data->Player, stats[i])));
        }
    }

    engine::Handle<engine::Rect> _statBase;
    engine::Handle<engine::Label> _playerName;
    engine::Handle<engine::Object> _statList; // with four rows
    engine::Handle<engine::Image> _line, _side;
    engine::Colour _ownColour, _opponentColour;
};

const engine::Table PlayerInfoPin::kTable = engine::Describe<PlayerInfoPin, park_view::Pin>("PlayerInfoPin",
    {
        {"StatBase", &PlayerInfoPin::_statBase},
        {"PlayerName", &PlayerInfoPin::_playerName},
        {"StatList", &PlayerInfoPin::_statList},
        {"Line", &PlayerInfoPin::_line},
        {"Side", &PlayerInfoPin::_side},
        {"OwnColour", &PlayerInfoPin::_ownColour},
        {"OpponentColour", &PlayerInfoPin::_opponentColour},
    });

// A slot as developers see it.
struct DebugSlot {
    engine::Box Area;
    bool IsBlocked = false;
    int FreeRivals = 0, Rivals = 0; // The slots of other panels that overlap it.
};

std::vector<DebugSlot> DebugSlots(
    const std::vector<PlayerStatSlotCollection>& labels, const std::vector<engine::Box>& obstacles)
{
    const auto overlap = [](const engine::Box& a, const engine::Box& b) { return !a.Within(b).IsEmpty(); };
    std::vector<DebugSlot> slots;
    for (const PlayerStatSlotCollection& label : labels) {
        for (const PlayerStatSlot& slot : label) {
            slots.push_back({slot.Area,
                std::ranges::any_of(obstacles, [&](auto& other) { return overlap(slot.Area, other); })});
        }
    }
    for (size_t i = 0; i < slots.size(); ++i) {
        for (size_t other = 0; other < slots.size(); ++other) {
            if (other / kSides.size() != i / kSides.size() && overlap(slots[i].Area, slots[other].Area)) {
                ++slots[i].Rivals;
                slots[i].FreeRivals += !slots[other].IsBlocked;
            }
        }
    }
    return slots;
}

void ShowDebugSlot(engine::Object& row, const DebugSlot& slot)
{
    constexpr engine::Colour kBlocked{1, 0, 0, 0.2f}, kFree{0, 1, 0, 0.2f};
    const engine::Colour contested =
        geometry::Colours::FromHSV(1 - 0.1f * static_cast<float>(slot.FreeRivals), 0.8f, 0.8f, 0.2f);
    engine::Rect::Of(row).SetPosition(slot.Area.Middle());
    engine::Rect::Of(row).SetSize(slot.Area.Size());
    row.Get<engine::Image>()->SetColour(slot.IsBlocked ? kBlocked : slot.FreeRivals > 0 ? contested : kFree);
    row.GetBelow<engine::Label>(engine::Inactive::Include)
        ->SetText(slot.IsBlocked ? "blocked" : fmt::format("{} / {}", slot.FreeRivals, slot.Rivals));
}

}

const engine::Table PlayerStatSlotAssigner::kTable =
    engine::Describe<PlayerStatSlotAssigner, engine::Component>("PlayerStatSlotAssigner",
        {{"Margin", &PlayerStatSlotAssigner::_margin}, {"DebugSlots", &PlayerStatSlotAssigner::_debugSlots}});

bool PlayerStatSlotAssigner::EnableDebugVisualization() const
{
    return _debugSlots->GetObject().IsActiveSelf();
}

void PlayerStatSlotAssigner::SetEnableDebugVisualization(bool isEnabled)
{
    _debugSlots->GetObject().SetActive(isEnabled);
    _places.reset();
}

void PlayerStatSlotAssigner::LateUpdate(float)
{
    const std::vector<PlayerInfoPin*> pins = GetObject().GetAllBelow<PlayerInfoPin>();
    std::vector<glm::vec2> places;
    for (const PlayerInfoPin* const pin : pins)
        places.push_back(pin->Place());
    if (std::exchange(_places, places) == places)
        return;

    const glm::vec2 size = engine::Rect::Of(GetObject()).Size();
    constexpr float kFar = 1e4f;
    std::vector<engine::Box> obstacles{{-kFar, -kFar, _margin.Left, kFar},
        {-kFar, -kFar, kFar, _margin.Bottom}, {size.x - _margin.Right, -kFar, kFar, kFar},
        {-kFar, size.y - _margin.Top, kFar, kFar}};
    std::vector<PlayerStatSlotCollection> labels;
    for (const PlayerInfoPin* const pin : pins) {
        labels.push_back(pin->Slots());
        obstacles.push_back(engine::Box::At(pin->Place() - kFigure / 2.f, kFigure));
    }
    const std::vector<size_t> slots = AssignStatSlots(labels, obstacles);
    for (size_t i = 0; i < pins.size(); ++i)
        pins[i]->SetActiveSlot(slots[i]);
    if (EnableDebugVisualization())
        _debugSlots->Show<engine::Object>(DebugSlots(labels, obstacles), ShowDebugSlot);
}

}
