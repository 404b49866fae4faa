#include "boosters/BoosterCards.h"
#include "boosters/BoosterManager.h"
#include "club/PlayerManager.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "feedback/PriceDisplayConfig.h"
#include "feedback/popups/BaseNotification.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/products/WarehouseRules.h"
#include "products/ProductViews.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"
#include "ui/lists/SwipeList.h"

#include <algorithm>
#include <utility>

namespace boosters {
namespace {

using core::Loca;
using engine::Tween;
using ui::CloseRestriction;

constexpr float kFlightSeconds = 1.3f;

struct BoostedItemsNotificationData final : feedback::BaseNotificationData {
    std::vector<engine::Ref<products::VOProductTemplate>> BoostedItems;
};

// Shows the products that come more often in a pack.
class BoostedItemsNotification final : public feedback::AbstractNotification<BoostedItemsNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const BoostedItemsNotificationData& data) override
    {
        _list->Show<products::ProductCardView>(
            data.BoostedItems, [](auto& card, auto& product) { card.Show(product); });
    }

    engine::Handle<ui::SwipeListConfig> _list;
};

const engine::Table BoostedItemsNotification::kTable =
    engine::Describe<BoostedItemsNotification, feedback::BaseNotification>(
        "BoostedItemsNotification", {{"List", &BoostedItemsNotification::_list}});

// One kind of pack in the shop, on styles/PackOffer.
class BoosterViewModel final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    std::function<void()> OnBuyBooster, OnOpenBoughtBooster;

    void SetData(const engine::Ref<VOBoosterTemplate>& booster)
    {
        _booster = booster;
        const int owned = GetBoosterAmount(_changes->Club(), booster->Id);
        const bool isGolden = GlowOf(*booster) == ui::StyleColour("gold");
        ui::PaintCard(_background, isGolden ? "gold" : "common");
        _background->SetColour(GlowOf(*booster));
        ui::SetIcon(_icon, booster->Icon());
        _name->SetText(Loca::Get(booster->NameKey()));
        _description->SetText(Loca::Get(booster->DescriptionKey()));
        _contents->SetText(Loca::Get(booster->ContentDescriptionKey()));
        _boosted->SetActive(!booster->Boosted.empty());
        _buyButton->SetActive(owned == 0);
        if (booster->BasePrice)
            _price->SetPrice(booster->GetPrice());
        _openButton->SetActive(owned > 0);
        _openText->SetText(Loca::Get("button_open_booster", {{"amount", owned}}));
    }

    engine::Image& Picture() const { return *_icon; }
    engine::Object& OpenButton() const { return *_openButton; }

    void Buy() { OnBuyBooster(); }
    void Open() { OnOpenBoughtBooster(); }

    void ShowBoosted()
    {
        const auto data = engine::MakeRef<BoostedItemsNotificationData>();
        data->Title = Loca::Get("popup_boosted_items_title");
        data->Content = Loca::Get("popup_boosted_items_text");
        for (const VOBoostedItem& item : _booster->Boosted) {
            if (const auto product = products::FindProduct(_changes->Club(), item.ItemId))
                data->BoostedItems.push_back(product);
        }
        _bus->Publish(feedback::ShowPopupMessage(
            this, {"BoostedItemsNotification", {{Loca::Get("alert_button_ok")}}, data}));
    }

    std::string ToolTipTitle() const override { return Loca::Get(ToolTipKey() + "_title"); }
    std::string ToolTipText() const override { return Loca::Get(ToolTipKey() + "_text"); }

    static const engine::Table kTable;

private:
    std::string ToolTipKey() const { return "window_shop_tt_" + _booster->Id.Value(); }

    engine::Handle<engine::Image> _background, _icon;
    engine::Handle<engine::Label> _name, _description, _contents, _openText;
    engine::Handle<engine::Object> _boosted, _buyButton, _openButton;
    engine::Handle<feedback::PriceDisplayConfig> _price;
    engine::Ref<VOBoosterTemplate> _booster;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table BoosterViewModel::kTable =
    engine::Describe<BoosterViewModel, engine::Component>("BoosterViewModel",
        {
            {"Background", &BoosterViewModel::_background},
            {"Icon", &BoosterViewModel::_icon},
            {"Name", &BoosterViewModel::_name},
            {"Description", &BoosterViewModel::_description},
            {"Contents", &BoosterViewModel::_contents},
            {"Boosted", &BoosterViewModel::_boosted},
            {"BuyButton", &BoosterViewModel::_buyButton},
            {"Price", &BoosterViewModel::_price},
            {"OpenButton", &BoosterViewModel::_openButton},
            {"OpenText", &BoosterViewModel::_openText},
        },
        {
            {"Buy", &BoosterViewModel::Buy},
            {"Open", &BoosterViewModel::Open},
            {"ShowBoosted", &BoosterViewModel::ShowBoosted},
        });

