#include "core/Initializer.h"
#include "engine/base/Log.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "feedback/popups/PopupManager.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "guidance/cutscenes/WaitForPlayerClick.h"
#include "model/guidance/GuidanceChanges.h"
#include "net/Changes.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

#include <algorithm>
#include <optional>

namespace guidance {
namespace {

// Marks where an actor of the request stands when the cutscene begins. It lies below his track group.
class CutscenePlaceHolder final : public engine::Component {
public:
    CutsceneActor ActorType{};

    static const engine::Table kTable;
};

const engine::Table CutscenePlaceHolder::kTable = engine::Describe<CutscenePlaceHolder, engine::Component>(
    "CutscenePlaceHolder", {{"ActorType", &CutscenePlaceHolder::ActorType}});

// A track group that borrows its actor from the stadium behind the menus, for as long as the cutscene is
// there.
class StadiumActor final : public engine::ActorTrackGroup {
public:
    static const engine::Table kTable;

private:
    void Enabled() override
    {
        const engine::Object* const stadium = engine::Runtime::Current().FindObject("Stadium");
        Actor = stadium ? stadium->FindChild(_name) : nullptr;
        if (Actor)
            _borrowed.emplace(*Actor, CutsceneActor::Player);
    }

    void Disabled() override
    {
        if (_borrowed)
            _borrowed->PutBack();
    }

    std::string _name;
    std::optional<CutsceneActorReference> _borrowed;
};

const engine::Table StadiumActor::kTable =
    engine::Describe<StadiumActor, engine::ActorTrackGroup>("StadiumActor", {{"Name", &StadiumActor::_name}});

// Plays cutscenes below its own object. It never holds the turn of the UI manager, which the cutscene's own
// dialogue needs; popups wait for a flag instead.
class CutsceneComponent final : public ui::ViewModelBehavior, public ICutsceneManager {
public:
    bool IsCutscenePlaying() const override { return static_cast<bool>(_timeline); }
    bool IsCutsceneFinished(const std::string& name) const override
    {
        return std::ranges::count(_changes->Club().User->FinishedCutscenes, name) > 0;
    }

    void OnClick()
    {
        if (WaitForPlayerClick* const waiting = FindWaiting())
            waiting->OnClick();
    }

    static const engine::Table kTable;

private:
    struct Request {
        CutsceneMessage Asked;
        engine::Ref<engine::Prefab> Template;
    };

    void Init() override
    {
        ViewModelBehavior::Init();
        On<StartCutsceneMessage>([this](auto& message) { OnStartCutscene(message); });
        On<ui::ShowLoadingScreenMessage>([this](auto&) { BreakOff(); });
        On<core::DeInitializeApplicationMessage>([this](auto&) {
            _requests.clear();
            BreakOff();
        });
    }

    void Update(float) override
    {
        StartNext();
        _prompt->SetActive(FindWaiting() != nullptr);
    }

    void OnStartCutscene(const StartCutsceneMessage& message)
    {
        const std::string& id = message.CutsceneId;
        const auto prefab = IsPlainName(id) ? engine::Prefab::Load("Prefabs/Cutscenes/" + id) : nullptr;
        if (!prefab || !prefab->Template().Get<engine::Timeline>())
            throw engine::Error("Could not find cutscene '" + id + "'");
        // Who waits for a cutscene asks again with every main window that opens before it can begin.
        if (std::ranges::none_of(
                _requests, [&](const Request& other) { return other.Asked.CutsceneId == id; }))
            _requests.push_back({message, prefab});
        StartNext();
    }

    bool IsBlocked() const
    {
        const std::optional<ui::Navigate>& window = _navigator->CurrentNavigate();
        return _timeline || !window || window->ScreenType != "MainWindow"
            || !_changes->Club().User->TutorialFinished || !_uiManager->IsIdle()
            || _popups->ShowFlags() != feedback::PopupFlag::Default || !_input->IsDefaultInputMode();
    }

    void StartNext()
    {
        if (_requests.empty() || IsBlocked())
            return;
        const Request request = std::move(_requests.back());
        _requests.pop_back();
        const CutsceneMessage& asked = request.Asked;

        engine::Object& copy = engine::Instantiate(*request.Template, GetObject());
        copy.Name = asked.CutsceneId;
        copy.Transform().SetPosition(asked.Position);
        _timeline = copy.Get<engine::Timeline>();
        _finished = _timeline->Finished.Subscribe([this] { Finish(); });
        _actors = asked.Actors;
        BindActors(copy);
        _timeline->Play();
        TakeScreen();
        // This comes after the flag is set, because those who hear of a change may ask for popups.
        _changes->Make(CutsceneFinishedCommand{asked.CutsceneId}, net::IChanges::Send::WithTheOthers, {},
            net::LogRefusal, net::IChanges::Kind::Hint);
        _bus->Publish(CutsceneStartedMessage{{this, asked.CutsceneId, asked.Position, _actors}});
    }

