#include "boosters/BoosterCards.h"

#include "club/players/PlayerCard.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "engine/draw/ParticleSystem.h"
#include "feedback/popups/PopupManager.h"
#include "feedback/sound/Sounds.h"
#include "feedback/tooltips/ToolTipManager.h"
#include "model/boosters/VOBoosterTemplate.h"
#include "model/club/PlayerGeneration.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "products/ProductUtils.h"
#include "products/ProductViews.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

namespace boosters {
namespace {

using engine::Ease;
using engine::Tween;
using products::ProductRarity;

constexpr float kFlightSeconds = 1;
constexpr float kTurnSeconds = 0.25f;

std::string QualityOf(const club::VOPlayer& footballer)
{
    return engine::ToLower(engine::NameOf(footballer.PlayerQuality));
}

}

engine::Colour GlowOf(const VOBoosterTemplate& pack)
{
    engine::Colour colour;
    return engine::Form<engine::Colour>::Read(pack.GlowColor, colour) ? colour : engine::Colour{};
}

void LeadKeysTo(engine::Object& control)
{
    engine::Pointers& pointers = engine::Pointers::Current();
    if (pointers.IsKeyboardUsed() && !core::EnsuredService<feedback::PopupManager>()->GetActiveNotification())
        pointers.Mark(control);
}

CardContent CardContent::Of(const engine::Ref<VOBoosterItem>& item)
{
    const model::Club& club = core::EnsuredService<net::IChanges>()->Club();
    CardContent content{item, products::FindProduct(club, item->ProductId), item->Specialinfo};
    if (!content.Product) // The product was withdrawn while the pack lay open.
        content.Product =
            engine::MakeRef<products::VOProductTemplate>(products::VOProductTemplate{.Id = item->ProductId});
    if (!content.Footballer && content.Product->SpecialPlayerInfo)
        content.Footballer = club::CreateSpecialPlayer(club, *content.Product);
    return content;
}

std::string CardContent::Worth() const
{
    return Footballer ? QualityOf(*Footballer) : engine::NameOf(Product->Rarity);
}

bool CardContent::IsSpecial() const
{
    return Product->Rarity >= ProductRarity::epic
        || (Footballer && Footballer->PlayerQuality == club::PlayerQuality::Gold);
}

const char* CardContent::Sound() const
{
    if (!IsSpecial())
        return feedback::Sounds::BOOSTER_FLIP_COMMON;
    return IsLegendary() ? feedback::Sounds::BOOSTER_FLIP_GOLD : feedback::Sounds::BOOSTER_FLIP_SILVER;
}

const engine::Table BoosterCardFaces::kTable =
    engine::Describe<BoosterCardFaces, engine::Component>("BoosterCardFaces",
        {
            {"Back", &BoosterCardFaces::_back},
            {"Item", &BoosterCardFaces::_item},
            {"Footballer", &BoosterCardFaces::_footballer},
        });

void BoosterCardFaces::ShowBack()
{
    Tween::CancelAll(GetObject());
    Transform().SetLocalScale(glm::vec3(1));
    _back->SetActive(true);
    _item->GetObject().SetActive(false);
    _footballer->GetObject().SetActive(false);
}

void BoosterCardFaces::ShowFace(const CardContent& content)
{
    ShowBack();
    _back->SetActive(false);
    if (!content.Footballer)
        return _item->Show(content.Product);
    _footballer->GetObject().SetActive(true);
    _footballer->Show(*content.Footballer);
}

void BoosterCardFaces::Turn(const CardContent& content, float seconds, std::function<void()> turned)
{
    constexpr glm::vec3 kEdgeOn{0.02f, 1.1f, 1};
    Tween::Scale(GetObject(), kEdgeOn, seconds / 2).With(Ease::SineIn).OnDone([=, this] {
        ShowFace(content);
        Transform().SetLocalScale(kEdgeOn);
        Tween::Scale(GetObject(), {1.06f, 1.06f, 1}, seconds / 2).With(Ease::SineOut);
        Tween::Scale(GetObject(), glm::vec3(1), 0.2f).With(Ease::SineInOut).After(seconds / 2);
        turned();
    });
}

const engine::Table BoosterItemViewModel::kTable =
    engine::Describe<BoosterItemViewModel, engine::Component>("BoosterItemViewModel",
        {
            {"Card", &BoosterItemViewModel::_card},
            {"Faces", &BoosterItemViewModel::_faces},
            {"Lock", &BoosterItemViewModel::_lock},
            {"Glow", &BoosterItemViewModel::_glow},
            {"Sparks", &BoosterItemViewModel::_sparks},
        },
        {{"OnClick", &BoosterItemViewModel::OnClick}});

void BoosterItemViewModel::SetData(const engine::Ref<VOBoosterItem>& item)
{
    _item = item;
    _lock->SetActive(false);
    if (item)
        _faces->ShowFace(CardContent::Of(item));
    else
        _faces->ShowBack();
}

void BoosterItemViewModel::ShowLock(bool needsKey) { _lock->SetActive(needsKey && !_item); }

void BoosterItemViewModel::Hide()
{
    Settle();
    _card->SetActive(false);
}

void BoosterItemViewModel::PlayShow(const glm::vec3& from, float delay)
{
    const glm::vec3 start(glm::vec2(Transform().PointToLocal(from)), 0);
    const glm::vec3 bend = start * 0.3f + glm::vec3(100, 100, 0);
    const float spin = start.x > 0 ? 50 : -50; // Degrees. Each card leaves the pack leaning to its side.
    _flight = Tween::Value(*_card, 0.f, 1.f, kFlightSeconds, [=, this](float part) {
        engine::Transform& card = _card->Transform();
        _card->SetActive(true);
        card.SetLocalPosition(glm::mix(glm::mix(start, bend, part), bend * (1 - part), part));
        card.SetLocalScale(glm::vec3(glm::vec2(0.2f + 0.8f * part), 1));
        card.SetLocalAngles({0, 0, spin * (1 - part)});
    });
    _flight.With(Ease::QuartOut).After(delay);
}

void BoosterItemViewModel::Settle()
{
    Tween::CancelAll(*_card);
    _card->SetActive(true);
    _card->Transform().SetLocalPosition({});
    _card->Transform().SetLocalScale(glm::vec3(1));
    _card->Transform().SetLocalAngles({});
}

void BoosterItemViewModel::Reveal(const CardContent& content)
{
    _item = content.Item;
    Settle();
    _faces->Turn(content, kTurnSeconds, [this, content] {
        feedback::Sounds::PlaySound(content.Sound());
        PlayRevealEffect(content);
    });
}

void BoosterItemViewModel::PlayRevealEffect(const CardContent& content)
{
    ui::PaintCard(_glow, content.Worth());
    engine::Colour colour = _glow->Colour();
    _glow->SetSecond({});
    _sparks->Tints = {colour, ui::StyleColour("primary"), engine::Colour{}};
    _sparks->Play();
    colour.A = 0;
    Tween::CancelAll(_glow->GetObject());
    Tween::Change(_glow->GetObject(), ":Image.Colour", colour, 0.7f).With(Ease::QuadIn);
}

void BoosterItemViewModel::OnClick()
{
    if (!_item)
        OnItemClicked(*this);
}

void BoosterItemViewModel::Lift(float scale)
{
    if (_flight.IsRunning() || (_item && scale > 1))
        return;
    _lift.Cancel();
    _lift = Tween::Scale(*_card, {scale, scale, 1}, 0.15f).With(Ease::CubicOut);
}

const engine::Table BoosterMark::kTable = engine::Describe<BoosterMark, engine::Component>("BoosterMark",
    {
        {"Background", &BoosterMark::_background},
        {"Picture", &BoosterMark::_picture},
        {"Icon", &BoosterMark::_icon},
    });

void BoosterMark::Show(const CardContent& content)
{
    _item = content.Item;
    _picture->SetActive(_item->Opened);
    ui::PaintCard(_background, content.Worth());
    if (content.Footballer && !_item->Opened)
        _background->SetColour(ui::StyleColour("text"));
    products::DrawProduct(*_icon, *content.Product);
}

void BoosterMark::LightUp(const CardContent& content)
{
    if (content.Item != _item)
        return;
    Show(content);
    Transform().SetLocalScale({1.5f, 1.5f, 1});
    Tween::Scale(GetObject(), glm::vec3(1), 0.4f).With(Ease::BackOut);
}

namespace {

struct BoosterCardToolTipConfig final : feedback::IToolTipConfig {
    std::string PrefabName() const override { return "BoosterCardToolTip"; }

