#include "animation/Curve.h"
#include "animation/actors/ActorFactory.h"
#include "engine/draw/MeshRenderer.h"

#include <algorithm>
#include <cmath>

namespace animation {

NAMED_ENUM(AnimationType, Loop, Ping, Once)

namespace {

// Moves one property of the own material of the renderer beside it along a curve, whose times run from 0
// to 1.
class MaterialAnimator : public engine::Component {
public:
    void Created() override
    {
        _renderer = GetObject().Get<engine::MeshRenderer>();
        if (StartRandom)
            CurrentTimer = Duration * std::uniform_real_distribution<float>()(ActorFactory::Random());
    }

    void Update(float seconds) override
    {
        Show(_renderer->OwnMaterial(), GetFactor());
        CurrentTimer += seconds;
    }

    static const engine::Table kTable;

private:
    virtual void Show(engine::Material& material, float factor) const = 0;

    float GetFactor()
    {
        if (Duration <= 0)
            return Curve.At(1);
        if (TypeOfAnimation == AnimationType::Once)
            return Curve.At(std::min(CurrentTimer / Duration, 1.f));
        CurrentTimer =
            std::fmod(CurrentTimer, TypeOfAnimation == AnimationType::Ping ? 2 * Duration : Duration);
        return Curve.At(1 - std::abs(1 - CurrentTimer / Duration));
    }

    animation::Curve Curve{"0 0, 1 1"};
    float Duration = 1; // The seconds of one pass. At 0 or less the curve's end is shown.
    bool StartRandom = false;
    AnimationType TypeOfAnimation = AnimationType::Loop;
    float CurrentTimer = 0;
    engine::Handle<engine::MeshRenderer> _renderer;
};

const engine::Table MaterialAnimator::kTable =
    engine::Describe<MaterialAnimator, engine::Component>("MaterialAnimator",
        {
            {"Curve", &MaterialAnimator::Curve},
            {"Duration", &MaterialAnimator::Duration},
            {"StartRandom", &MaterialAnimator::StartRandom},
            {"TypeOfAnimation", &MaterialAnimator::TypeOfAnimation},
        });

class MaterialPulsing final : public MaterialAnimator {
public:
    static const engine::Table kTable;

private:
    void Show(engine::Material& material, float factor) const override
    {
        (Value.empty() ? material.Colour : material.Colours[Value]) =
            engine::Mixed(StartValue, EndValue, std::clamp(factor, 0.f, 1.f));
    }

    std::string
        Value; // It names the colour of a part, such as "_ColorLamp". Empty, it means that of the whole.
    engine::Colour StartValue, EndValue;
};

const engine::Table MaterialPulsing::kTable =
    engine::Describe<MaterialPulsing, MaterialAnimator>("MaterialPulsing",
        {
            {"Value", &MaterialPulsing::Value},
            {"StartValue", &MaterialPulsing::StartValue},
            {"EndValue", &MaterialPulsing::EndValue},
        });

class MaterialTextureOffset final : public MaterialAnimator {
public:
    static const engine::Table kTable;

private:
    void Show(engine::Material& material, float factor) const override
    {
        material.TextureOffset = Speed * factor;
    }

    glm::vec2 Speed{0}; // how far the texture moves in one pass
};

const engine::Table MaterialTextureOffset::kTable = engine::Describe<MaterialTextureOffset, MaterialAnimator>(
    "MaterialTextureOffset", {{"Speed", &MaterialTextureOffset::Speed}});

}
}
