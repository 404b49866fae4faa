#include "park_view/placing/MoveEntityInputMode.h"

#include "app/settings/SettingsManager.h"
#include "core/CoroutineStarter.h"
#include "core/Localization.h"
#include "engine/draw/Camera.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/hints/HintMessages.h"
#include "park/InstanceManager.h"
#include "park/building/BuildingMessages.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park_view/camera/CameraMessages.h"
#include "park_view/marks/HighlightMessages.h"
#include "park_view/placing/PlacingMessages.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace park_view {

using world::Cell;
using world::CellSet;
using world::GameEntityState;

MoveEntityInputMode::MoveEntityInputMode(world::GameEntity& entity, const MoveSettings& settings)
    : _entity(&entity)
    , _placableModule(entity.GetModule<park::IPlacableModule>())
    , _settings(settings)
    , _startCell(entity.Spatial->Cell())
{
    const core::EnsuredService<app::ISettingsManager> playersSettings;
    _zoomFactor = static_cast<float>(playersSettings->Settings()->PlacementZoomStrength) / 3;
    _revertsZoom = _zoomFactor > 0 && settings.ShouldRevert && _placableModule->AdjustZoomToBounds();
    entity.SetCurrentState(GameEntityState::Placing);
}

void MoveEntityInputMode::Start()
{
    const core::EnsuredService<core::ICoroutineStarter> starter;
    _started = true;
    Listen();
    _marking = starter->StartCoroutine(MarkAfterThisFrame());
    _telling = starter->StartCoroutine(TellModuleSoon());
    _bus->Publish(feedback::ShowHintMessage{this, feedback::HintConfig::Of(HINT_TYPE)});
    if (_zoomFactor > 0 && _settings.ShouldZoom && _placableModule->AdjustZoomToBounds())
        ZoomIn();
}

void MoveEntityInputMode::Listen()
{
    _tokens.push_back(
        _bus->Subscribe<MoveArrowClickedMessage>([this](const MoveArrowClickedMessage& message) {
            const glm::ivec2 way = glm::ivec2(message.Direction) * _settings.StepSize;
            MoveTo(_entity->Spatial->Cell().Translated(way.x, way.y, 0));
            Renew();
        }));
    _tokens.push_back(_bus->Subscribe<world::EntitiesRemovedMessage>([this](auto& message) {
        if (!std::ranges::count(message.Entities, _entity))
            return;
        _entity = nullptr; // There is nothing to put back.
        _inputManager->StopInputMode(world::InputModeStop::Cancel);
    }));
    _tokens.push_back(_bus->Subscribe<park::ParkSwitchStartedMessage>(
        [this](auto&) { _inputManager->StopInputMode(world::InputModeStop::Cancel); }));
}

void MoveEntityInputMode::StopListening()
{
    _started = false;
    _tokens.clear();
    _marking.Stop();
    _telling.Stop();
}

// The larger the entity is, the less the view closes in.
void MoveEntityInputMode::ZoomIn()
{
    int size = 0;
    for (const world::Rectangle2D& box : _entity->Spatial->OccupiedCells().GetLargestRectangles())
        size = std::max({size, box.Width, box.Height});
    const glm::vec2 screen = ui::WorldGUIUtils::MainCamera().PixelSize();
    const float zoom = 1.5f - static_cast<float>(size) * (screen.x / std::max(screen.y, 1.f)) / 14;
    _bus->Publish(ZoomCameraMessage{this, ZoomType::FIXED, _zoomFactor * zoom, true});
}

engine::Routine MoveEntityInputMode::MarkAfterThisFrame()
{
    co_await engine::EndOfFrame();
    const Cell cell = _entity->Spatial->Cell();
    _inputManager->HandledTouchX = static_cast<float>(cell.X());
    _inputManager->HandledTouchY = static_cast<float>(cell.Y());
    _placableModule->HighlightEntities();
    Renew();
    if (!_settings.Drag && !_settings.DiscardFirstInvalidMsg)
        ShowMessages(cell);
}

