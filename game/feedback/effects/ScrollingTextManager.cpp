#include "core/Localization.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/scene/ActiveList.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "feedback/effects/ScrollingMessageStateProvider.h"
#include "feedback/effects/ScrollingMessages.h"
#include "model/park/ParkSwitchedMessage.h"
#include "ui/ViewModelBehavior.h"
#include "ui/over_world/MoveToGameObject.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>
#include <list>
#include <vector>

namespace feedback {
namespace {

constexpr float kAir = 4; // Canvas units that stay free around a text.

// Floating texts keep clear of the Rect beside it.
class ScrollingTextObstacle final : public engine::ActiveList<ScrollingTextObstacle> {
public:
    static const engine::Table kTable;
};

const engine::Table ScrollingTextObstacle::kTable =
    engine::Describe<ScrollingTextObstacle, engine::Component>("ScrollingTextObstacle");

// Returns the shortest way up or down that takes a box clear of all the others, and leaves it below the
// ceiling. Downwards counts three times, because a text would hide there what it speaks of.
float WayOut(const engine::Box& box, const std::vector<engine::Box>& others, float ceiling)
{
    std::vector<float> ways{0};
    for (const engine::Box& other : others)
        ways.insert(ways.end(), {other.Bottom - kAir - box.Top, other.Top + kAir - box.Bottom});
    std::ranges::stable_sort(ways, {}, [](float way) { return way < 0 ? -3 * way : way; });
    const auto free = std::ranges::find_if(ways, [&](float way) {
        const engine::Box moved =
            engine::Box::At(box.Corner() + glm::vec2(0, way), box.Size()).Grown(kAir - 0.1f);
        return (way <= 0 || moved.Top < ceiling)
            && std::ranges::all_of(others, [&](auto& other) { return moved.Within(other).IsEmpty(); });
    });
    return free != ways.end() ? *free : 0;
}

// One floating text. It rises fast at first, and fades in the second half of its life.
class ScrollingTextBehavior final : public ui::MoveToGameObject {
public:
    bool Invisible = false;

    void Init(const ShowScrollingMessageMessage& data)
    {
        _state = data.State;
        _killing = _state->Kill.Subscribe([this] { GetObject().Destroy(); });
        _color = data.StartColor;
        _targetColor = data.EndColor.value_or(engine::Colour{_color.R, _color.G, _color.B, 0});
        _fixOffset = data.FixOffset == glm::vec2(0) ? data.StandardFixOffset : data.FixOffset;
        _scrollingDistance = data.ScrollDistance;
        _fadeTime = data.Time;
        ShowWords();
        _icon->SetSprite(data.Icon);
        _icon->GetObject().SetActive(static_cast<bool>(data.Icon));
    }

    // It keeps clear of the room that is taken, and adds its own. The boxes count from the lower left of the
    // canvas.
    void Rise(float seconds, std::vector<engine::Box>& taken, float ceiling)
    {
        _age += seconds;
        if (_age > _fadeTime)
            return GetObject().Destroy();
        UpdatePosition();
        if (IsInside()) {
            _dodge += WayOut(Room(), taken, ceiling);
            UpdatePosition();
            taken.push_back(Room());
        }
        const float part = _age / _fadeTime;
        const float faded = std::sin(std::max(0.f, MNonFading * part + CNonFading) * glm::half_pi<float>());
        const engine::Colour colour = engine::Mixed(_color, _targetColor, faded);
        _label->SetColour({colour.R, colour.G, colour.B, 1});
        _group->SetAlpha(Invisible || !IsInside() ? 0 : colour.A);
    }

    void Update(float) override { ShowWords(); }

    static const engine::Table kTable;

private:
    // A text keeps its colour for this part of its life.
    static constexpr float NonFadingTime = 0.5f;
    // In the rest of it, MNonFading * part + CNonFading goes from 0 to 1.
    static constexpr float MNonFading = 1 / (1 - NonFadingTime), CNonFading = 1 - MNonFading;

    void ShowWords()
    {
        const std::string text = _state->Text();
        _label->SetText(
            _localization.Ensured() && _localization->HasKey(text) ? _localization->GetString(text) : text);
    }

    glm::vec3 GetWorldPosition() override { return _state->WorldPosition(); }

    engine::Box Room() const
    {
        const engine::Rect& rect = engine::Rect::Of(GetObject());
        return engine::Box::At(rect.Position() + rect.Area().Corner(), rect.Size());
    }

    glm::vec2 GetScreenSpaceOffset() override
    {
        return _fixOffset
            + glm::vec2(0, _dodge + _scrollingDistance * std::sin(_age / _fadeTime * glm::half_pi<float>()));
    }

