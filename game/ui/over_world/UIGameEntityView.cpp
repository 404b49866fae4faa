#include "ui/over_world/UIGameEntityView.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"

#include <algorithm>
#include <cmath>

namespace ui {
namespace {

constexpr float TURN_SPEED = 0.5f; // A spin fades in two seconds.
constexpr float kSpinPerPixel = -15, kFastestSpin = 210; // Degrees a second.
constexpr float kHeldTurn = 45, kHeldMove = 0.6f; // Degrees and world units a second.
constexpr float kCanvasHeight = 720;

}

const engine::Table UIGameEntityView::kTable =
    engine::Describe<UIGameEntityView, engine::Component>("UIGameEntityView",
        {
            {"Stage", &UIGameEntityView::_stagePrefab},
            {"TurnsPerMinute", &UIGameEntityView::_turnsPerMinute},
            {"KeepRotation", &UIGameEntityView::KeepRotation},
            {"KeepPosition", &UIGameEntityView::KeepPosition},
        },
        {
            {"RotateLeftDown", &UIGameEntityView::RotateLeftDown},
            {"RotateLeftUp", &UIGameEntityView::RotateLeftUp},
            {"RotateRightDown", &UIGameEntityView::RotateRightDown},
            {"RotateRightUp", &UIGameEntityView::RotateRightUp},
            {"MoveUpPress", &UIGameEntityView::MoveUpPress},
            {"MoveDownPress", &UIGameEntityView::MoveDownPress},
        });

engine::Object& UIGameEntityView::Model()
{
    if (_model)
        return *_model;
    engine::Object* root = &GetObject();
    while (root->Parent())
        root = root->Parent();
    _stage = &engine::Instantiate(*_stagePrefab, *root, engine::Start::Hidden);
    _model = _stage->FindChild("Model");
    _camera = _stage->GetBelow<engine::Camera>(engine::Inactive::Include);
    _startAngles = _model->Transform().LocalAngles();
    _startPosition = _model->Transform().LocalPosition();

    // A popup's figure may be shown above that of a window, so each stage has a layer of its own.
    static int stages = 0;
    const std::string layer = "UI3D" + std::to_string(++stages);
    _stage->SetLayer(layer);
    _camera->Layers = {layer};
    FitPicture();
    _stage->SetActive(IsActiveAndEnabled());
    return *_model;
}

void UIGameEntityView::FitPicture()
{
    const glm::vec2 size =
        engine::Rect::Of(GetObject()).AskedSize() * engine::Screen::Current().Size.y / kCanvasHeight;
    const glm::ivec2 pixels = glm::max(glm::ivec2(size), glm::ivec2(1));
    if (pixels == glm::ivec2(_camera->TargetWidth, _camera->TargetHeight))
        return;
    _camera->TargetWidth = pixels.x;
    _camera->TargetHeight = pixels.y;
    GetObject().Get<engine::Image>()->SetTexture(_camera->Target());
}

void UIGameEntityView::OnDrag(engine::PointerEvent& event)
{
    _spinSpeed = std::clamp(event.Delta.x * kSpinPerPixel, -kFastestSpin, kFastestSpin);
    _spinProgress = 0;
}

bool UIGameEntityView::OnKey(const engine::KeyPress& press)
{
    if (press.Key != engine::Key::Left && press.Key != engine::Key::Right)
        return false;
    _spinSpeed = press.Key == engine::Key::Left ? kFastestSpin : -kFastestSpin;
    _spinProgress = 0;
    return true;
}

void UIGameEntityView::Update(float seconds)
{
    FitPicture();
    const float speed = std::lerp(_spinSpeed, _turnsPerMinute * 360 / 60, _spinProgress);
    _spinProgress = std::min(_spinProgress + seconds * TURN_SPEED, 1.0f);
    const float held = _rotateLeft ? kHeldTurn : _rotateRight ? -kHeldTurn : 0;
    _turn = std::fmod(_turn + (speed + held) * seconds, 360.0f);
    _lift += (_moveUp ? -kHeldMove : _moveDown ? kHeldMove : 0) * seconds;
    _model->Transform().SetLocalPosition(_startPosition + glm::vec3(0, _lift, 0));
    _model->Transform().SetLocalAngles(_startAngles + glm::vec3(0, _turn, 0));
}

void UIGameEntityView::ResetPositionAndRotation(bool position, bool rotation)
{
    if (position)
        _lift = 0;
    if (rotation) {
        _turn = 0;
        _spinProgress = 1;
    }
}

void UIGameEntityView::Enabled()
{
    ResetPositionAndRotation(true, true);
    Model();
    _stage->SetActive(true);
}

void UIGameEntityView::Disabled()
{
    if (_stage)
        _stage->SetActive(false);
}

void UIGameEntityView::Destroyed()
{
    if (_stage)
        _stage->Destroy();
}

}
