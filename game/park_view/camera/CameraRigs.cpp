#include "engine/movement/Animator.h"
#include "engine/scene/Object.h"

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
        const glm::vec3 place = _target->Transform().Position() * glm::vec3(1, 0, 1) + glm::vec3(0, 10, 0);
        glm::vec3 way = place - Transform().Position();
        Transform().SetPosition(place);
        for (const engine::Handle<engine::Object>& layer : _layers) {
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

// A second camera for a match, which its animator moves. It is off until it is activated.
class GameCam final : public engine::Component {
public:
    void Created() override { DeActivate(); }
    void Activate() { GetObject().SetActive(true); }
    void DeActivate() { GetObject().SetActive(false); }
    void ToggleSkillSelection(bool active)
    {
        GetObject().Get<engine::Animator>()->SetBool("skillSelection", active);
    }

    static const engine::Table kTable;
};

const engine::Table GameCam::kTable = engine::Describe<GameCam, engine::Component>("GameCam", {},
    {
        {"Activate", &GameCam::Activate},
        {"DeActivate", &GameCam::DeActivate},
        {"ToggleSkillSelection", &GameCam::ToggleSkillSelection},
    });

}
}
