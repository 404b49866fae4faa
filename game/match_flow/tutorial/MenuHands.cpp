#include "engine/canvas/Rect.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "guidance/tips/TipManager.h"
#include "ui/ViewModelBehavior.h"

// The hands that lead a new manager through the menus. Triggers switch them on and off by their ids.
namespace match_flow {
namespace {

// A hand that points at one place.
class ShowTutorialMenuHandComponent : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

protected:
    virtual void Refresh() { _hand->SetActive(_hands->IsHandActive(_id)); }

    engine::Handle<engine::Object> _hand;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<guidance::ShowTutorialMenuHandMessage>([this](auto&) { StartRoutine(RefreshInNextFrame()); });
        Refresh();
    }

    // The provider hears the same message, perhaps later.
    engine::Routine RefreshInNextFrame()
    {
        co_await engine::NextFrame();
        Refresh();
    }

    std::string _id;
    core::EnsuredService<guidance::ITutorialHandActivityProvider> _hands;
};

const engine::Table ShowTutorialMenuHandComponent::kTable =
    engine::Describe<ShowTutorialMenuHandComponent, ui::ViewModelBehavior>("ShowTutorialMenuHandComponent",
        {{"Hand", &ShowTutorialMenuHandComponent::_hand}, {"Id", &ShowTutorialMenuHandComponent::_id}});

// A hand that shows one drag again and again.
class AnimatedTutorialMenuHandComponent final : public ShowTutorialMenuHandComponent {
public:
    static const engine::Table kTable;

private:
    void Refresh() override
    {
        ShowTutorialMenuHandComponent::Refresh();
        _tween.Cancel();
        if (!_hand->IsActiveSelf())
            return;
        const auto place = [this](
                               const glm::vec2& position) { engine::Rect::Of(*_hand).SetPosition(position); };
        place(_startPos);
        _tween = engine::Tween::Value(*_hand, _startPos, _endPos, _animationTime, place)
                     .With(engine::Ease::SineInOut)
                     .Looping();
    }

    void DeInit() override
    {
        ShowTutorialMenuHandComponent::DeInit();
        _tween.Cancel();
    }

    glm::vec2 _startPos{0}, _endPos{0}; // from where the layout puts the hand
    float _animationTime = 1; // seconds
    engine::Tween _tween;
};

const engine::Table AnimatedTutorialMenuHandComponent::kTable =
    engine::Describe<AnimatedTutorialMenuHandComponent, ShowTutorialMenuHandComponent>(
        "AnimatedTutorialMenuHandComponent",
        {
            {"StartPos", &AnimatedTutorialMenuHandComponent::_startPos},
            {"EndPos", &AnimatedTutorialMenuHandComponent::_endPos},
            {"AnimationTime", &AnimatedTutorialMenuHandComponent::_animationTime},
        });

}
}