    engine::Ref<VOBoosterItem> Item;
};

// Says what a product is good for, or how far a footballer's abilities can grow.
class BoosterCardToolTip final : public feedback::ToolTipViewFor<BoosterCardToolTipConfig> {
public:
    static const engine::Table kTable;

private:
    void SetData(const BoosterCardToolTipConfig& config) override
    {
        const engine::Ref<club::VOPlayer>& footballer = config.Item->Specialinfo;
        _stats->GetObject().SetActive(static_cast<bool>(footballer));
        if (!footballer) {
            _title->SetText(products::ProductUtils::GetTranslation(config.Item->ProductId));
            _text->SetText(products::ProductUtils::GetDescriptionTranslation(config.Item->ProductId));
            return;
        }
        const bool isKeeper = footballer->PlayerType == club::PlayerType::Goalkeeper;
        _title->SetText(engine::WithoutMarkup(footballer->Name));
        _text->SetText(core::Loca::Get(isKeeper ? "boostercard_tt_goalkeeper" : "boostercard_tt_player",
            {{"quality", core::Loca::Get("boostercard_tt_player_rarity_" + QualityOf(*footballer))},
                {"level", footballer->Level}}));
        _stats->Show<club::HorizontalStatInfoViewModel>(
            club::GetStatOrder(*footballer), [&](auto& row, auto stat) {
                row.SetStatValue(
                    stat, club::StatIn(footballer->Stats, stat), club::StatIn(footballer->StatLimits, stat));
            });
    }

    engine::Handle<engine::Label> _title, _text;
    engine::Handle<ui::ListConfig> _stats;
};

const engine::Table BoosterCardToolTip::kTable =
    engine::Describe<BoosterCardToolTip, feedback::BaseToolTipView>("BoosterCardToolTip",
        {
            {"Title", &BoosterCardToolTip::_title},
            {"Text", &BoosterCardToolTip::_text},
            {"Stats", &BoosterCardToolTip::_stats},
        });

class BoosterCardToolTipTrigger final : public feedback::BaseToolTipTrigger {
public:
    static const engine::Table kTable;

private:
    bool MayTrigger() const override { return static_cast<bool>(_boosterItem->Item()); }

    void CreateToolTip(const glm::vec2& position) override
    {
        BoosterCardToolTipConfig config;
        config.Trigger = this;
        config.Item = _boosterItem->Item();
        feedback::ToolTipManager::Instance().ShowToolTip(config, position);
    }

    engine::Handle<BoosterItemViewModel> _boosterItem;
};

const engine::Table BoosterCardToolTipTrigger::kTable =
    engine::Describe<BoosterCardToolTipTrigger, feedback::BaseToolTipTrigger>(
        "BoosterCardToolTipTrigger", {{"BoosterItem", &BoosterCardToolTipTrigger::_boosterItem}});

}
}
