#include "engine/draw/ParticleSystem.h"
#include "engine/movement/ClipPlayer.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundSource.h"

namespace devtools {

// Scores the same goal again and again, to show what the engine can do.
class Gallery : public engine::Component {
public:
    void Started() override { StartRoutine(Play()); }

    static const engine::Table kTable;

private:
    engine::Routine Play()
    {
        const glm::vec3 spot = _ball->Transform().Position();
        const glm::quat toGoal = _striker->Transform().Rotation();
        const glm::quat toCamera = glm::angleAxis(glm::radians(150.f), glm::vec3(0, 1, 0));
        for (;;) {
            _ball->Transform().SetPosition(spot);
            _striker->Transform().SetRotation(toGoal);
            Show(_striker, "models/footballer#idle");
            ShowCrowd("models/stand#idle");
            engine::SoundMixer::Main().TransitionTo("Standard", 2);
            co_await engine::Seconds(1);

            Show(_striker, "models/footballer#ready_shoot");
            co_await engine::Seconds(0.4);
            _kick->Play();
            engine::Tween::MoveAlong(
                *_ball, {spot, spot, {0.9f, 2.1f, 16}, {1.9f, 1.5f, 22.4f}, {1.9f, 1.5f, 23}}, 0.8f);
            engine::Tween::Change(*_ball, ":angles.x", 900.f, 0.8f);
            co_await engine::Seconds(0.8);

            _net->Play();
            _cheer->Play();
            _confetti->Play();
            engine::SoundMixer::Main().TransitionTo("Maximum", 1); // the music gives way
            engine::Tween::Move(*_ball, {1.7f, 0.3f, 22.2f}, 0.7f).With(engine::Ease::BounceOut);
            engine::Tween::Turn(_striker->GetObject(), toCamera, 0.3f);
            Show(_striker, "models/footballer#cheer");
            ShowCrowd("models/stand#cheer");
            co_await engine::Seconds(6);
        }
    }

    static void Show(const engine::Handle<engine::ClipPlayer>& who, const std::string& clip)
    {
        who->Stop();
        who->Clip = engine::Asset<engine::Clip>(clip);
        who->Play();
    }

    void ShowCrowd(const std::string& clip)
    {
        for (const engine::Handle<engine::ClipPlayer>& stand : _stands)
            Show(stand, clip);
    }

    engine::Handle<engine::ClipPlayer> _striker;
    std::vector<engine::Handle<engine::ClipPlayer>> _stands;
    engine::Handle<engine::Object> _ball;
    engine::Handle<engine::ParticleSystem> _confetti;
    engine::Handle<engine::SoundSource> _kick, _net, _cheer;
};

const engine::Table Gallery::kTable = engine::Describe<Gallery, engine::Component>("Gallery",
    {
        {"Striker", &Gallery::_striker},
        {"Stands", &Gallery::_stands},
        {"Ball", &Gallery::_ball},
        {"Confetti", &Gallery::_confetti},
        {"Kick", &Gallery::_kick},
        {"Net", &Gallery::_net},
        {"Cheer", &Gallery::_cheer},
    });

}
