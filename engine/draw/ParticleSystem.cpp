#include "engine/draw/ParticleSystem.h"

#include "engine/draw/LineRenderer.h"
#include "engine/scene/Object.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr size_t kMost = 2000; // of one system

Colour OverLife(const std::vector<Colour>& colours, float share)
{
    if (colours.empty())
        return {};
    const float place = share * static_cast<float>(colours.size() - 1);
    const size_t first = std::min(static_cast<size_t>(place), colours.size() - 1);
    const size_t second = std::min(first + 1, colours.size() - 1);
    return Mixed(colours[first], colours[second], place - static_cast<float>(first));
}

}

const Table ParticleSystem::kTable = Describe<ParticleSystem, ShapeRenderer>("ParticleSystem",
    {
        {"Burst", &ParticleSystem::Burst},
        {"Rate", &ParticleSystem::Rate},
        {"Duration", &ParticleSystem::Duration},
        {"Delay", &ParticleSystem::Delay},
        {"IsLooping", &ParticleSystem::IsLooping},
        {"PlaysAtOnce", &ParticleSystem::PlaysAtOnce},
        {"Life", &ParticleSystem::Life},
        {"Speed", &ParticleSystem::Speed},
        {"Spread", &ParticleSystem::Spread},
        {"Radius", &ParticleSystem::Radius},
        {"Gravity", &ParticleSystem::Gravity},
        {"Drag", &ParticleSystem::Drag},
        {"Size", &ParticleSystem::Size},
        {"EndSize", &ParticleSystem::EndSize},
        {"Tumble", &ParticleSystem::Tumble},
        {"Colours", &ParticleSystem::Colours},
        {"Tints", &ParticleSystem::Tints},
        {"Sprite", &ParticleSystem::Sprite},
        {"Glows", &ParticleSystem::Glows},
        {"Order", &ParticleSystem::Order},
    },
    {
        {"Play", &ParticleSystem::Play},
        {"Pause", &ParticleSystem::Pause},
        {"Stop", &ParticleSystem::Stop},
        {"Clear", &ParticleSystem::Clear},
    });

template <class F>
void ParticleSystem::ForAllBelow(F act)
{
    for (ParticleSystem* system : GetObject().GetAllBelow<ParticleSystem>(Inactive::Include))
        act(*system);
}

void ParticleSystem::Play()
{
    ForAllBelow([](ParticleSystem& system) {
        if (system._state == State::Stopped) {
            system._time = system._due = 0;
            system._hasBurst = false;
        }
        system._state = State::Playing;
    });
}

void ParticleSystem::Pause()
{
    ForAllBelow([](ParticleSystem& system) {
        if (system._state == State::Playing)
            system._state = State::Paused;
    });
}

void ParticleSystem::Stop()
{
    ForAllBelow([](ParticleSystem& system) { system._state = State::Stopped; });
}

void ParticleSystem::Clear()
{
    ForAllBelow([](ParticleSystem& system) { system._particles.clear(); });
}

void ParticleSystem::Created()
{
    // Copies differ, but the same scene looks the same each time.
    _chance.seed(
        static_cast<uint32_t>(std::hash<std::string>()(GetObject().Path()) + GetObject().SiblingIndex()));
}

void ParticleSystem::Enabled()
{
    if (Order)
        _entry.emplace(static_cast<Painted&>(*this));
    else
        ShapeRenderer::Enabled();
    if (!PlaysAtOnce)
        return;
    _state = State::Playing;
    _time = _due = 0;
    _hasBurst = false;
}

void ParticleSystem::Disabled()
{
    ShapeRenderer::Disabled();
    _entry.reset();
    _state = State::Stopped;
    _particles.clear();
}

float ParticleSystem::Chance(const glm::vec2& range)
{
    constexpr auto kSpan = static_cast<float>(std::minstd_rand::max() - std::minstd_rand::min());
    return glm::mix(range.x, range.y, static_cast<float>(_chance() - std::minstd_rand::min()) / kSpan);
}

void ParticleSystem::Emit(int count)
{
    for (; count > 0 && _particles.size() < kMost; --count) {
        const float round = Chance({0, glm::two_pi<float>()}), lean = glm::radians(Chance({0, Spread}));
        // Flat particles have no depth to fly into, so they go to the left or to the right.
        const float sideways = Order ? std::copysign(1.f, std::cos(round)) : std::cos(round);
        const glm::vec3 way(std::sin(lean) * sideways, std::cos(lean), std::sin(lean) * std::sin(round));
        const glm::vec3 side(Chance({-1, 1}), Chance({-1, 1}), Chance({-1, 1}));
        const float far = std::max(glm::length(side), 1.f);
        Particle particle;
        particle.Position = Transform().Position() + side / far * Radius;
        particle.Velocity = Transform().Rotation() * way * Chance(Speed);
        particle.Life = std::max(Chance(Life), 0.01f);
        particle.Size = Chance(Size);
        particle.Turn = Chance({0, 1});
        if (!Tints.empty())
            particle.Tint = Tints[_chance() % Tints.size()];
        _particles.push_back(particle);
    }
}

