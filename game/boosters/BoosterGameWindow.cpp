#include "boosters/BoosterAnnouncement.h"
#include "boosters/BoosterManager.h"
#include "core/Collections.h"
#include "core/Localization.h"
#include "economy/BalanceWidget.h"
#include "economy/ShopManager.h"
#include "engine/base/Clock.h"
#include "engine/canvas/Arranger.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/PopupMessages.h"
#include "feedback/sound/Sounds.h"
#include "model/boosters/BoosterChanges.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"
#include "ui/Navigator.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

#include <algorithm>
#include <cmath>

namespace boosters {
namespace {

using core::Loca;
using engine::Ease;
using engine::Tween;
using ui::CloseRestriction;

constexpr int kMostKeys = 999; // In one purchase.
constexpr float kHandSeconds = 5;
constexpr float kShakeSeconds = 0.45f;
constexpr float kDealPause = 0.2f; // Seconds between two cards.
constexpr double kHaste = 0.7; // Seconds after a free card or an announcement in which no click costs a key.

// The opening of a pack: it waits for a tap, bursts and deals its cards face down. The player turns some for
// free and more with keys, and takes those. Every turned card is in the club's record at once, so the window
// shows the same cards when it comes again.
class BoosterGameWindow final : public ui::WindowFor<BoosterGameWindowAction> {
public:
    // Opens the pack, or skips what is left of its opening.
    void OnChestClicked()
    {
        if (_state == State::Chest)
            return Open();
        if (_state != State::Open)
            return;
        StopRoutines("Open");
        if (_chest->IsActiveSelf())
            Burst();
        for (BoosterItemViewModel* place : Places())
            place->Settle();
        EndDeal();
    }

    void BuyKeys()
    {
        if (!IsIdle())
            return;
        const auto data = engine::MakeRef<economy::BuyItemNotificationData>();
        data->Title = Loca::Get("buy_booster_keys_title");
        data->Item = products::FindProduct(_changes->Club(), PRODUCT_ID_BOOSTER_KEY);
        data->Content = products::ProductUtils::GetDescriptionTranslation(PRODUCT_ID_BOOSTER_KEY);
        data->MaxBuyAmount = kMostKeys;
        data->BuyCommandAddedCallback = [self = engine::Handle(this)] {
            if (self)
                self->FlyKey(feedback::kScreenMiddle, self->_keys->Transform().Position(),
                    [self] { self->Refresh(); });
        };
        _bus->Publish(feedback::ShowPopupMessage(this, {"BuyItemNotification", {}, data}));
    }

    void Redeem()
    {
        if (!IsIdle() || FreeCardsLeft() > 0)
            return;
        _state = State::Over;
        _boosters->RedeemItems(*_booster);
        for (const BoosterItemViewModel* place : Places()) {
            if (!place->Item())
                continue;
            if (const auto money = CardContent::Of(place->Item()).Product->BalanceInfo)
                economy::CollectMoney(
                    *_bus.Service(), money->Currency, money->Amount, place->Transform().Position());
        }
        feedback::Sounds::PlaySound("reward");
        OnCloseClicked();
    }

    void OnClosed() override
    {
        _bus->Publish(ui::ClearNavigatorHistoryMessage{this});
        _bus->Publish(ui::Navigate{this, "MainWindow", ui::NavigateAction::Show, ui::kMainWindowMode});
    }

    static const engine::Table kTable;

private:
    enum class State {
        Chest, // The pack waits for the tap.
        Open, // It shakes, bursts and deals.
        Dealt, // The cards lie, but the server has not yet confirmed them.
        Overview, // The player turns them.
        Over, // He has taken them, or the window is hidden.
    };

