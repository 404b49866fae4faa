#include "core/Updater.h"
#include "engine/base/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "feedback/effects/EffectComponents.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/effects/PlacedEffects.h"
#include "feedback/effects/ScrollingMessageStateProvider.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/sound/SoundRepository.h"
#include "feedback/sound/Sounds.h"
#include "net/HttpTransport.h"
#include "resources/GameObjectPool.h"
#include "resources/PrefabRepository.h"
#include "resources/TextureLoader.h"
#include "ui/ViewModelBehavior.h"
#include "ui/widgets/ButtonWithGraphic.h"
#include "world/CellExtensions.h"

#include <cmath>
#include <filesystem>
#include <optional>
#include <vector>

namespace devtools {
namespace {

using namespace feedback;

const std::string kHarvestEffect = "HarvestEffect_"; // What a tool works on follows.

std::vector<std::string> NamesIn(const std::string& folder, std::string_view ending)
{
    std::vector<std::string> names;
    for (const std::string& path : engine::content::List(folder, ending))
        names.push_back(std::filesystem::path(path).stem());
    return names;
}

// Answers a download with the file of that path in content/.
class ContentTransport final : public net::IHttpTransport {
public:
    void Send(const engine::Ref<net::WebRequest>& request) override
    {
        request->Result = engine::content::Read(request->url).value_or("");
        request->isDone = true;
    }
    void Update() override { }
};

// A floating text that sways from side to side and counts the seconds.
class Countdown final : public IScrollingMessageStateProvider {
public:
    explicit Countdown(const glm::vec3& place)
        : _place(place)
    {
    }

    std::string Text() const override { return std::to_string(3 - static_cast<int>(Age())); }
    world::Cell Cell() const override { return world::FromWorldToCell(_place); }
    glm::vec3 WorldPosition() const override { return _place + glm::vec3(std::sin(Age() * 3), 0, 0); }

private:
    double Age() const { return engine::Runtime::Current().Time().SinceStart - _start; }

    glm::vec3 _place;
    double _start = engine::Runtime::Current().Time().SinceStart;
};

// Shows and sounds all effects without the rest of the game: ./play --scene scenes/effects
class EffectSample final : public engine::Component {
public:
    void Update(float seconds) override { _updater->Update(seconds); }

    void Play(const std::string& name)
    {
        core::IMessageBus& bus = *_bus.Service();
        const engine::Object& look = engine::Prefab::Load("Prefabs/Effects/" + name)->Template();
        const glm::vec3 target = _target->Transform().Position();
        if (name == "ScrollingText") {
            const world::Cell cell = world::FromWorldToCell(_figure->Transform().Position());
            for (const char* text : {"62%", "+12 XP"})
                bus.Publish(ShowScrollingMessageMessage{this, text, cell});
        } else if (name == "CompleteItemEffect") {
            bus.Publish(EffectMessage{this, engine::MakeRef<CompleteItemEffect>(Beside())});
        } else if (name == "EntityPlacementEffect") {
            bus.Publish(EffectMessage{this, engine::MakeRef<EntityPlacementEffect>(Beside(), 1.5f, name)});
        } else if (name.starts_with(kHarvestEffect)) {
            bus.Publish(AnimationTriggerEffectMessage{this, name.substr(kHarvestEffect.size()), Beside()});
        } else if (name == "BouncingBallEffect") {
            bus.Publish(EffectMessage{this, engine::MakeRef<AnimatedEffect>(Beside(), name)});
        } else if (name == "ScrollingTextEffect") {
            EffectsHelper::PlayScrollingText(bus, "+50%", kScreenMiddle, target);
        } else if (name == "MoveHandEffect") {
            EffectsHelper::PlayMove(bus, "help_hand_wip", 1, kScreenMiddle, {2, -1, 0}, {}, name);
        } else if (look.Get<RandomMoveTo>()) {
            EffectsHelper::PlayMove(
                bus, "icon_currency_premium", 3, kScreenMiddle, target, {}, name, Drop::Yes);
            EffectsHelper::PlayMove(bus, "icon_currency_default", 250, kScreenMiddle, target, {}, name);
        } else if (look.Layer() == "UI") {
            EffectsHelper::PlayParticles(bus, name, {});
        } else {
            if (_glitter)
                _glitter->Remove();
            _glitter = EffectsHelper::PlayParticles(bus, name, {}, _figure);
        }
    }

    // A second press ends the text of the first.
    void CountDown()
    {
        if (_countdown)
            _countdown->Kill();
        _countdown = engine::MakeRef<Countdown>(Beside());
        ShowScrollingMessageMessage message{this, "", {}};
        message.EndColor = engine::Colour{1, 0.2f, 0.2f, 0.6f};
        message.State = _countdown;
        _bus->Publish(message);
    }

