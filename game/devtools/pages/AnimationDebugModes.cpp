/*
 * Provides two debug pages on animation, one for animators and one for the animation modules of
 * agents and objects. Their common base keeps a list of handles and the index of the chosen one,
 * handles buttons and controller, and marks the choice in the world; the derived pages say what to
 * list, which object belongs to a thing and what to print about it. The list is taken when the
 * page is shown and again on drawing while nothing in it is alive. In between, things may go, so
 * the choice is checked at every use.
 */
#include "devtools/view/AbstractDebugMode.h"
#include "engine/input/Controllers.h"
#include "engine/movement/Animator.h"
#include "engine/overlay/Marks.h"
#include "park/agents/AnimationModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

// A page about one of the things of a kind that were there when it was shown, or came first. It marks the
// chosen one in the world; buttons 2 and 3 of a controller choose another.
template <class T>
class ChoosingDebugMode : public AbstractDebugMode {
protected:
    using AbstractDebugMode::AbstractDebugMode;

    virtual std::vector<engine::Handle<T>> FindAll() const = 0;
    // Used for the name in the heading and for the mark in the world, both of which cope with
    // none.
    virtual engine::Handle<engine::Object> ObjectOf(const T& thing) const = 0; // It may have none.
    // Called while drawing, for a chosen thing that has just been checked.
    virtual void Print(T& thing) = 0;

private:
    void Show() override
    {
        AbstractDebugMode::Show();
        _things = FindAll();
        // The old index may lie beyond the end of the new list.
        _chosen = 0;
    }

    void Update() override
    {
        // Down steps forward like the ">" button, and up steps back like "<".
        if (engine::Controllers::Current().WentDownButton(kDown))
            Turn(1);
        if (engine::Controllers::Current().WentDownButton(kUp))
            Turn(-1);
    }

    void Turn(int step)
    {
        // Adding the count keeps the sum from going below zero: of three things, -1 leads from 0
        // to 2, and +1 leads from 2 to 0. An empty list is left alone, as there would be a
        // division by zero.
        if (const int count = static_cast<int>(_things.size()); count > 0)
            _chosen = (_chosen + count + step) % count;
    }

    // Null for an empty list, so callers must check it.
    T* Chosen() const { return _things.empty() ? nullptr : _things[static_cast<size_t>(_chosen)].Get(); }
    engine::Handle<engine::Object> ChosenObject() const { return Chosen() ? ObjectOf(*Chosen()) : nullptr; }

    void PrintScrollViewContent() override
    {
        // This also holds for an empty list. Calling Show searches anew at each drawing, so the
        // page fills by itself once something appears. While one thing is still alive the list
        // stays as it is, gaps included.
        if (std::ranges::none_of(_things, &engine::Handle<T>::IsAlive)) {
            overlay::Label("Nothing here is animated yet. A match has such things, and so have the grounds.");
            Show();
            return;
        }
        {
            // The row lasts until the end of this block, so that what Print writes goes below it.
            const overlay::Row row;
            if (overlay::Button("<", BUTTON_STYLE, BUTTON_STYLE.Height))
                Turn(-1);
            // A thing without an object shows dashes, and the buttons still lead past it.
            overlay::Label(ChosenObject() ? ChosenObject()->Name : "---", LABEL_STYLE);
            overlay::FlexibleSpace();
            if (overlay::Button(">", BUTTON_STYLE, BUTTON_STYLE.Height))
                Turn(1);
        }
        if (Chosen())
            Print(*Chosen());
    }

    void DrawGizmos() override
    {
        if (const engine::Handle<engine::Object> object = ChosenObject()) {
            engine::marks::SetColour(colours::kWhite);
            engine::marks::WireBall(object->Transform().Position(), 0.5f);
        }
    }

    std::vector<engine::Handle<T>> _things;
    int _chosen = 0;
};

