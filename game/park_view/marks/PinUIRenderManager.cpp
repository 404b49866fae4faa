#include "engine/scene/Prefab.h"
#include "feedback/effects/EffectComponents.h"
#include "feedback/effects/EffectsHelper.h"
#include "model/economy/Price.h"
#include "park/InstanceManager.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/marks/Pin.h"
#include "ui/ViewModelBehavior.h"
#include "ui/over_world/MoveToGameObject.h"

#include <algorithm>
#include <cmath>

namespace park_view {
namespace {

constexpr int PIN_SPAWN_LIMIT_PER_FRAME = 10;

// Keeps a pin above its provider. The pin grows a little with the zoom.
class EntityInfoComponent final : public ui::MoveToGameObject {
public:
    engine::Handle<IPinProvider> InfoProvider;
    bool ShowOnScreen = true;

    static const engine::Table kTable;

private:
    void OnAwake() override { _doScale = _disableIfInvisble = true; }

    // A pin that is shrinking stays where its provider was last.
    glm::vec3 GetWorldPosition() override
    {
        if (InfoProvider)
            WorldPosition = InfoProvider->GetPinPosition() + glm::vec3(0, _lift, 0);
        return WorldPosition;
    }

    float Scale() override
    {
        const float zoom = CameraComponent::Instance ? CameraComponent::Instance->Zoom() : 0;
        return _scalable ? std::clamp(zoom, _minScale, _maxScale) : _maxScale;
    }

    float _lift = 0; // world units above the provider's point
    bool _scalable = true; // Otherwise it keeps its greatest size at every zoom.
    float _minScale = 1, _maxScale = 1;
};

const engine::Table EntityInfoComponent::kTable =
    engine::Describe<EntityInfoComponent, ui::MoveToGameObject>("EntityInfoComponent",
        {
            {"Lift", &EntityInfoComponent::_lift},
            {"Scalable", &EntityInfoComponent::_scalable},
            {"MinScale", &EntityInfoComponent::_minScale},
            {"MaxScale", &EntityInfoComponent::_maxScale},
        });

// Shows the pins that providers ask for, one for each provider, and tells them of clicks. The template of a
// pin is named after its base type in content/Prefabs/UI/Pins.prefab. A pin appears in the frame of the
// request, as long as no more than ten are asked for.
class PinUIRenderManager final : public ui::ViewModelBehavior {
public:
    static inline engine::Handle<PinUIRenderManager> Instance; // It is empty in scenes without pins.

    bool IsPinVisible(const engine::Ref<PinConfig>& config) const
    {
        return std::ranges::count(_pins, config, &Entry::Config) > 0;
    }

    static const engine::Table kTable;

private:
    struct Entry {
        engine::Ref<PinConfig> Config;
        engine::Handle<IPinProvider> Provider;
        engine::Handle<EntityInfoComponent> Holder; // It is null while the entry waits in the queue.
        float Age = 0; // seconds
    };

    void Init() override
    {
        Instance = this;
        On<ShowPinMessage>([this](auto& message) { ShowPin(message.Config); });
        On<HidePinMessage>([this](auto& message) { HidePin(*message.Config); });
        On<HideAllPinsMessage>([this](auto& message) { HideAllPins(message.Provider); });
        On<PinProviderRemovedMessage>([this](auto& message) { HideAllPins(message.Provider); });
        On<park::ParkSwitchingMessage>([this](auto&) { Take([](const Entry&) { return true; }); });
    }

    void ShowPin(const engine::Ref<PinConfig>& config)
    {
        const auto shown = std::ranges::find(_pins, config->PinProvider, &Entry::Provider);
        if (shown != _pins.end()) {
            if (shown->Config == config || shown->Config->Depth > config->Depth)
                return;
            HidePin(*engine::Ref(shown->Config));
        }
        _pins.push_back({config, config->PinProvider});
    }

    void HidePin(const PinConfig& config)
    {
        const auto isMeant = [&](const Entry& entry) {
            return entry.Provider == config.PinProvider && entry.Config->PinType == config.PinType;
        };
        for (const engine::Handle<EntityInfoComponent>& holder : Take(isMeant)) {
            if (!config.IsBurstPin || !holder->GetObject().IsActive())
                continue;
            feedback::EffectsHelper::PlayParticles(*_bus.Service(),
                "PinBurstEffect_" + std::string(engine::NameOf(config.PinEffectColor)),
                holder->Transform().Position());
            Remove(holder->GetObject());
        }
    }

    void HideAllPins(const engine::Handle<IPinProvider>& provider)
    {
        Take([&](const Entry& entry) { return entry.Provider == provider; });
    }

