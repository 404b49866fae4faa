#pragma once

#include "engine/canvas/Image.h"
#include "engine/scene/Component.h"

namespace ui {

// Covers the whole picture: fades it in from a colour, or out to one. Its routines may be awaited by others;
// a new fade ends the one that runs.
class ScreenFader final : public engine::Component {
public:
    static inline engine::Handle<ScreenFader> Instance;

    float FadeSpeed = 1.5f; // part of the way, each second
    engine::Colour Between{0, 0, 0, 1}; // covers a change of the scene

    void FadeToClear();
    void FadeToColor(const engine::Colour& colour);
    // These two act at once.
    void Cover(const engine::Colour& colour);
    void Uncover();
    engine::Routine FadeToClearRoutine();
    engine::Routine FadeToColorRoutine(const engine::Colour& colour);

    static const engine::Table kTable;

private:
    void Created() override;
    engine::Routine FadeOut();
    void Step(const engine::Colour& towards);

    engine::Handle<engine::Image> _fadeImg;
    engine::Colour _colour; // that it fades out to
    int _fades = 0;
};

}