    void Init() override
    {
        WindowFor::Init();
        MayNotClose = CloseRestriction::HardwareButton;
        if (!_windowAction || _windowAction->Booster != FindOpenBooster(_changes->Club()))
            return OnClosed();
        MayNotClose = CloseRestriction::HardwareButton | CloseRestriction::Message;
        _booster = _windowAction->Booster;
        _template = core::FindById(_changes->Club().Templates->Boosters, _booster->TemplateId);
        if (!_template) // The kind was withdrawn while the pack lay open.
            _template = engine::MakeRef<VOBoosterTemplate>(VOBoosterTemplate{.Id = _booster->TemplateId});
        _state = State::Chest;
        _isBusy = false;
        ++_showing;
        On<OpenBoosterValidatedMessage>([this](auto& message) {
            if (message.Booster == _booster && _state == State::Dealt)
                ShowOverview();
        });
        ShowChest();
        LayCards();
    }

    void DeInit() override
    {
        _state = State::Over;
        _announcement->GetObject().SetActive(false);
        WindowFor::DeInit();
    }

    void ShowChest()
    {
        for (const auto& part : {_waiting, _help, _hand, _overview, _table})
            part->SetActive(false);
        for (const auto& part : {_chest, _chestWords, _tap})
            part->SetActive(true);
        _title->SetText(Loca::Get(_template->NameKey()));
        _name->SetText(_title->Text());
        ui::SetIcon(_chestPicture, _template->Icon());
        Tween::CancelAll(*_chest);
        _chest->Transform().SetLocalScale(glm::vec3(1));
        _chest->Transform().SetLocalAngles({});

        _rays->SetColour(GlowOf(*_template));
        _glow->SetColour(GlowOf(*_template));
        _light->SetAlpha(0);
        FadeLight(0.8f);
        _handHint = StartRoutine(ShowHandLater());
        MarkForReturn(*_tap);
    }

    engine::Routine ShowHandLater()
    {
        co_await engine::Seconds(kHandSeconds);
        _hand->SetActive(true);
    }

    void FadeLight(float alpha)
    {
        Tween::CancelAll(_light->GetObject());
        Tween::Change(_light->GetObject(), ":Group.Alpha", alpha, 0.5f);
    }

    void LayCards()
    {
        _cards->GetObject().Get<engine::Grid>()->Columns = static_cast<int>(_booster->Items.size() + 1) / 2;
        _cards->Show<BoosterItemViewModel>(
            core::Randomized(_booster->Items), [this](auto& place, auto& item) {
                place.SetData(item->Opened ? item : nullptr);
                place.Hide();
                place.OnItemClicked = [this](BoosterItemViewModel& clicked) { OnItemClicked(clicked); };
            });

        std::vector<CardContent> contents;
        for (const auto& item : _booster->Items)
            contents.push_back(CardContent::Of(item));
        std::ranges::stable_sort(contents, std::greater(), [](const CardContent& card) {
            return std::pair(static_cast<bool>(card.Footballer), card.Product->Rarity);
        });
        _marks->Show<BoosterMark>(contents, [](auto& mark, auto& content) { mark.Show(content); });
    }

    std::vector<BoosterItemViewModel*> Places() const { return _cards->Rows<BoosterItemViewModel>(); }

    void Open()
    {
        _state = State::Open;
        _handHint.Stop();
        _hand->SetActive(false);
        _chestWords->SetActive(false);
        _table->SetActive(true);
        StartRoutine(ShakeAndDeal(), "Open");
    }

    engine::Routine ShakeAndDeal()
    {
        Shake();
        co_await engine::Seconds(kShakeSeconds);
        Burst();
        float delay = 0;
        for (BoosterItemViewModel* place : Places()) {
            place->PlayShow(_chest->Transform().Position(), delay);
            delay += kDealPause;
        }
        for (size_t left = _booster->Items.size(); left > 0; --left) {
            feedback::Sounds::PlaySound("resource_plop");
            co_await engine::Seconds(kDealPause);
        }
        EndDeal();
    }

    void Shake()
    {
        feedback::Sounds::PlaySound(feedback::Sounds::BOOSTER_FLIP);
        Tween::Value(*_chest, 0.f, 1.f, kShakeSeconds, [this](float part) {
            _chest->Transform().SetLocalAngles({0, 0, std::sin(part * 28) * 9 * part});
            _chest->Transform().SetLocalScale({1 + 0.2f * part * part, 1 + 0.2f * part * part, 1});
        });
    }

