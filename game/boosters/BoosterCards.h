#pragma once

#include "engine/base/Colour.h"
#include "engine/canvas/Events.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Component.h"
#include "model/boosters/VOBooster.h"
#include "model/products/VOProductTemplate.h"

#include <functional>
#include <string>

namespace club {
class PlayerCard;
}
namespace engine {
class Image;
class ParticleSystem;
}
namespace products {
class ProductCardView;
}

// The cards of a pack on the screen.
namespace boosters {

struct VOBoosterTemplate;

// Returns the colour of a pack's light. A text that is no colour gives white.
engine::Colour GlowOf(const VOBoosterTemplate& pack);

// Moves the mark to a control if the player uses the keys, so that Return leads through the opening. An open
// popup keeps it.
void LeadKeysTo(engine::Object& control);

// What the screens need to know about a card.
struct CardContent {
    static CardContent Of(const engine::Ref<VOBoosterItem>& item);

    // Returns the name under which the styles know the card's colour.
    std::string Worth() const;
    // Epic and legendary cards announce themselves, and so do gold footballers, whose products are only rare.
    bool IsSpecial() const;
    bool IsLegendary() const { return Product->Rarity == products::ProductRarity::legendary; }
    const char* Sound() const;

    engine::Ref<VOBoosterItem> Item;
    engine::Ref<products::VOProductTemplate> Product;
    engine::Ref<club::VOPlayer> Footballer; // A star is built only to be shown.
};

// Both sides of a card, on styles/PackFaces.
class BoosterCardFaces final : public engine::Component {
public:
    void ShowBack();
    void ShowFace(const CardContent& content);
    // Narrows the card to a line and widens it as its face. `turned` runs at the moment between.
    void Turn(const CardContent& content, float seconds, std::function<void()> turned);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _back;
    engine::Handle<products::ProductCardView> _item;
    engine::Handle<club::PlayerCard> _footballer;
};

// One place on the table, on styles/PackPlace. Which card lies there is decided only when it is turned.
class BoosterItemViewModel final : public engine::Component, public engine::IHover {
public:
    std::function<void(BoosterItemViewModel&)> OnItemClicked; // Only a hidden card tells of clicks.

    const engine::Ref<VOBoosterItem>& Item() const { return _item; } // Is empty while the card is hidden.
    void SetData(const engine::Ref<VOBoosterItem>& item); // Shows it at once.
    void ShowLock(bool needsKey);
    void Hide();

    // Flies the card from a place in the world to its own, after a delay.
    void PlayShow(const glm::vec3& from, float delay);
    void Settle(); // Ends its movements and lays it in its place.
    void Reveal(const CardContent& content);
    void PlayRevealEffect(const CardContent& content);

    void OnClick();
    void OnPointerEnter(engine::PointerEvent&) override { Lift(1.05f); }
    void OnPointerExit(engine::PointerEvent&) override { Lift(1); }

    static const engine::Table kTable;

private:
    void Lift(float scale);

    engine::Handle<engine::Object> _card; // It moves within the place, and the faces turn within it.
    engine::Handle<engine::Object> _lock;
    engine::Handle<BoosterCardFaces> _faces;
    engine::Handle<engine::Image> _glow;
    engine::Handle<engine::ParticleSystem> _sparks;
    engine::Ref<VOBoosterItem> _item;
    engine::Tween _flight, _lift;
};

// A small card in the overview, on styles/PackMark. It tells how rare its card is before that is turned.
class BoosterMark final : public engine::Component {
public:
    void Show(const CardContent& content);
    void LightUp(const CardContent& content); // Does nothing for another card than its own.

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _background, _icon;
    engine::Handle<engine::Object> _picture;
    engine::Ref<VOBoosterItem> _item;
};

}