    // Forgets these entries and lets their pins shrink. Returns the holders of those that were shown.
    template <class Test>
    std::vector<engine::Handle<EntityInfoComponent>> Take(Test isMeant)
    {
        std::vector<engine::Handle<EntityInfoComponent>> holders;
        std::erase_if(_pins, [&](const Entry& entry) {
            const bool goes = isMeant(entry);
            if (goes && entry.Holder)
                holders.push_back(entry.Holder);
            return goes;
        });
        for (const engine::Handle<EntityInfoComponent>& holder : holders)
            PopOut(*holder);
        return holders;
    }

    static void PopOut(EntityInfoComponent& holder)
    {
        engine::Object& object = holder.GetObject();
        holder.InfoProvider = nullptr;
        object.GetBelow<Pin>(engine::Inactive::Include)->Clicked = nullptr;
        if (auto* const pop = object.GetBelow<feedback::AppearingEffects>()) {
            pop->DisappearedDelegate = [gone = engine::Handle(&object)](auto&) { Remove(*gone); };
            pop->PopOut(feedback::AppearingEffects::Afterwards::Hide);
        } else {
            Remove(object);
        }
    }

    static void Remove(engine::Object& holder)
    {
        holder.SetActive(false);
        holder.Destroy();
    }

    void LateUpdate(float seconds) override
    {
        for (Entry& entry : _pins)
            entry.Age += entry.Holder ? seconds : 0;
        Take([](const Entry& entry) { return !entry.Provider || entry.Age > entry.Config->LifeTime; });

        int spawned = 0;
        for (const Entry& entry : std::vector(_pins)) {
            if (!entry.Holder && spawned++ < PIN_SPAWN_LIMIT_PER_FRAME)
                Spawn(entry.Config);
        }
        for (const engine::Handle<engine::Object>& layer : {_normalLayer, _highLayer}) {
            for (const auto& child : layer->Children()) {
                auto* const holder = child->Get<EntityInfoComponent>();
                if (holder && !child->IsDestroyed())
                    holder->UpdatePosition();
            }
        }
    }

    void Spawn(const engine::Ref<PinConfig>& config)
    {
        const bool isPrice =
            config->PinBaseType == PinBaseType::RaisingPin && config->Data.type() == typeid(economy::Price);
        const engine::Object* const original =
            _templates->Template().FindChild(isPrice ? "PricePin" : engine::NameOf(config->PinBaseType));
        engine::Object& object =
            engine::Instantiate(*original, config->Sorting == PinSorting::High ? *_highLayer : *_normalLayer);
        EntityInfoComponent& holder = *object.Get<EntityInfoComponent>();
        std::ranges::find(_pins, config, &Entry::Config)->Holder = &holder;

        Pin& pin = *object.GetBelow<Pin>();
        pin.SetConfig(config);
        pin.Clicked = [manager = engine::Handle(this)](Pin& clicked) { manager->OnPinClicked(clicked); };
        if (auto* const pop = pin.GetObject().Get<feedback::AppearingEffects>()) {
            if (config->LifeTime != kForever)
                pop->PopInTime = pop->PopOutTime = std::min(config->LifeTime / 2, 1.f);
            pop->PopIn();
        }

        holder.ManualOffsetX = config->OffsetX;
        holder.ManualOffsetY = config->OffsetY;
        holder.RootCanvasRectTransform = &engine::Rect::Of(GetObject());
        holder.InfoProvider = config->PinProvider;
        holder.ShowOnScreen = config->ShowOnScreen;
        holder.DoKeepInBounds = config->ShowOffSceen;
    }

    void OnPinClicked(Pin& pin)
    {
        const engine::Ref<PinConfig> config = pin.Config();
        config->PinProvider->PinClicked(pin);
        _bus->Publish(PinClickedMessage{this, config->PinType});
        if (config->RemoveOnClick)
            HidePin(*config);
    }

    engine::Asset<engine::Prefab> _templates;
    engine::Handle<engine::Object> _normalLayer, _highLayer;
    std::vector<Entry> _pins; // in the order of their requests
};

const engine::Table PinUIRenderManager::kTable =
    engine::Describe<PinUIRenderManager, ui::ViewModelBehavior>("PinUIRenderManager",
        {
            {"Templates", &PinUIRenderManager::_templates},
            {"NormalSortingPinLayer", &PinUIRenderManager::_normalLayer},
            {"HighSortingPinLayer", &PinUIRenderManager::_highLayer},
        });

}

bool IsPinVisible(const engine::Ref<PinConfig>& config)
{
    return PinUIRenderManager::Instance && PinUIRenderManager::Instance->IsPinVisible(config);
}

}