    void BindActors(const engine::Object& cutscene)
    {
        for (CutscenePlaceHolder* const place : cutscene.GetAllBelow<CutscenePlaceHolder>()) {
            const auto actor =
                std::ranges::find(_actors, place->ActorType, &CutsceneActorReference::ActorType);
            if (actor == _actors.end() || !actor->ActorObject)
                continue;
            engine::Handle(place->GetObject().GetAbove<engine::ActorTrackGroup>())->Actor =
                actor->ActorObject;
            actor->ActorObject->Transform().SetPosition(place->Transform().Position());
            actor->ActorObject->Transform().SetRotation(place->Transform().Rotation());
            place->GetObject().SetActive(false);
        }
    }

    void Finish()
    {
        const engine::Object& copy = _timeline->GetObject();
        const std::string id = copy.Name;
        const glm::vec3 position = _timeline->Transform().Position();
        TakeDown();
        const CutsceneFinishedMessage finished{{this, id, position, _actors}};
        engine::Guard([&] { _bus->Publish(finished); });
        LetOthersGoOn();
        StartNext();
    }

    void BreakOff()
    {
        if (!_timeline)
            return;
        _timeline->Stop();
        TakeDown();
        StartRoutine(LetOthersGoOnLater());
    }

    // The popups hear of the loading screen after this component, and must not open before it.
    engine::Routine LetOthersGoOnLater()
    {
        co_await engine::NextFrame();
        LetOthersGoOn();
    }

    // The shield comes first and goes last, so that it can give the mark of the keys back to the menus.
    void TakeScreen()
    {
        _bus->Publish(feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::HideEveryWhere, true});
        _shield->SetActive(true);
        for (const engine::Handle<engine::Object>& object : _deactivateComponents)
            object->SetActive(false);
    }

    void TakeDown()
    {
        engine::Object& copy = std::exchange(_timeline, nullptr)->GetObject();
        copy.SetActive(false);
        copy.Destroy();
        for (CutsceneActorReference& actor : _actors)
            actor.PutBack();
        for (const engine::Handle<engine::Object>& object : _deactivateComponents)
            object->SetActive(true);
        _shield->SetActive(false);
    }

    // No cutscene starts while somebody else has set this flag, so it is this component's to clear.
    void LetOthersGoOn()
    {
        _bus->Publish(feedback::SetPopupManagerFlagMessage{this, feedback::PopupFlag::HideEveryWhere, false});
    }

    WaitForPlayerClick* FindWaiting() const
    {
        if (!_timeline)
            return nullptr;
        const auto waits = _timeline->GetObject().GetAllBelow<WaitForPlayerClick>();
        const auto found = std::ranges::find_if(waits, &WaitForPlayerClick::IsWaiting);
        return found == waits.end() ? nullptr : *found;
    }

    std::vector<engine::Handle<engine::Object>> _deactivateComponents; // the menus
    engine::Handle<engine::Object> _shield; // It takes the pointer and the keys while a cutscene plays.
    engine::Handle<engine::Object> _prompt; // It asks for the press that a cutscene waits for.

    std::vector<Request> _requests; // the last one plays first
    engine::Handle<engine::Timeline> _timeline; // of the cutscene that plays
    engine::Subscription _finished;
    std::vector<CutsceneActorReference> _actors;

    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<ui::INavigator> _navigator;
    core::EnsuredService<ui::IUIManager> _uiManager;
    core::EnsuredService<feedback::PopupManager> _popups;
    core::EnsuredService<world::IInputManager> _input;
};

const engine::Table CutsceneComponent::kTable =
    engine::Describe<CutsceneComponent, ui::ViewModelBehavior>("CutsceneComponent",
        {
            {"DeactivateComponents", &CutsceneComponent::_deactivateComponents},
            {"Shield", &CutsceneComponent::_shield},
            {"Prompt", &CutsceneComponent::_prompt},
        },
        {{"OnClick", &CutsceneComponent::OnClick}});

}
}