engine::Routine MoveEntityInputMode::TellModuleSoon()
{
    co_await engine::RealSeconds(0.1);
    _placableModule->PlacementStarted();
}

Cell MoveEntityInputMode::Snapped(Cell cell) const
{
    return cell.Translated(-(cell.X() % _settings.StepSize), -(cell.Y() % _settings.StepSize), 0);
}

void MoveEntityInputMode::MoveTo(Cell target)
{
    const Cell snapped = Snapped(target);
    _entity->Spatial->MoveTo(Cell::GetCell(std::max(snapped.X(), 0), std::max(snapped.Y(), 0), 0));
}

bool MoveEntityInputMode::IsHotZone(Cell cell) const
{
    return _settings.Drag || _referenceCell || _entity->Spatial->Occupies(cell);
}

void MoveEntityInputMode::SetDown(bool down, Cell cell, engine::Handle<world::GameEntity> entity)
{
    _settings.Drag &= down;
    if (down) {
        if (IsHotZone(cell) || entity == _entity)
            _referenceCell = Snapped(cell);
        _currentCell = cell; // The pointer has come here unheard, and the drag counts from here.
        return;
    }
    if (std::exchange(_referenceCell, Cell()))
        ShowMessages(cell);
    if (_invalidReasons)
        _placableModule->PlacementStarted();
}

void MoveEntityInputMode::OnCurrentCellSet(Cell cell, bool changed)
{
    if (!_started || !changed || (!_referenceCell && !_settings.Drag))
        return;
    const Cell snapped = Snapped(cell);
    const Cell before = std::exchange(_referenceCell, snapped);
    if (before && _entity->Spatial->OccupiedCells().Count() > 1)
        MoveTo(_entity->Spatial->Cell().Translated(snapped.X() - before.X(), snapped.Y() - before.Y(), 0));
    else
        MoveTo(snapped);
    Renew();
}

void MoveEntityInputMode::OnClicked(Cell cell)
{
    MoveTo(cell);
    std::vector<park::NotPlacableReason> reasons;
    if (_entity->Spatial->OccupiedCells().Count() <= 1
        && _placableModule->GetInvalidCells(reasons).Count() > 0)
        MoveTo(DetermineNextCell());
    Renew();
    ShowMessages(_entity->Spatial->Cell());
}

void MoveEntityInputMode::EnqueueLastCell() const
{
    _prevCells.push_back(_entity->Spatial->Cell());
    if (_prevCells.size() > 2)
        _prevCells.pop_front();
}

// The last resort is not tested, so the entity may come to a cell that is taken too.
Cell MoveEntityInputMode::DetermineNextCell() const
{
    const world::Rectangle2D& bounds = _entity->Spatial->OccupiedCells().Bounds();
    const auto beside = [&](const glm::ivec2& way) {
        return _entity->Spatial->Cell().Translated(bounds.Width * way.x, bounds.Height * way.y, 0);
    };
    std::vector<glm::ivec2> ways{{0, 1}, {1, 0}, {0, -1}};
    if (_prevCells.size() == 2) {
        const glm::ivec2 last(_prevCells[1].X() - _prevCells[0].X(), _prevCells[1].Y() - _prevCells[0].Y());
        ways.insert(ways.begin(), glm::sign(last));
    }
    for (const glm::ivec2& way : ways) {
        if (IsFree(beside(way)))
            return beside(way);
    }
    return beside({-1, 0});
}

bool MoveEntityInputMode::IsFree(Cell corner) const
{
    const world::Rectangle2D& bounds = _entity->Spatial->OccupiedCells().Bounds();
    const CellSet block(corner.X(), corner.Y(), bounds.Width, bounds.Height, 0, 1);
    return std::ranges::none_of(block, [this](Cell cell) { return _placableModule->IsCellBlocked(cell); });
}

