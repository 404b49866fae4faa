/*
 * Holds the smaller camera components, which work independently of each other. One keeps a camera
 * over a target and shifts layers against its movement, for an effect of depth. One is a button
 * that accepts hovering without a reaction. The last is a camera object that others reach through
 * a static handle and switch on and off as a whole, while an animator on the same object receives
 * its state.
 */
#include "engine/canvas/Events.h"
#include "engine/movement/Animator.h"
#include "park_view/camera/GameCam.h"

#include <vector>

namespace park_view {
namespace {

// Stays ten units above its target. Its layers move the other way, each half as far as the one before.
class TopDownCamera final : public engine::Component {
public:
    void LateUpdate(float) override
    {
        if (!_target)
            return;
        // The factor drops the target's own height, so the camera stays at 10 even when the target
        // rises.
        const glm::vec3 place = _target->Transform().Position() * glm::vec3(1, 0, 1) + glm::vec3(0, 10, 0);
        // The way has to be taken before the camera is moved, or it would be zero and the layers
        // would stand still.
        glm::vec3 way = place - Transform().Position();
        Transform().SetPosition(place);
        for (const engine::Handle<engine::Object>& layer : _layers) {
            // When the camera moves by 8, the layers move back by 4, 2 and 1, so their order in
            // the list decides how far each goes.
            way /= 2;
            layer->Transform().SetPosition(layer->Transform().Position() - way);
        }
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _target;
    std::vector<engine::Handle<engine::Object>> _layers;
};

const engine::Table TopDownCamera::kTable = engine::Describe<TopDownCamera, engine::Component>(
    "TopDownCamera", {{"target", &TopDownCamera::_target}, {"layers", &TopDownCamera::_layers}});

// The place for a button that turns the view. It does nothing, as the view cannot be turned.
class RotateCameraButton final : public engine::Component, public engine::IHover {
public:
    void OnPointerEnter(engine::PointerEvent&) override { }
    void OnPointerExit(engine::PointerEvent&) override { }

    static const engine::Table kTable;
};

const engine::Table RotateCameraButton::kTable =
    engine::Describe<RotateCameraButton, engine::Component>("RotateCameraButton");

}

engine::Handle<IGameCamera> GameCam::Instance;

const engine::Table GameCam::kTable = engine::Describe<GameCam, engine::Component>("GameCam", {},
    {
        {"Activate", &GameCam::Activate},
        {"DeActivate", &GameCam::DeActivate},
        {"ToggleSkillSelection", &GameCam::ToggleSkillSelection},
    });

void GameCam::Created()
{
    // The handle is set before the object is switched off, so that others can reach it to activate
    // it.
    Instance = this;
    DeActivate();
}

void GameCam::Activate() { GetObject().SetActive(true); }
void GameCam::DeActivate() { GetObject().SetActive(false); }

void GameCam::ToggleSkillSelection(bool active)
{
    // The object must carry an animator, as the result is used without a check.
    GetObject().Get<engine::Animator>()->SetBool("skillSelection", active);
}

}