void ParticleSystem::Update(float seconds)
{
    if (_state == State::Paused)
        return;
    for (Particle& particle : _particles) {
        particle.Age += seconds;
        particle.Turn += Tumble * seconds;
        particle.Velocity.y -= Gravity * seconds;
        particle.Velocity *= std::pow(1 - std::clamp(Drag, 0.f, 1.f), seconds);
        particle.Position += particle.Velocity * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Life; });
    if (_state != State::Playing)
        return;

    _time += seconds;
    if (_time < Delay)
        return;
    if (!_hasBurst)
        Emit(Burst);
    _hasBurst = true;
    _due += Rate * seconds;
    const float whole = std::floor(_due);
    _due -= whole;
    Emit(static_cast<int>(std::min(whole, static_cast<float>(kMost))));
    if (_time - Delay < Duration)
        return;
    _time = Delay;
    _hasBurst = false;
    if (!IsLooping)
        _state = State::Stopped;
}

template <class F>
void ParticleSystem::ForEachCorner(const glm::quat& view, F add) const
{
    const glm::vec3 right = view * glm::vec3(1, 0, 0), up = view * glm::vec3(0, 1, 0);
    glm::vec2 from(0), to(1);
    if (const engine::Sprite* sprite = Sprite.Get().Get()) {
        const glm::vec2 whole(sprite->Texture->Width(), sprite->Texture->Height());
        from = glm::vec2(sprite->X, sprite->Y) / whole;
        to = from + glm::vec2(sprite->Width, sprite->Height) / whole;
    }
    for (const Particle& particle : _particles) {
        const float share = particle.Age / particle.Life;
        const Colour life = OverLife(Colours, share);
        const Colour& tint = particle.Tint;
        const Pixel colour = ToPixel({life.R * tint.R, life.G * tint.G, life.B * tint.B, life.A * tint.A});
        const float size = particle.Size * glm::mix(1.f, EndSize, share) / 2;
        const float turn = Tumble ? particle.Turn * glm::two_pi<float>() : 0;
        const glm::vec3 x = right * std::cos(turn) * size;
        const glm::vec3 y = (up * std::cos(turn * 0.7f) + right * std::sin(turn * 0.7f)) * size;
        const glm::vec3& place = particle.Position;
        add(place - x - y, {from.x, to.y}, colour);
        add(place + x - y, {to.x, to.y}, colour);
        add(place + x + y, {to.x, from.y}, colour);
        add(place - x + y, {from.x, from.y}, colour);
    }
}

void ParticleSystem::Shape(const Camera& camera, Mesh& mesh) const
{
    auto first = static_cast<uint32_t>(mesh.Vertices.size());
    ForEachCorner(
        camera.Transform().Rotation(), [&](const glm::vec3& place, const glm::vec2& spot, Pixel colour) {
            mesh.Vertices.push_back({place, {0, 1, 0}, spot, colour});
        });
    for (; first < mesh.Vertices.size(); first += 4) {
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}

const PaintList& ParticleSystem::Paint()
{
    _painted.Clear();
    ForEachCorner({1, 0, 0, 0}, [&](const glm::vec3& place, const glm::vec2& spot, Pixel colour) {
        _painted.Vertices.push_back({glm::vec2(place), spot, colour});
    });
    for (uint32_t first = 0; first < _painted.Vertices.size(); first += 4)
        _painted.Indices.insert(
            _painted.Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    _painted.Batches.push_back({Look().Texture.Get(), Glows ? engine::Paint::Glow : engine::Paint::Picture, 0,
        static_cast<uint32_t>(_painted.Indices.size())});
    return _painted;
}

const std::string& ParticleSystem::PaintLayer() const { return GetObject().Layer(); }

const Material& ParticleSystem::Look() const
{
    _look.Shines = true;
    _look.Blend = Glows ? Blend::Added : Blend::Mixed;
    if (const engine::Sprite* sprite = Sprite.Get().Get())
        _look.Texture = sprite->Texture;
    else
        _look.Texture = Tumble ? Ref<Texture>() : SoftSpot();
    return _look;
}

}
