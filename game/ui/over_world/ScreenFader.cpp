#include "ui/over_world/ScreenFader.h"

#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"

#include <algorithm>

namespace ui {
namespace {

engine::Colour Clear(const engine::Colour& colour) { return {colour.R, colour.G, colour.B, 0}; }

}

const engine::Table ScreenFader::kTable = engine::Describe<ScreenFader, engine::Component>("ScreenFader",
    {{"FadeImg", &ScreenFader::_fadeImg}, {"fadeSpeed", &ScreenFader::FadeSpeed},
        {"Between", &ScreenFader::Between}});

void ScreenFader::Created()
{
    Instance = this;
    StartRoutine(FadeToClearRoutine());
}

void ScreenFader::FadeToClear() { StartRoutine(FadeToClearRoutine()); }

void ScreenFader::FadeToColor(const engine::Colour& colour)
{
    GetObject().SetActive(true);
    StartRoutine(FadeToColorRoutine(colour));
}

void ScreenFader::Cover(const engine::Colour& colour)
{
    ++_fades;
    _fadeImg->SetEnabled(true);
    _fadeImg->SetColour(colour);
}

void ScreenFader::Uncover()
{
    Cover({0, 0, 0, 0});
    _fadeImg->SetEnabled(false);
}

engine::Routine ScreenFader::FadeToClearRoutine()
{
    const int fade = ++_fades;
    _fadeImg->SetEnabled(true);
    while (fade == _fades && _fadeImg->Colour().A > 0.05f) {
        co_await engine::NextFrame();
        if (fade == _fades)
            Step(Clear(_fadeImg->Colour()));
    }
    if (fade == _fades)
        _fadeImg->SetEnabled(false);
}

engine::Routine ScreenFader::FadeToColorRoutine(const engine::Colour& colour)
{
    _colour = colour;
    return FadeOut();
}

engine::Routine ScreenFader::FadeOut()
{
    const int fade = ++_fades;
    _fadeImg->SetEnabled(true);
    _fadeImg->SetColour(Clear(_colour));
    while (fade == _fades && _fadeImg->Colour().A < 0.95f) {
        co_await engine::NextFrame();
        if (fade == _fades)
            Step(_colour);
    }
    if (fade == _fades)
        _fadeImg->SetColour(_colour);
}

void ScreenFader::Step(const engine::Colour& towards)
{
    const float part = std::min(FadeSpeed * engine::Runtime::Current().Time().Delta, 1.0f);
    _fadeImg->SetColour(engine::Mixed(_fadeImg->Colour(), towards, part));
}

}
