#include "ui/text/FadingText.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Label.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"
#include "ui/ViewModelBehavior.h"

#include <algorithm>
#include <limits>
#include <map>
#include <vector>

namespace ui {
namespace {

constexpr float kGap = 8;
constexpr float kNearlyFaded = 0.3f; // opacity

using Texts = std::vector<engine::Handle<engine::Object>>;

// Shows those texts.
class FadingTextWidget final : public ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<ShowFadingTextMessage>([this](auto& message) { ShowFading(message); });
        On<ShowNonFadingTextMessage>([this](auto& message) { ShowLasting(message); });
        On<HideNonFadingTextMessage>([this](auto& message) { Hide(message.Id); });
    }

    void ShowFading(const ShowFadingTextMessage& message)
    {
        engine::Object& text = Add(message.FadingTextType, message.SortLayer, message.Text);
        // What has nearly faded gives up its place, or the numbers of a count would jump up and down.
        std::erase_if(_fading, [](const engine::Handle<engine::Object>& other) {
            return other && other->Get<engine::Group>()->Alpha() < kNearlyFaded;
        });
        _fading.emplace_back(&text);
        Stack();
        engine::Tween::Change(text, ":Group.Alpha", 0.0f, message.Duration)
            .After(message.Delay)
            .OnDone([object = engine::Handle(&text)] { object->Destroy(); });
    }

    void ShowLasting(const ShowNonFadingTextMessage& message)
    {
        engine::Handle<engine::Object>& text = _lasting[message.Id];
        if (text)
            return;
        text = &Add("NonFadingText", message.Layer, message.Text);
        _staying.push_back(text);
        Stack();
    }

    void Hide(const std::string& id)
    {
        const auto found = _lasting.find(id);
        if (found == _lasting.end())
            return;
        if (found->second)
            found->second->Destroy();
        _lasting.erase(found);
        Stack();
    }

    // Moves each plate down until it is clear of those before it: first the lasting ones, then the fading
    // ones.
    void Stack()
    {
        float ceiling = std::numeric_limits<float>::max();
        for (Texts* const texts : {&_staying, &_fading}) {
            std::erase_if(*texts, [](const auto& text) { return !text || text->IsDestroyed(); });
            for (const auto& text : *texts)
                ceiling = PutBelow(engine::Rect::Of(*text), ceiling) - kGap;
        }
    }

    // Returns the height on the canvas at which the text's plate then ends.
    static float PutBelow(engine::Rect& text, float ceiling)
    {
        engine::Canvas& canvas = text.Canvas()->Outermost();
        text.SetPosition({0, 0});
        canvas.UpdateLayout();
        const engine::Rect& plate = engine::Rect::Of(*text.GetObject().Children().front());
        const float ownTop = canvas.FromScreen(plate.ToScreen({0, 1})).y, top = std::min(ownTop, ceiling);
        text.SetPosition({0, top - ownTop});
        return top - plate.Size().y;
    }

    engine::Object& Add(const std::string& type, FadingTextSortLayer layer, const std::string& text)
    {
        const auto prefab = engine::Prefab::Load("Prefabs/UI/FadingText/" + type);
        if (!prefab)
            throw engine::Error("Could not find prefab for fading text '" + type + "'");
        engine::Object& object = engine::Instantiate(
            *prefab, layer == FadingTextSortLayer::Overlay ? *_overlayContainer : *_container);
        object.GetBelow<engine::Label>()->SetText(text);
        return object;
    }

    engine::Handle<engine::Object> _container, _overlayContainer;
    std::map<std::string, engine::Handle<engine::Object>> _lasting; // by id
    Texts _fading, _staying; // in the order in which they came
};

const engine::Table FadingTextWidget::kTable =
    engine::Describe<FadingTextWidget, ViewModelBehavior>("FadingTextWidget",
        {
            {"Container", &FadingTextWidget::_container},
            {"OverlayContainer", &FadingTextWidget::_overlayContainer},
        });

}
}