    engine::Handle<engine::Label> _label;
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Group> _group;
    core::EnsuredService<core::ILocalization> _localization;
    engine::Ref<IScrollingMessageStateProvider> _state;
    engine::Subscription _killing;
    engine::Colour _color, _targetColor;
    glm::vec2 _fixOffset{0};
    float _scrollingDistance = 0;
    float _dodge = 0; // So far it has been pushed up or down. It stays there, so that it does not jump back.
    float _age = 0, _fadeTime = 1; // Seconds.
};

const engine::Table ScrollingTextBehavior::kTable =
    engine::Describe<ScrollingTextBehavior, ui::MoveToGameObject>("ScrollingTextBehavior",
        {
            {"Label", &ScrollingTextBehavior::_label},
            {"Icon", &ScrollingTextBehavior::_icon},
            {"Group", &ScrollingTextBehavior::_group},
        });

// Shows the floating texts as its children, with a pause between two over the same cell.
class ScrollingTextManager final : public ui::ViewModelBehavior {
public:
    void Update(float) override
    {
        const double now = engine::Runtime::Current().Time().SinceStart;
        for (Queue& queue : _queues)
            queue.Texts.remove_if([](const Waiting& text) { return text.IsKilled; });
        std::erase_if(
            _queues, [now](const Queue& queue) { return queue.Texts.empty() && now >= queue.NextStart; });
        for (Queue& queue : _queues) {
            if (now < queue.NextStart)
                continue;
            queue.NextStart = now + PauseTime;
            const engine::Handle text = Instantiate(*_textTemplate, GetObject()).Get<ScrollingTextBehavior>();
            text->Init(queue.Texts.front().Message);
            text->Invisible = _hideSpawnedTexts;
            queue.Texts.pop_front();
        }
    }

    // An older text has the right of way.
    void LateUpdate(float seconds) override
    {
        const std::vector<ScrollingTextBehavior*> texts = GetObject().GetAllBelow<ScrollingTextBehavior>();
        if (texts.empty())
            return;
        engine::Canvas& canvas = GetObject().GetAbove<engine::Canvas>()->Outermost();
        canvas.UpdateLayout();
        std::vector<engine::Box> taken;
        for (const ScrollingTextObstacle* const obstacle : ScrollingTextObstacle::All()) {
            const engine::Rect& rect = engine::Rect::Of(obstacle->GetObject());
            const glm::vec2 corner = canvas.FromScreen(rect.ToScreen({0, 0})); // The rect may be turned.
            const glm::vec2 other = canvas.FromScreen(rect.ToScreen({1, 1}));
            taken.push_back(
                engine::Box::At(glm::min(corner, other) + canvas.Size() / 2.f, glm::abs(other - corner)));
        }
        for (ScrollingTextBehavior* const text : texts)
            text->Rise(seconds, taken, canvas.Size().y);
    }

    static const engine::Table kTable;

private:
    static constexpr double PauseTime = 0.5;

    struct Waiting {
        ShowScrollingMessageMessage Message;
        engine::Subscription Killing{};
        bool IsKilled = false;
    };

    // The texts that wait over one cell. It is kept until its last pause is over.
    struct Queue {
        world::Cell Cell;
        std::list<Waiting> Texts{};
        double NextStart = 0;
    };

    void Init() override
    {
        On<ShowScrollingMessageMessage>([this](auto& message) { EnqueueMessage(message); });
        On<ChangeScrollingTextsVisibilityMessage>([this](auto& message) { Hide(!message.Visible); });
        On<park::ParkSwitchedMessage>([this](auto& message) { Hide(!message.IsOwn); });
    }

    void EnqueueMessage(ShowScrollingMessageMessage message)
    {
        if (!message.State)
            message.State = engine::MakeRef<ScrollingMessageStateProvider>(message.Text, message.Cell);
        IScrollingMessageStateProvider& state = *message.State;
        const auto known = std::ranges::find(_queues, state.Cell(), &Queue::Cell);
        Queue& queue = known != _queues.end() ? *known : _queues.emplace_back(Queue{state.Cell()});
        if (std::ranges::any_of(
                queue.Texts, [&](auto& text) { return text.Message.State->Text() == state.Text(); }))
            return;
        Waiting& waiting = queue.Texts.emplace_back(Waiting{std::move(message)});
        waiting.Killing = state.Kill.Subscribe([&waiting] { waiting.IsKilled = true; });
    }

    void Hide(bool isHidden)
    {
        _hideSpawnedTexts = isHidden;
        for (ScrollingTextBehavior* text : GetObject().GetAllBelow<ScrollingTextBehavior>())
            text->Invisible = isHidden;
    }

    engine::Asset<engine::Prefab> _textTemplate;
    std::list<Queue> _queues;
    bool _hideSpawnedTexts = false;
};

const engine::Table ScrollingTextManager::kTable =
    engine::Describe<ScrollingTextManager, ui::ViewModelBehavior>(
        "ScrollingTextManager", {{"TextTemplate", &ScrollingTextManager::_textTemplate}});

}
}