int MoveEntityInputMode::GetNotBlockedDirections() const
{
    const auto ifFree = [this](int direction, int x, int y, int width, int height) {
        for (const Cell cell : CellSet(x, y, width, height, 0, 1)) {
            for (const auto& other :
                _entity->EntityManager().GetNonGroundEntitiesAt(cell, world::Agents::Ignore)) {
                if (other->CurrentState() == GameEntityState::Default)
                    return 0;
            }
        }
        return direction;
    };
    const world::Rectangle2D& box = _entity->Spatial->OccupiedCells().Bounds();
    return ifFree(ShowMoveArrowsMessage::North, box.X, box.Y - 1, box.Width, 1)
        | ifFree(ShowMoveArrowsMessage::South, box.X, box.Y2(), box.Width, 1)
        | ifFree(ShowMoveArrowsMessage::West, box.X - 1, box.Y, 1, box.Height)
        | ifFree(ShowMoveArrowsMessage::East, box.X2(), box.Y, 1, box.Height);
}

void MoveEntityInputMode::Renew()
{
    RenewInvalidCells();
    _bus->Publish(ShowMoveArrowsMessage{this, _entity->Spatial->OccupiedCells(), ShowMoveArrowsMessage::All});
}

void MoveEntityInputMode::RenewInvalidCells()
{
    const CellSet invalid = _placableModule->GetInvalidCells(_invalidReasons.emplace());
    CellSet others = _entity->Spatial->OccupiedCells();
    for (const Cell cell : invalid)
        others.Remove(cell);
    _bus->Publish(ShowInvalidCellsMessage{this, invalid, true});
    _bus->Publish(ShowValidCellsMessage{this, Fits() ? others : CellSet()});
    _bus->Publish(ShowNeutralCellsMessage{this, Fits() ? CellSet() : others});
}

void MoveEntityInputMode::ShowMessages(Cell cell)
{
    if (!_invalidReasons)
        return;
    const std::vector<park::NotPlacableReason> reasons = *_invalidReasons;
    for (const park::NotPlacableReason reason : reasons)
        _bus->Publish(
            feedback::ShowScrollingMessageMessage{this, core::Loca::Get(park::DisplayOf(reason)), cell});
    _bus->Publish(park::NotPlacableReasonsShownMessage{this, reasons});
}

void MoveEntityInputMode::CommitInternal()
{
    StopListening();
    if (!_entity)
        return;
    RenewInvalidCells();
    if (Fits()) {
        Keep();
        return;
    }
    ShowMessages(_entity->Spatial->Cell());
    Revert();
}

void MoveEntityInputMode::CancelInternal()
{
    StopListening();
    if (_entity)
        Revert();
}

void MoveEntityInputMode::Keep()
{
    _placableModule->PlacementCommit();
    _entity->GetModule<park::IGameEntityDataProvider>()->CommitUpdate();
    _entity->SetCurrentState(GameEntityState::Default);
    _bus->Publish(park::GameEntityMovedMessage{{this, _entity}, _startCell, _entity->Spatial->Cell()});
}

void MoveEntityInputMode::Revert()
{
    _entity->Spatial->MoveTo(_startCell);
    // The model must have ended its turn when its spots are filed. An object that was never built is gone by
    // then.
    const engine::Handle<world::GameEntity> entity = _entity;
    _placableModule->PlacementCanceled();
    if (entity)
        entity->SetCurrentState(GameEntityState::Default);
}

void MoveEntityInputMode::CleanUp()
{
    _bus->Publish(ShowInvalidCellsMessage{this, {}, true});
    _bus->Publish(ShowValidCellsMessage{this});
    _bus->Publish(ShowNeutralCellsMessage{this});
    _bus->Publish(ShowMoveArrowsMessage{this});
    if (_revertsZoom)
        _bus->Publish(ZoomCameraMessage{this, ZoomType::REVERT, 0.7f, true});
    _bus->Publish(ShowEntityHighlightArrowsMessage{this});
    _bus->Publish(feedback::HideHintMessage{this, HINT_TYPE});
}

}
