#pragma once

#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Paint.h"

#include <optional>
#include <random>
#include <vector>

namespace engine {

// Small pictures that fly, fade and vanish: a burst at the start, a stream after it. Each pair of numbers is
// the least and the most that chance gives to one particle.
class ParticleSystem : public ShapeRenderer, private Painted {
public:
    int Burst = 0;
    float Rate = 10; // a second
    float Duration = 1, Delay = 0; // seconds
    bool IsLooping = false;
    bool PlaysAtOnce = true; // when it is shown

    glm::vec2 Life{1, 1}; // seconds
    glm::vec2 Speed{1, 2}; // along the object's up axis
    float Spread = 20; // degrees away from it
    float Radius = 0; // of the ball in which they appear
    float Gravity = 0, Drag = 0; // downwards; the share of its speed that one loses in a second
    glm::vec2 Size{0.1f, 0.2f};
    float EndSize = 1; // times its size at first
    float Tumble = 0; // turns a second, for flakes
    std::vector<Colour> Colours; // over its life, evenly spaced
    std::vector<Colour> Tints; // one of them for each particle
    Asset<engine::Sprite> Sprite; // a soft spot without one; a plain square when it tumbles
    bool Glows = false; // added to what is behind
    // With an order the particles belong to the interface: they are painted flat, among the canvases.
    std::optional<int> Order;

    // All of these go for the systems below, too.
    void Play();
    void Pause();
    void Stop(); // no new ones; those that fly go on
    void Clear();

    bool IsPlaying() const { return _state == State::Playing; }
    bool IsAlive() const { return IsPlaying() || !_particles.empty(); }

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update(float seconds) override;
    void Shape(const Camera& camera, Mesh& mesh) const override;
    const Material& Look() const override;

    static const Table kTable;

private:
    enum class State { Stopped, Playing, Paused };

    struct Particle {
        glm::vec3 Position, Velocity;
        float Age = 0, Life = 1, Size = 1, Turn = 0;
        Colour Tint;
    };

    const PaintList& Paint() override;
    glm::mat4 PaintToWorld() const override { return glm::mat4(1); }
    int PaintOrder() const override { return *Order; }
    const std::string& PaintLayer() const override;
    bool IsPainted() const override { return !_particles.empty(); }

    // Calls `add` with the place, the spot of the texture and the colour of each corner, four a particle.
    template <class F>
    void ForEachCorner(const glm::quat& view, F add) const;
    void Emit(int count);
    float Chance(const glm::vec2& range);
    template <class F>
    void ForAllBelow(F act);

    State _state = State::Stopped;
    float _time = 0;
    float _due = 0; // of the stream
    bool _hasBurst = false;
    std::vector<Particle> _particles;
    std::minstd_rand _chance;
    mutable Material _look;
    PaintList _painted;
    std::optional<PaintedEntry> _entry;
};

}
