#include "feedback/tooltips/ToolTipManager.h"

#include "core/Initializer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Label.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Prefab.h"
#include "ui/drag/DragDropManager.h"

#include <algorithm>
#include <optional>

namespace feedback {
namespace {

constexpr float kAir = 10; // It stays between a tooltip and its subject, and the edge of the screen.
constexpr float kFinger = 40; // So much around the pointer is kept free.
constexpr float kCursor = 160; // So high does what is dragged reach above the pointer.
constexpr float kFadeSeconds = 0.1f;

engine::Handle<ToolTipManager> current;

engine::Box Around(const glm::vec2& middle, const glm::vec2& reach)
{
    return engine::Box::At(middle - reach, reach * 2.0f);
}

engine::Box Both(const engine::Box& a, const engine::Box& b)
{
    return {std::min(a.Left, b.Left), std::min(a.Bottom, b.Bottom), std::max(a.Right, b.Right),
        std::max(a.Top, b.Top)};
}

glm::vec2 KeepInBounds(const glm::vec2& middle, const glm::vec2& half, const engine::Box& screen)
{
    return glm::max(glm::min(middle, screen.Corner() + screen.Size() - half), screen.Corner() + half);
}

// Returns the middle of a tooltip on the first side of the subject that has room: above, below, right, left.
std::optional<glm::vec2> Beside(
    const engine::Box& subject, const glm::vec2& pointer, const glm::vec2& half, const engine::Box& screen)
{
    // Along a subject that is longer than the tooltip, it stays near the pointer.
    const glm::vec2 play = glm::max(subject.Size() * 0.5f - half, 0.0f);
    const glm::vec2 near = glm::clamp(pointer, subject.Middle() - play, subject.Middle() + play);
    for (const int axis : {1, 0}) {
        for (const float side : {1.0f, -1.0f}) {
            glm::vec2 middle = near;
            middle[axis] = subject.Middle()[axis] + side * (subject.Size()[axis] / 2 + kAir + half[axis]);
            if (const glm::vec2 kept = KeepInBounds(middle, half, screen); kept[axis] == middle[axis])
                return kept;
        }
    }
    return {};
}

class ToolTipView final : public ToolTipViewFor<ToolTipConfig> {
public:
    static const engine::Table kTable;

private:
    void SetData(const ToolTipConfig& data) override
    {
        _title->SetText(data.Title);
        _title->GetObject().SetActive(!data.Title.empty());
        _text->SetText(data.Text);
        _text->GetObject().SetActive(!data.Text.empty());
    }

    engine::Handle<engine::Label> _title, _text;
};

const engine::Table ToolTipView::kTable = engine::Describe<ToolTipView, BaseToolTipView>(
    "ToolTipView", {{"Title", &ToolTipView::_title}, {"Text", &ToolTipView::_text}});

}

const engine::Table BaseToolTipView::kTable =
    engine::Describe<BaseToolTipView, engine::Component>("BaseToolTipView");

void BaseToolTipView::HideToolTip() { ToolTipManager::Instance().HideToolTip(*this); }

const engine::Table ToolTipManager::kTable =
    engine::Describe<ToolTipManager, engine::Component>("ToolTipManager");

ToolTipManager* ToolTipManager::Find() { return current.Get(); }

ToolTipManager& ToolTipManager::Instance() { return *current; }

void ToolTipManager::Created()
{
    current = this;
    _tokens.push_back(_bus->Subscribe<core::AllInitializedMessage>([this](auto&) { _initialized = true; }));
    _tokens.push_back(_bus->Subscribe<core::DeInitializeApplicationMessage>([this](auto&) {
        _initialized = false;
        HideToolTip();
    }));
}

void ToolTipManager::ShowToolTip(const IToolTipConfig& config, const glm::vec2& position)
{
    if (_trigger == config.Trigger)
        _trigger = nullptr; // It stays displayed, with another content.
    HideToolTip();
    _trigger = config.Trigger;
    if (!_initialized || ui::DragDropManager::ItemBeingDragged().has_value()) {
        HideToolTip();
        return;
    }
    const engine::Ref<engine::Prefab> prefab =
        engine::Prefab::Load("Prefabs/UI/ToolTips/" + config.PrefabName());
    if (!prefab)
        throw engine::Error("No prefab found for tooltip " + config.PrefabName());
    engine::Object& panel = engine::Instantiate(*prefab, GetObject(), engine::Start::Hidden);
    engine::Rect::Of(panel).SetAnchors({{0.5f, 0.5f}, {0.5f, 0.5f}});
    _currentToolTip = panel.Get<BaseToolTipView>();
    _currentToolTip->ReadData(config);
    panel.SetActive(true);
    GetObject().Get<engine::Group>()->SetAlpha(0);
    engine::Tween::CancelAll(GetObject());
    engine::Tween::Change(GetObject(), ":Group.Alpha", 1.0f, kFadeSeconds).InRealTime();

    const engine::Canvas& canvas = *GetObject().GetAbove<engine::Canvas>();
    const glm::vec2 pointer = canvas.FromScreen(position);
    engine::Box subject = Around(pointer, glm::vec2(0));
    if (_trigger) {
        const engine::Rect& rect =
            engine::Rect::Of(_trigger->Subject ? *_trigger->Subject : _trigger->GetObject());
        const glm::vec2 low = canvas.FromScreen(rect.ToScreen({0, 0})),
                        high = canvas.FromScreen(rect.ToScreen({1, 1}));
        const glm::vec2 offset(_trigger->OffsetX, _trigger->OffsetY);
        subject = Around((low + high) * 0.5f, glm::max(glm::abs(high - low) * 0.5f, offset - kAir));
    }
    if (!_trigger || engine::Input::Current().IsByFinger)
        subject = Both(subject, Around(pointer, glm::vec2(kFinger)));
    Place(subject, pointer);
}

void ToolTipManager::RepositionToolTip(const glm::vec2& position)
{
    const glm::vec2 pointer = GetObject().GetAbove<engine::Canvas>()->FromScreen(position);
    if (_currentToolTip)
        Place(Both(Around(pointer, glm::vec2(kFinger)), Around(pointer + glm::vec2(0, kCursor), {0, 0})),
            pointer);
}

void ToolTipManager::Place(const engine::Box& subject, const glm::vec2& pointer)
{
    engine::Canvas& canvas = GetObject().GetAbove<engine::Canvas>()->Outermost();
    canvas.UpdateLayout();
    engine::Rect& panel = engine::Rect::Of(_currentToolTip->GetObject());
    const glm::vec2 half = panel.Size() * 0.5f;
    const engine::Box screen = Around({0, 0}, canvas.Size() * 0.5f - kAir);
    std::optional<glm::vec2> middle = Beside(subject, pointer, half, screen);
    if (!middle) // The subject fills the screen.
        middle = Beside(Around(pointer, glm::vec2(kFinger)), pointer, half, screen);
    panel.SetPosition(middle.value_or(KeepInBounds(pointer, half, screen)));
}

void ToolTipManager::HideToolTip()
{
    if (const auto shown = std::exchange(_currentToolTip, nullptr)) {
        shown->GetObject().SetActive(false);
        shown->GetObject().Destroy();
    }
    if (const auto trigger = std::exchange(_trigger, nullptr))
        trigger->HideToolTip();
}

void ToolTipManager::HideToolTip(const BaseToolTipTrigger& trigger)
{
    if (_trigger.Get() == &trigger)
        HideToolTip();
}

void ToolTipManager::HideToolTip(const BaseToolTipView& view)
{
    if (_currentToolTip.Get() == &view)
        HideToolTip();
}

}
