#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"
#include "model/core/EpochTime.h"

#include <glm/vec3.hpp>

#include <any>
#include <functional>
#include <limits>
#include <string>
#include <vector>

namespace world {
class GameEntity;
}

namespace park_view {

class IPinProvider;
class Pin;

NAMED_ENUM(PinBaseType, StandardPin, BallPin, RedPin, NoPinBase, ProgressPin, RaisingPin, PlayerInfo,
    PlayerHighlight, OpponentBallPin)
NAMED_ENUM(PinSorting, Normal, High)
NAMED_ENUM(PinEffectColor, Default, Blue, Green, Yellow)

constexpr float kForever = std::numeric_limits<float>::infinity();

// What a pin above something in the world shows. Its provider keeps it by Ref, and pins are told apart by
// that reference.
struct PinConfig {
    PinConfig(const std::string& pinType, park_view::PinBaseType pinBaseType, float lifeTime = kForever)
        : PinBaseType(pinBaseType)
        , LifeTime(lifeTime)
        , PinType(pinType)
        , IconName(pinType)
    {
    }
    virtual ~PinConfig() = default;

    // Returns another pin of the same kind, provider and content. Its offsets, sounds and effects are the
    // usual ones.
    engine::Ref<PinConfig> GetCopy() const;

    park_view::PinBaseType PinBaseType; // It chooses the template.
    int Depth = 1; // A provider shows one pin at a time, and a deeper one is not replaced.
    PinSorting Sorting = PinSorting::Normal;
    float LifeTime; // seconds
    bool ShowOnScreen = true; // Its holder keeps it for whoever asks; the placement does not.
    bool ShowOffSceen = false; // It stays at the edge of the window when its place is out of view.
    bool RemoveOnClick = true;
    std::string PinType; // Hiding a pin hides all of its provider that have this type.
    std::string IconName;
    engine::Handle<IPinProvider> PinProvider; // The provider sets it before it asks for the pin.
    int OffsetX = 0, OffsetY = 0; // in canvas units; the templates already stand above a footballer's head
    bool ShowInForeignPark = false;
    std::string ClickSound = "pin_click";
    std::any Data; // for the view: a footballer's facts take his match::VOPlayerData
    int NewIndicatorAmount = 0;
    bool IsBurstPin = true; // It bursts when it is hidden, instead of shrinking.
    bool ClickOnPress = false;
    park_view::PinEffectColor PinEffectColor = park_view::PinEffectColor::Default;
};

// A pin that is dragged in place of an entity.
struct DragPinConfig : PinConfig {
    DragPinConfig(const std::string& pinType, engine::Handle<world::GameEntity> entity,
        park_view::PinBaseType pinBaseType, float lifeTime = kForever)
        : PinConfig(pinType, pinBaseType, lifeTime)
        , Entity(entity)
    {
    }

    engine::Handle<world::GameEntity> Entity;
};

namespace PinTemplate {

engine::Ref<PinConfig> PIN_FINISH(); // Returns a new pin which says that something is ready.

}

// The look of a kind of pin.
struct PinData {
    std::string PinType;
    std::string BaseSprite;
};

class IIconProvider {
public:
    virtual ~IIconProvider() = default;
    virtual std::vector<std::string> GetIcons() const = 0;
};

// The data of a text pin whose words change while it is shown. Words that stay are a plain std::string. With
// an economy::Price as its data, a raising pin has a row for each part of that price.
using PinInfo = std::function<std::string()>;

// The data of a progress pin, by Ref: its owner changes it in place.
struct PinProgressData {
    int CurrentProgressAmount = 0;
    int MaxProgressAmount = 1;
    core::EpochTime FinishTime; // While it lies ahead, the pin counts down to it.
    bool AnimateProgress = false; // The bar moves to a new amount, instead of jumping.
};

// The owner of pins: an entity module or a scene component.
class IPinProvider {
public:
    virtual ~IPinProvider() = default;
    virtual void PinClicked(Pin& pin) = 0;
    virtual float GetOffsetX() const = 0;
    virtual float GetOffsetY() const = 0;
    virtual glm::vec3 GetPinPosition() = 0;
    virtual void HidePin(const engine::Ref<PinConfig>& config) = 0;
};

// An entity module that is told of clicks on the entity's pins.
class IPinActionHandler {
public:
    virtual ~IPinActionHandler() = default;
    virtual void CommitPinAction(Pin& pin) = 0;
};

// Returns whether the pin is shown or waits for its turn.
bool IsPinVisible(const engine::Ref<PinConfig>& config);

// Showing a pin that is shown does nothing, and neither does hiding one that is not.
struct ShowPinMessage : core::MessageBase {
    engine::Ref<PinConfig> Config;
};

struct HidePinMessage : core::MessageBase {
    engine::Ref<PinConfig> Config;
};

struct HideAllPinsMessage : core::MessageBase {
    engine::Handle<IPinProvider> Provider;
};

struct PinProviderRemovedMessage : core::MessageBase {
    engine::Handle<IPinProvider> Provider;
};

struct PinClickedMessage : core::MessageBase {
    std::string PinType;
};

}