    void SetPractising(bool isOn) { _practice->SetActive(isOn); }

    void LoadPicture()
    {
        const std::vector<std::string> files = engine::content::List("Textures", ".png");
        resources::TextureLoader::Instance->GetTexture(files[_pictures++ % files.size()], {});
    }

    static const engine::Table kTable;

private:
    glm::vec3 Beside() const { return _figure->Transform().Position() + glm::vec3(2.2f, 0, 0); }

    void OnToolUsed(const AnimationTriggerEffectMessage& message)
    {
        const glm::vec3 hand = message.Position + glm::vec3(0, 1.5f, 0);
        _bus->Publish(EffectMessage{this,
            engine::MakeRef<HarvestVisualEffect>(
                message.Position, hand, kHarvestEffect + message.Tool, message.Tool)});
    }

    void Created() override
    {
        _services.emplace();
        _activation = _services->Activated.Subscribe([this](core::IService& service) {
            if (auto* const updatable = dynamic_cast<core::IUpdatable*>(&service))
                updatable->SetUpdater(_updater.Service());
        });
        _services->RegisterSingleton(core::MakeMessageBus);
        _services->RegisterSingleton(core::MakeApplicationUpdater);
        _services->RegisterSingleton(resources::MakeResourceManager);
        _services->RegisterSingleton(resources::MakePrefabRepository);
        _services->RegisterSingleton(resources::MakeGameObjectPool);
        _services->RegisterSingleton(MakeSoundRepository);
        _services->RegisterSingleton(MakeSoundManager);
        _services->RegisterSingleton(MakeMusicManager);
        _services->RegisterInstance<net::IHttpTransport>(_transport);
        core::ServiceLocator::SetInstance(*_services);
        _toolUses =
            _bus->Subscribe<AnimationTriggerEffectMessage>([this](auto& message) { OnToolUsed(message); });
    }

    void Started() override
    {
        for (const std::string& name : NamesIn("Prefabs/Effects", ".prefab"))
            AddButton(*_effectList, name, [this, name] { Play(name); });
        for (const std::string& name : NamesIn("sounds", ".ogg"))
            AddButton(*_soundList, name, [this, name] { Sound(name); });
        _tour = StartRoutine(Tour());
    }

    void AddButton(engine::Object& list, const std::string& name, std::function<void()> action)
    {
        engine::Object& object = Instantiate(*_button, list);
        object.SetActive(true);
        ui::ButtonWithGraphic& button = *object.Get<ui::ButtonWithGraphic>();
        button.SetText(name);
        _clicks.push_back(button.OnClick.Subscribe([this, action] {
            _tour.Stop();
            action();
        }));
    }

    void Sound(const std::string& name)
    {
        if (name.starts_with("lr_"))
            _music->SetSoundLoop(name, 1);
        else if (name == SoundList::BG_STADIUM_AMBIENCE)
            _music->SetAtmoLoop(name, 1);
        else
            Sounds::PlaySound(name);
    }

    engine::Routine Tour()
    {
        const std::vector<std::string> names = NamesIn("Prefabs/Effects", ".prefab");
        for (size_t turn = 0;; ++turn) {
            Play(names[turn % names.size()]);
            co_await engine::Seconds(2);
        }
    }

    engine::Handle<engine::Object> _effectList, _soundList, _button, _target, _figure, _practice;
    ContentTransport _transport;
    std::optional<core::ServiceManager> _services;
    engine::Subscription _activation, _toolUses;
    engine::Ref<Countdown> _countdown;
    size_t _pictures = 0; // how many have been loaded
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<core::IUpdater> _updater;
    core::EnsuredService<IMusicManager> _music;
    std::vector<engine::Subscription> _clicks;
    engine::Ref<ParticleVisualEffect> _glitter;
    engine::RoutineHandle _tour;
};

const engine::Table EffectSample::kTable = engine::Describe<EffectSample, engine::Component>("EffectSample",
    {
        {"EffectList", &EffectSample::_effectList},
        {"SoundList", &EffectSample::_soundList},
        {"Button", &EffectSample::_button},
        {"Target", &EffectSample::_target},
        {"Figure", &EffectSample::_figure},
        {"Practice", &EffectSample::_practice},
    },
    {{"CountDown", &EffectSample::CountDown}, {"LoadPicture", &EffectSample::LoadPicture},
        {"SetPractising", &EffectSample::SetPractising}});

}
}
