#pragma once

#include "engine/base/Asset.h"
#include "engine/canvas/Events.h"
#include "engine/scene/Prefab.h"

namespace engine {
class Camera;
}

namespace ui {

// Shows a live model in the image beside it, and lets a drag spin it; with a Control beside it, the left and
// right keys do too. The model stands on a stage of its own with a private camera, which no other camera
// sees. The view owns that stage; it draws only while the view is shown.
class UIGameEntityView : public engine::Component, public engine::IDrag, public engine::ISelect {
public:
    bool KeepRotation = false, KeepPosition = false; // The next thing to be shown takes over the last one's.

    // For buttons that are held. Moving the view up lets the model sink.
    void RotateLeftDown() { _rotateLeft = true; }
    void RotateLeftUp() { _rotateLeft = false; }
    void RotateRightDown() { _rotateRight = true; }
    void RotateRightUp() { _rotateRight = false; }
    void MoveUpPress(bool pressed) { _moveUp = pressed; }
    void MoveDownPress(bool pressed) { _moveDown = pressed; }
    void ResetPositionAndRotation(bool position, bool rotation);
    engine::Handle<engine::Camera> Camera() const { return _camera; } // null until there is a stage

    void OnDrag(engine::PointerEvent& event) override;
    void OnSelect() override { }
    void OnDeselect() override { }
    bool OnKey(const engine::KeyPress& press) override;

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Update(float seconds) override;

    static const engine::Table kTable;

protected:
    // Returns the stage's object "Model". The first call builds the stage, also while the view is hidden.
    engine::Object& Model();
    // Call it when another thing is shown than before.
    void BeginNext() { ResetPositionAndRotation(!KeepPosition, !KeepRotation); }

private:
    void FitPicture();

    engine::Asset<engine::Prefab> _stagePrefab; // It holds a camera and an object named Model.
    float _turnsPerMinute = 0; // How fast the model turns while nobody spins it.

    engine::Handle<engine::Object> _stage, _model;
    engine::Handle<engine::Camera> _camera;
    glm::vec3 _startAngles{0}, _startPosition{0};
    bool _rotateLeft = false, _rotateRight = false, _moveUp = false, _moveDown = false;
    float _lift = 0; // World units since the view was shown.
    float _turn = 0; // Degrees since the view was shown.
    float _spinSpeed = 0; // Degrees a second at the start of a spin.
    float _spinProgress = 1; // It runs from 0 to 1 as the spin fades.
};

}
