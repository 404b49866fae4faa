#include "core/Updater.h"
#include "engine/base/Files.h"
#include "engine/scene/Prefab.h"
#include "feedback/effects/EffectComponents.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/effects/ScrollingMessages.h"
#include "feedback/sound/SoundRepository.h"
#include "feedback/sound/Sounds.h"
#include "resources/GameObjectPool.h"
#include "resources/PrefabRepository.h"
#include "ui/ViewModelBehavior.h"
#include "ui/widgets/ButtonWithGraphic.h"
#include "world/CellExtensions.h"

#include <filesystem>
#include <optional>
#include <vector>

namespace devtools {
namespace {

using namespace feedback;

std::vector<std::string> NamesIn(const std::string& folder, std::string_view ending)
{
    std::vector<std::string> names;
    for (const std::string& path : engine::content::List(folder, ending))
        names.push_back(std::filesystem::path(path).stem());
    return names;
}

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

    static const engine::Table kTable;

private:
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
        core::ServiceLocator::SetInstance(*_services);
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

    engine::Handle<engine::Object> _effectList, _soundList, _button, _target, _figure;
    std::optional<core::ServiceManager> _services;
    engine::Subscription _activation;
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
    });

}
}
