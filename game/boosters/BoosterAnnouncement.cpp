#include "boosters/BoosterAnnouncement.h"

#include "core/Localization.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Runtime.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/sound/Sounds.h"
#include "ui/Pieces.h"

#include <glm/gtc/constants.hpp>

#include <cmath>
#include <utility>

namespace boosters {
namespace {

using engine::Ease;
using engine::Tween;

constexpr float kWaySeconds = 0.3f;
constexpr float kTurnSeconds = 0.2f;
constexpr float kStaySeconds = 2;

float Eased(Ease ease, float part) { return static_cast<float>(engine::Eased(ease, part)); }

}

const engine::Table BoosterAnnouncement::kTable =
    engine::Describe<BoosterAnnouncement, engine::Component>("BoosterAnnouncement",
        {
            {"Stage", &BoosterAnnouncement::_stage},
            {"Light", &BoosterAnnouncement::_light},
            {"Rays", &BoosterAnnouncement::_rays},
            {"Glow", &BoosterAnnouncement::_glow},
            {"Card", &BoosterAnnouncement::_card},
            {"Faces", &BoosterAnnouncement::_faces},
            {"Back", &BoosterAnnouncement::_back},
            {"Word", &BoosterAnnouncement::_word},
            {"WordText", &BoosterAnnouncement::_wordText},
            {"Next", &BoosterAnnouncement::_next},
            {"Shaken", &BoosterAnnouncement::_shaken},
        },
        {{"Hurry", &BoosterAnnouncement::Hurry}});

void BoosterAnnouncement::Play(
    const CardContent& content, BoosterItemViewModel& place, std::function<void()> done)
{
    _content = content;
    _place = &place;
    _done = std::move(done);
    _isHurried = false;

    const std::string worth = content.IsLegendary() ? "legendary" : content.Worth();
    ui::PaintCard(_back, worth);
    _rays->SetColour(_back->Colour());
    _glow->SetColour(_back->Colour());
    _wordText->SetText(core::Loca::Get("booster_game_announce_" + worth));
    _faces->ShowBack();
    _word->SetActive(false);
    _next->SetActive(false);
    _light->Transform().SetLocalScale({0.3f, 0.3f, 1});
    place.Hide();
    GetObject().SetActive(true);
    LeadKeysTo(GetObject());
    StartRoutine(Run());
}

engine::Routine BoosterAnnouncement::Run()
{
    feedback::Sounds::PlaySound(feedback::Sounds::GLOW);
    co_await Over(kWaySeconds, [this](float part) { Approach(Eased(Ease::CubicOut, part)); });
    const float trembling = _content.IsLegendary() ? 0.9f : 0.5f;
    co_await Over(trembling, [this](float part) { Tremble(part); });

    _faces->Turn(_content, kTurnSeconds, [this] { Celebrate(); });
    co_await engine::Seconds(kTurnSeconds);
    _isHurried = false;
    co_await Over(kStaySeconds, [](float) {});

    _isHurried = false;
    _word->SetActive(false);
    _next->SetActive(false);
    co_await Over(kWaySeconds, [this](float part) { Approach(1 - Eased(Ease::CubicInOut, part)); });
    _place->SetData(_content.Item);
    _place->Settle();
    _place->PlayRevealEffect(_content);
    GetObject().SetActive(false);
    LeadKeysTo(_place->GetObject());
    engine::Pointers::IgnoreDoubleClick(); // The player may have hurried it with a tap where "Take" lies.
    _done();
}

engine::Routine BoosterAnnouncement::Over(float seconds, std::function<void(float)> step)
{
    for (float passed = 0; passed < seconds && !_isHurried;
         passed += engine::Runtime::Current().Time().Delta) {
        step(passed / seconds);
        co_await engine::NextFrame();
    }
    step(1);
}

void BoosterAnnouncement::Approach(float part)
{
    const float scale = glm::mix(1.f, _content.IsLegendary() ? 1.7f : 1.5f, part);
    const glm::vec2 place = Transform().PointToLocal(_place->Transform().Position());
    _card->Transform().SetLocalPosition({place * (1 - part), 0});
    _card->Transform().SetLocalScale({scale, scale, 1});
    _card->Transform().SetLocalAngles({});
    _stage->SetAlpha(part);
}

void BoosterAnnouncement::Tremble(float part)
{
    const float swings = _content.IsLegendary() ? 7 : 4;
    _card->Transform().SetLocalAngles(
        {0, 0, std::sin(part * swings * glm::two_pi<float>()) * (1 + 4 * part)});
    _light->Transform().SetLocalScale({0.3f + 0.4f * part, 0.3f + 0.4f * part, 1});
}

void BoosterAnnouncement::Celebrate()
{
    feedback::Sounds::PlaySound(_content.Sound());
    _next->SetActive(true);
    _word->SetActive(true);
    _word->Transform().SetLocalScale({1.6f, 1.6f, 1});
    Tween::Scale(*_word, {0.82f, 0.82f, 1}, 0.25f).With(Ease::BackOut);
    Tween::Scale(*_light, glm::vec3(1), 0.3f).With(Ease::BackOut);
    Tween::Shake(*_shaken, {0, 0, _content.IsLegendary() ? 3 : 1.2f}, _content.IsLegendary() ? 0.6f : 0.35f);
    feedback::EffectsHelper::PlayParticles(*_bus.Service(), "RareCardEffect", Transform().Position());
    if (_content.IsLegendary())
        feedback::EffectsHelper::PlayParticles(*_bus.Service(), "LevelUp3DEffect", {});
}

}