    void Burst()
    {
        feedback::Sounds::PlaySound(feedback::Sounds::BOOSTER_OPEN);
        feedback::EffectsHelper::PlayParticles(
            *_bus.Service(), "OpenBoosterEffect", _chest->Transform().Position());
        _chest->SetActive(false);
        _flash->SetAlpha(0.85f);
        Tween::Change(_flash->GetObject(), ":Group.Alpha", 0.f, 0.3f).With(Ease::CubicOut);
        FadeLight(0.25f);
    }

    void EndDeal()
    {
        _state = State::Dealt;
        _tap->SetActive(false);
        if (_boosters->IsWaitingForValidation(*_booster))
            _waiting->SetActive(true);
        else
            ShowOverview();
    }

    void ShowOverview()
    {
        _waiting->SetActive(false);
        _state = State::Overview;
        _overview->SetActive(true);
        _overview->Get<engine::Group>()->SetAlpha(0);
        Tween::Change(*_overview, ":Group.Alpha", 1.f, 0.25f);
        Refresh();
        if (FreeCardsLeft() > 0) // One press too many must not cost a key.
            LeadKeysTo(Places().front()->GetObject());
    }

    bool IsIdle() const { return _state == State::Overview && !_isBusy; }
    int FreeCardsLeft() const { return CountFreeCardsLeft(_changes->Club(), *_booster); }

    void OnItemClicked(BoosterItemViewModel& place)
    {
        if (!IsIdle())
            return;
        if (FreeCardsLeft() > 0)
            return Reveal(place);
        if (engine::Clock::Current().Seconds() < _firstPaidClick)
            return; // It is one click too many.
        const int keys = _boosters->GetKeyAmount();
        if (keys < 1)
            return BuyKeys();
        _isBusy = true;
        _keyAmount->SetText(std::to_string(keys - 1));
        FlyKey(_keys->Transform().Position(), place.Transform().Position(),
            [this, place = engine::Handle(&place)] {
                _isBusy = false;
                Reveal(*place);
            });
    }

    // Nothing happens at the landing when the window has been left meanwhile.
    void FlyKey(const glm::vec3& from, const glm::vec3& to, std::function<void()> landed)
    {
        feedback::EffectsHelper::PlayMove(*_bus.Service(), "icon_key", 1, from, to,
            [self = engine::Handle(this), showing = _showing, landed] {
                if (self && self->_showing == showing && self->_state == State::Overview)
                    landed();
            });
    }

    // The cards that a tutorial pack promises come first; otherwise chance picks one of the hidden cards.
    engine::Ref<VOBoosterItem> NextCard() const
    {
        std::vector<engine::Ref<VOBoosterItem>> hidden = _booster->Items;
        std::erase_if(hidden, [](const auto& card) { return card->Opened; });
        const auto promised = std::ranges::find_first_of(hidden, _template->TutorialItems,
            [](const auto& card, const auto& item) { return card->ProductId == item.ItemId; });
        return promised != hidden.end() ? *promised : core::Randomized(hidden).at(0);
    }

    void Reveal(BoosterItemViewModel& place)
    {
        const CardContent content = CardContent::Of(NextCard());
        const bool isFree = FreeCardsLeft() > 0;
        _boosters->RevealItem(*_booster, *content.Item);
        feedback::Sounds::PlaySound(feedback::Sounds::NEW_TASK);
        const auto finish = [this, content, isFree] {
            _isBusy = false;
            if (isFree || content.IsSpecial())
                _firstPaidClick = engine::Clock::Current().Seconds() + kHaste;
            for (BoosterMark* mark : _marks->Rows<BoosterMark>())
                mark->LightUp(content);
            Refresh();
        };
        if (content.IsSpecial()) {
            _isBusy = true;
            return _announcement->Play(content, place, finish);
        }
        place.Reveal(content);
        finish();
    }