// The packs that the club can buy or owns. The chosen one flies to the middle, where its opening takes over.
class BoosterWindow final : public ui::BaseWindow {
public:
    void SkipFlight() { _flight.Cancel(engine::Cancelled::AsDone); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        ShowOffers();
        if (_boosters->ShowOpenBooster())
            return;
        _players->HandleTeamLimit(WindowType());
        On<BoosterAmountChangedMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    // The keys begin at a pack that the club owns, so that one press too many buys nothing.
    void LateInit() override
    {
        BaseWindow::LateInit();
        const std::vector<BoosterViewModel*> offers = _list->Rows<BoosterViewModel>();
        const auto owned =
            std::ranges::find_if(offers, [](auto* offer) { return offer->OpenButton().IsActive(); });
        if (owned != offers.end() && !engine::Pointers::Current().Selected())
            LeadKeysTo((*owned)->OpenButton());
    }

    void DeInit() override
    {
        _flight.Cancel();
        BaseWindow::DeInit();
    }

    void ShowOffers()
    {
        MayNotClose = CloseRestriction::None;
        _isChosen = false;
        _help->SetActive(false);
        _flightArea->SetActive(false);
        Tween::CancelAll(_offers->GetObject());
        _offers->SetAlpha(1);
    }

    void Refresh()
    {
        if (_isChosen)
            return;
        const model::Club& club = _changes->Club();
        std::vector<engine::Ref<VOBoosterTemplate>> packs = club.Templates->Boosters;
        std::erase_if(
            packs, [&](auto& pack) { return !pack->BasePrice && GetBoosterAmount(club, pack->Id) == 0; });
        if (core::FindById(packs, "booster_tutorial"))
            std::erase(packs, core::FindById(packs, "booster_bronze"));
        std::ranges::stable_sort(
            packs, {}, [&](auto& pack) { return std::pair(pack->Order, GetBoosterAmount(club, pack->Id)); });
        _list->Show<BoosterViewModel>(packs, [this](BoosterViewModel& entry, const auto& pack) {
            entry.SetData(pack);
            entry.OnBuyBooster = [this, &entry, id = pack->Id] { Buy(entry, id); };
            entry.OnOpenBoughtBooster = [this, &entry, id = pack->Id] {
                if (!std::exchange(_isChosen, true))
                    Fly(entry, id);
            };
        });
    }

    void Buy(const BoosterViewModel& entry, const core::MongoId& id)
    {
        if (std::exchange(_isChosen, true))
            return;
        if (_payments->ExecuteRequest(BuyBoosterRequest{.TemplateId = id}))
            Fly(entry, id);
        else
            _isChosen = false;
    }

    void Fly(const BoosterViewModel& entry, const core::MongoId& id)
    {
        MayNotClose = CloseRestriction::HardwareButton;
        Tween::Change(_offers->GetObject(), ":Group.Alpha", 0.f, 0.2f);
        _flightArea->SetActive(true);
        LeadKeysTo(*_flightArea);
        _pack->SetSprite(entry.Picture().Sprite());
        const glm::vec2 start = _flightArea->Transform().PointToLocal(entry.Picture().Transform().Position());
        const float size = entry.Picture().Rect().AskedSize().y / _pack->Rect().AskedSize().y;
        const auto place = [=, this](float part) {
            _pack->Rect().SetPosition(start * (1 - part));
            _pack->Transform().SetLocalScale(glm::vec3(glm::vec2(glm::mix(size, 1.f, part)), 1));
            _pack->Transform().SetLocalAngles({0, 0, -3 * part});
        };
        place(0);
        _flight =
            Tween::Value(_pack->GetObject(), 0.f, 1.f, kFlightSeconds, place).With(engine::Ease::QuadInOut);
        _flight.OnDone([this, id] { OnOpenBooster(id); });
    }

    void OnOpenBooster(const core::MongoId& id)
    {
        if (_boosters->OpenBooster(id))
            return;
        ShowOffers();
        Refresh();
        ShowPopup(Loca::Get("booster_cannot_open_text"));
    }

    engine::Handle<ui::ListConfig> _list;
    engine::Handle<engine::Group> _offers; // All that fades when a pack is chosen.
    engine::Handle<engine::Object> _help, _flightArea;
    engine::Handle<engine::Image> _pack;
    core::EnsuredService<IBoosterManager> _boosters;
    core::EnsuredService<club::IPlayerManager> _players;
    core::EnsuredService<economy::IPaymentManager> _payments;
    core::EnsuredService<net::IChanges> _changes;
    Tween _flight;
    bool _isChosen = false;
};

const engine::Table BoosterWindow::kTable = engine::Describe<BoosterWindow, ui::BaseWindow>("BoosterWindow",
    {
        {"List", &BoosterWindow::_list},
        {"Offers", &BoosterWindow::_offers},
        {"Help", &BoosterWindow::_help},
        {"FlightArea", &BoosterWindow::_flightArea},
        {"Pack", &BoosterWindow::_pack},
    },
    {{"SkipFlight", &BoosterWindow::SkipFlight}});

// Explains packs above either of their windows, until the next press.
class BoosterHelp final : public engine::Component {
public:
    void Show() { GetObject().SetActive(true); }
    void Hide() { GetObject().SetActive(false); }

    static const engine::Table kTable;
};

const engine::Table BoosterHelp::kTable = engine::Describe<BoosterHelp, engine::Component>(
    "BoosterHelp", {}, {{"Show", &BoosterHelp::Show}, {"Hide", &BoosterHelp::Hide}});

// Counts the unopened packs of the kinds that are for sale, on the button that leads to them.
class BoosterAmountInfo final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<BoosterAmountChangedMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        if (!_changes.Ensured())
            return;
        const model::Club& club = _changes->Club();
        int amount = 0;
        for (const auto& pack : club.Templates->Boosters)
            amount += pack->BasePrice ? GetBoosterAmount(club, pack->Id) : 0;
        _badge->SetActive(amount > 0);
        _amountText->SetText(std::to_string(amount));
    }

    engine::Handle<engine::Object> _badge;
    engine::Handle<engine::Label> _amountText;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table BoosterAmountInfo::kTable =
    engine::Describe<BoosterAmountInfo, ui::ViewModelBehavior>("BoosterAmountInfo",
        {{"Badge", &BoosterAmountInfo::_badge}, {"AmountText", &BoosterAmountInfo::_amountText}});

}
}