// Shows which clips an animator mixes.
class AnimatorDebugMode final : public ChoosingDebugMode<engine::Animator> {
public:
    AnimatorDebugMode()
        : ChoosingDebugMode("Animator", "Allows you to debug animators", 100)
    {
    }

private:
    std::vector<engine::Handle<engine::Animator>> FindAll() const override
    {
        // Covers the animators below the root at this moment; those made later are found at the
        // next search.
        const auto animators = engine::Runtime::Current().Root().GetAllBelow<engine::Animator>();
        return {animators.begin(), animators.end()};
    }

    engine::Handle<engine::Object> ObjectOf(const engine::Animator& animator) const override
    {
        return &animator.GetObject();
    }

    void Print(engine::Animator& animator) override
    {
        // The sum is printed below the clips, so that weights which do not add up as expected
        // stand out.
        float total = 0;
        for (const engine::Animator::Part& part : animator.CurrentClips()) {
            overlay::Label(fmt::format("{}: {:.3g}", part.Clip->Name, part.Weight), LABEL_STYLE);
            total += part.Weight;
        }
        overlay::Label(fmt::format("total weight: {:.3g}", total));
    }
};

// Lists the visual states and the animations of an agent or object, and plays them.
class AutoAnimationDebugMode final : public ChoosingDebugMode<park::AnimationModule> {
public:
    AutoAnimationDebugMode()
        : ChoosingDebugMode("AutoAnimation", "Allows you to play animations and set states", 100)
    {
    }

private:
    std::vector<engine::Handle<park::AnimationModule>> FindAll() const override
    {
        std::vector<engine::Handle<park::AnimationModule>> modules;
        for (engine::Living* const living : engine::HandleBase::All()) {
            // The search goes through all living things of the engine, hence the cast. Modules
            // without an owner are left out, as they have no model to name or mark.
            if (auto* const module = dynamic_cast<park::AnimationModule*>(living); module && module->Owner())
                modules.emplace_back(module);
        }
        // Sorting by id gives the list a settled order, whatever the order in which the things
        // were found.
        std::ranges::sort(modules, {}, [](const auto& module) { return module->GetInstanceId(); });
        return modules;
    }

    engine::Handle<engine::Object> ObjectOf(const park::AnimationModule& module) const override
    {
        // Asked again although FindAll did, because the owner may have gone since.
        return module.Owner() ? park_view::ModelOf(*module.Owner()) : nullptr;
    }

    void Print(park::AnimationModule& module) override
    {
        animation::AutoAnimationController& controller = module.AAC();
        // Both calls want a callback for their result, which this page has no use for.
        const auto ignore = [](animation::AnimationResult) {};
        // Taken once before the entries are drawn, so a click shows in the highlighting at the
        // next drawing.
        const animation::AutoAnimationDebugInfo info = controller.DebugInfo();
        for (const animation::AutoAnimationStateItem& state : info.States) {
            if (Entry(state.Name, 14, FontStyle::Bold, state.Name == info.CurrentStateName))
                controller.SetVisualState(state.Name, ignore, animation::Transition::Play);
            for (const animation::AutoAnimationAnimConfig* const played : state.Animations) {
                // States are matched by name but animations by address, so of two animations with
                // the same name just the current one is yellow.
                if (Entry(played->Name, 12, FontStyle::Normal, played == info.CurrentAnimation))
                    controller.PlayAnimation(played->Name, ignore, animation::Begin::InTurn);
            }
        }
    }

    // Draws a line of the list as a button, yellow if it is current, and returns whether it was
    // pressed.
    static bool Entry(const std::string& name, int size, FontStyle style, bool isCurrent)
    {
        const FontColor colour = isCurrent ? FontColor::Yellow : FontColor::Normal;
        return overlay::Button(
            name, CreateFontStyle(size, style, colour, overlay::Align::Left), overlay::kWholeWidth);
    }
};

// The page classes are hidden in an unnamed namespace, so it is through these constants that the
// rest of the program gets at them.
const RegisteredPage<AnimatorDebugMode> kAnimatorPage(PagePlace::Animator);
const RegisteredPage<AutoAnimationDebugMode> kAutoAnimationPage(PagePlace::AutoAnimation);

}
}