    void Refresh()
    {
        const int revealed = CountRevealed(*_booster), free = FreeCardsLeft();
        const bool areAllTurned = revealed == static_cast<int>(_booster->Items.size());
        if (areAllTurned) {
            _hint->SetText(Loca::Get("booster_game_redeem_all_cards_turned_hint"));
            _rays->SetColour(ui::StyleColour("gold"));
            _glow->SetColour(ui::StyleColour("gold"));
            FadeLight(0.8f);
        } else if (free == 0) {
            _hint->SetText(Loca::Get("booster_game_redeem_keys_hint"));
        } else {
            _hint->SetText(Loca::Get(free == 1 ? "booster_game_redeem_last_hint" : "booster_game_redeem_hint",
                {{"amount", free}}));
        }

        _redeemText->SetText(
            Loca::Get(areAllTurned ? "booster_game_take_all" : "booster_game_take", {{"amount", revealed}}));
        _keyAmount->SetText(std::to_string(_boosters->GetKeyAmount()));
        _redeemButton->SetActive(free == 0);
        _warning->SetActive(free == 0 && !areAllTurned);
        _keysView->SetActive(free == 0);
        for (BoosterItemViewModel* place : Places())
            place->ShowLock(free == 0);
        if (free == 0)
            MayNotClose = CloseRestriction::HardwareButton;
    }

    engine::Handle<engine::Object> _chest, _chestWords, _hand, _tap, _table, _waiting, _overview, _help;
    engine::Handle<engine::Object> _redeemButton, _warning, _keysView, _keys;
    engine::Handle<engine::Image> _chestPicture, _rays, _glow;
    engine::Handle<engine::Group> _light, _flash;
    engine::Handle<engine::Label> _title, _name, _hint, _keyAmount, _redeemText;
    engine::Handle<ui::ListConfig> _cards, _marks;
    engine::Handle<BoosterAnnouncement> _announcement;
    core::EnsuredService<IBoosterManager> _boosters;
    core::EnsuredService<net::IChanges> _changes;

    engine::Ref<VOBooster> _booster;
    engine::Ref<VOBoosterTemplate> _template;
    State _state = State::Chest;
    bool _isBusy = false; // A key is on its way, or a card is being announced.
    int _showing = 0; // Counts how often the window has come.
    double _firstPaidClick = 0; // No click costs a key before that time.
    engine::RoutineHandle _handHint;
};

const engine::Table BoosterGameWindow::kTable =
    engine::Describe<BoosterGameWindow, ui::BaseWindow>("BoosterGameWindow",
        {
            {"Light", &BoosterGameWindow::_light},
            {"Rays", &BoosterGameWindow::_rays},
            {"Glow", &BoosterGameWindow::_glow},
            {"Chest", &BoosterGameWindow::_chest},
            {"ChestPicture", &BoosterGameWindow::_chestPicture},
            {"ChestWords", &BoosterGameWindow::_chestWords},
            {"Title", &BoosterGameWindow::_title},
            {"Hand", &BoosterGameWindow::_hand},
            {"Tap", &BoosterGameWindow::_tap},
            {"Flash", &BoosterGameWindow::_flash},
            {"Table", &BoosterGameWindow::_table},
            {"Cards", &BoosterGameWindow::_cards},
            {"Waiting", &BoosterGameWindow::_waiting},
            {"Overview", &BoosterGameWindow::_overview},
            {"Hint", &BoosterGameWindow::_hint},
            {"Name", &BoosterGameWindow::_name},
            {"Marks", &BoosterGameWindow::_marks},
            {"KeysView", &BoosterGameWindow::_keysView},
            {"Keys", &BoosterGameWindow::_keys},
            {"KeyAmount", &BoosterGameWindow::_keyAmount},
            {"RedeemButton", &BoosterGameWindow::_redeemButton},
            {"RedeemText", &BoosterGameWindow::_redeemText},
            {"Warning", &BoosterGameWindow::_warning},
            {"Announcement", &BoosterGameWindow::_announcement},
            {"Help", &BoosterGameWindow::_help},
        },
        {
            {"OnChestClicked", &BoosterGameWindow::OnChestClicked},
            {"BuyKeys", &BoosterGameWindow::BuyKeys},
            {"Redeem", &BoosterGameWindow::Redeem},
        });

}
}
