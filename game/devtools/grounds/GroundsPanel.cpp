/*
 * Runs the panel from which tiles are painted and decorations placed. A press on a shelf button
 * sends its kind up to the panel, which starts painting or placing with it. Refresh derives what
 * is shown from the current input mode and the club, and runs again whenever either changes, so
 * the methods that start a mode need not update the panel themselves. The only state the panel
 * keeps of its own is the shelf's type.
 */
#include "devtools/grounds/GroundsTools.h"
#include "devtools/grounds/PaintInputMode.h"
#include "engine/base/Text.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "model/park/VOParkObject.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"
#include "park/entities/FactoryManager.h"
#include "park/entities/GameEntityTypeVel.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/placing/MoveEntityInputMode.h"
#include "park_view/placing/PlacingMessages.h"
#include "products/ProductUtils.h"
#include "ui/ViewModelBehavior.h"
#include "ui/lists/ListProvider.h"
#include "world/CellExtensions.h"

#include <fmt/format.h>

namespace devtools {
namespace {

using park::GameEntityTypeVel;

// The amount that one press of Stock asks GrantStock for.
constexpr int kStock = 10;

// One kind of tile or object on the panel's shelf, with what is left of it.
class GroundsKindButton final : public engine::Component {
public:
    void Show(const products::VOProductTemplate& product, bool isChosen)
    {
        // Set first, because the stock and the label below are made from it, and Clicked sends it
        // later.
        _kind = product.Id.Value();
        const int stock = GroundsTools::StockOf(_kind);
        _icon->SetSprite(products::ProductUtils::GetProductImageSprite(product));
        // A kind "oak_tree" with 7 left reads "oak tree: 7".
        _name->SetText(fmt::format("{}: {}", engine::ReplaceAll(_kind, "_", " "), stock));
        _chosen->SetActive(isChosen);
        // A kind that has run out stays on the shelf, but cannot be pressed.
        GetObject().Get<engine::Control>()->SetInteractable(stock > 0);
    }

    static const engine::Table kTable;

private:
    // The name must match the entry "ChooseKind" in the table of GroundsPanel, since the call is
    // bound by text and not by the compiler.
    void Clicked() { GetObject().SendUpwards("ChooseKind", _kind, engine::Receiver::Required); }

    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Label> _name;
    engine::Handle<engine::Object> _chosen;
    std::string _kind;
};

const engine::Table GroundsKindButton::kTable =
    engine::Describe<GroundsKindButton, engine::Component>("GroundsKindButton",
        {{"Icon", &GroundsKindButton::_icon}, {"Name", &GroundsKindButton::_name},
            {"Chosen", &GroundsKindButton::_chosen}},
        {{"Clicked", &GroundsKindButton::Clicked}});

// The tools of the scene. Paint and Place each open their shelf; during a move the bar stands in their place.
class GroundsPanel final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<net::ClubChangedMessage>([this](auto&) { Refresh(); });
        AddSubscribtionForCleanup(_input->OnInputModeChanged.Subscribe([this] { Refresh(); }));
        // The subscriptions tell only of later changes, so the first state is shown here.
        Refresh();
    }

    void Refresh()
    {
        // The cast gives an empty handle when the current mode is of another type.
        const bool isMoving = static_cast<bool>(
            engine::HandleCast<park_view::MoveEntityInputMode>(_input->GetCurrentInputMode()));
        _tools->SetActive(!isMoving);
        _moveBar->SetActive(isMoving);
        // A hidden shelf is not filled; OpenShelf refreshes after showing it.
        if (!_shelf->GetObject().IsActive())
            return;

        const auto painting = engine::HandleCast<PaintInputMode>(_input->GetCurrentInputMode());
        _shelf->Show<GroundsKindButton>(
            _factories->GetFactoryByEntityType(_shelfType)->GetTemplates(), [&](auto& button, auto& kind) {
                // A kind is marked as chosen only while it is being painted. Placing runs in
                // another mode, so it marks none.
                button.Show(products::ProductOf(_changes->Club(), kind->Id),
                    painting && painting->Kind == kind->Id.Value());
            });
    }

    void Stock() { GroundsTools::GrantStock(kStock); }
    void Paint() { OpenShelf(GameEntityTypeVel::GROUNDS); }
    void Place() { OpenShelf(GameEntityTypeVel::DECORATIONS); }
    void Remove() { _bus->Publish(park_view::ToggleRemoveGroundsUIMessage{this, true}); }

    // The shelf that is open already closes.
    void OpenShelf(world::GameEntityType type)
    {
        // This must come before _shelfType is replaced, as it compares the old type with the new.
        // With the tiles open, Place switches to decorations and keeps the shelf open, and a
        // second Place closes it.
        _shelf->GetObject().SetActive(type != _shelfType || !_shelf->GetObject().IsActiveSelf());
        _shelfType = type;
        // Ends the painting or placing that was begun from the former shelf.
        _input->StopInputMode(world::InputModeStop::Cancel);
        Refresh();
    }

    void ChooseKind(const std::string& kind)
    {
        // The type of the open shelf decides what a kind is used for, as the button sends nothing
        // but the name.
        if (_shelfType == GameEntityTypeVel::GROUNDS) {
            _input->StartInputMode(engine::MakeRef<PaintInputMode>(kind));
            return;
        }
        // Placing starts at the cell in the middle of the view, with the height set to 0.
        const glm::vec3 middle = park_view::CameraComponent::Instance->GetCurrentWorldViewPosition();
        GroundsTools::StartPlacing(kind, world::FromWorldToCell({middle.x, 0, middle.z}));
    }

    engine::Handle<engine::Object> _tools, _moveBar;
    engine::Handle<ui::ListConfig> _shelf;
    // Paint still opens the shelf on its first press, though the type is the same, if the shelf
    // starts out hidden.
    world::GameEntityType _shelfType = GameEntityTypeVel::GROUNDS;
    core::EnsuredService<world::IInputManager> _input;
    core::EnsuredService<park::IFactoryManager> _factories;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table GroundsPanel::kTable =
    engine::Describe<GroundsPanel, ui::ViewModelBehavior>("GroundsPanel",
        {{"Tools", &GroundsPanel::_tools}, {"MoveBar", &GroundsPanel::_moveBar},
            {"Shelf", &GroundsPanel::_shelf}},
        {
            {"Stock", &GroundsPanel::Stock},
            {"Paint", &GroundsPanel::Paint},
            {"Place", &GroundsPanel::Place},
            {"Remove", &GroundsPanel::Remove},
            {"ChooseKind", &GroundsPanel::ChooseKind},
        });

}
}
