/*
 * Shows the advisor's steps over the match. An ActivateTutorialUiStepMessage sets the step and its
 * sub-step, and AdvanceSubStep then shows one text per call, driven on by clicks and keys, until
 * EndMainStep reports the end to the bus. The highlight stored by Toggle decides in LateUpdate
 * which holes the shade gets and where the clickable rects lie. Keys and placing depend on
 * _lesson, which is set when a tutorial game starts and cleared when the match UI is hidden.
 */
#include "core/Localization.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Painter.h"
#include "engine/input/Input.h"
#include "engine/scene/Runtime.h"
#include "feedback/hints/HintMessages.h"
#include "feedback/popups/PopupManager.h"
#include "feedback/sound/Sounds.h"
#include "match/pictures/FigureOnScreen.h"
#include "match/pieces/PlayerDataProvider.h"
#include "match_flow/GameManager.h"
#include "match_flow/tutorial/TutorialMessages.h"
#include "match_flow/tutorial/TutorialPositions.h"
#include "ui/ViewModelBehavior.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <glm/common.hpp>

#include <algorithm>
#include <set>
#include <utility>

namespace match_flow {
namespace {

using namespace TutorialPositions;
using engine::Box;

// All in canvas units.
constexpr float kPinHeight = 88, kPinRadius = 36;
constexpr float kAroundGo = 6;
// The least distance from the panel to the edge of the canvas, as long as the panel fits.
constexpr float kScreenMargin = 16;

// Returns the box stretched just far enough to hold the point: {0, 0, 10, 10} with (12, 5) gives
// {0, 0, 12, 10}. A point inside changes nothing.
Box Including(const Box& box, const glm::vec2& point)
{
    return {std::min(box.Left, point.x), std::min(box.Bottom, point.y), std::max(box.Right, point.x),
        std::max(box.Top, point.y)};
}

// Darkens its area, but for some holes.
class ShadeWithHoles final : public engine::Graphic {
public:
    // Called in each frame, so a redraw is asked for only when the holes differ from the last
    // ones.
    void SetHoles(const std::vector<Box>& holes)
    {
        if (std::exchange(_holes, holes) != holes)
            MarkForRedraw();
    }

    static const engine::Table kTable;

private:
    // The edges of the holes cut the area into cells, each of which lies in a hole or outside of all.
    void Draw(engine::Painter& painter, const Box& area) override
    {
        // The sets sort the edges and drop equal ones. One hole in the middle of the area gives
        // four edges on each axis, hence nine cells, of which eight are filled.
        std::set<float> xs{area.Left, area.Right}, ys{area.Bottom, area.Top};
        for (const Box& hole : _holes) {
            xs.insert({hole.Left, hole.Right});
            ys.insert({hole.Bottom, hole.Top});
        }
        for (auto x = xs.begin(); std::next(x) != xs.end(); ++x) {
            for (auto y = ys.begin(); std::next(y) != ys.end(); ++y) {
                const Box cell{*x, *y, *std::next(x), *std::next(y)};
                // No edge of a hole runs through a cell, so its middle speaks for the whole cell.
                if (std::ranges::none_of(
                        _holes, [&](const Box& hole) { return hole.Contains(cell.Middle()); }))
                    painter.Fill(cell, Shade());
            }
        }
    }

    std::vector<Box> _holes;
};

const engine::Table ShadeWithHoles::kTable =
    engine::Describe<ShadeWithHoles, engine::Graphic>("ShadeWithHoles");

// The advisor's side of the lesson: his words, the shade with its highlights, and the hand at Go. It lives in
// the start scene, and does nothing while no lesson runs.
class TutorialUI final : public ui::ViewModelBehavior {
public:
    void OnClick()
    {
        feedback::Sounds::PlaySound(feedback::Sounds::BUTTON);
        AdvanceSubStep();
    }

    // Go can be pressed through its highlight.
    void OnClickRect1()
    {
        // The first rect also lies over footballers, and there a press is an ordinary click.
        if (_highlight != Highlight::GoButton)
            return OnClick();
        // The step is finished before the button is submitted: the counter is now past the last
        // text of Go, so this call hides the hint and publishes the end.
        AdvanceSubStep();
        _goButton->OnSubmit();
    }

    static const engine::Table kTable;

private:
    enum class Highlight { Nothing, OwnPair, Opponents, GoButton };

    void Init() override
    {
        ViewModelBehavior::Init();
        AddSubscribtionForCleanup(
            engine::Runtime::Current().OnPhase(engine::Phase::Input, [this] { TakeKeys(); }));
        On<match::GameStartingMessage>([this](auto&) {
            const engine::Ref<match::Game> game = _gameManager->GetCurrentGame();
            // Any other game leaves this null, which turns off the keys and the placing below.
            _lesson = game && game->IsTutorial() ? game.Get() : nullptr;
        });
        On<ActivateTutorialUiStepMessage>([this](auto& message) {
            // A request for the step that is already running is ignored, so its texts do not start
            // again. Once a step has ended the field is None, and the same step can be asked for
            // anew.
            if (std::exchange(_currentMainStep, message.Step) == message.Step)
                return;
            _currentSubStep = message.SubStep;
            AdvanceSubStep();
        });
        On<ShowTutorialGoButtonHandMessage>([this](auto& message) { _goHand->SetActive(message.Show); });
        On<match::TurnStartedEndedMessage>([this](auto& message) {
            if (_lesson && !message.Started)
                FallSilent();
        });
        On<match::ToggleGameUIMessage>([this](auto& message) {
            // The exchange clears the lesson and tells whether there was one, so hiding the UI of
            // an ordinary match changes nothing here.
            if (message.Visible || !std::exchange(_lesson, nullptr))
                return;
            FallSilent();
            // This lasts because LateUpdate no longer places the panel once _lesson is null.
            _advisorRoot->SetPosition({0, 0});
        });
    }

    // Shows the next text of the running step, or ends the step. Introduction, begun at sub-step
    // 0, explains 1_1 and 1_2 on two calls, and the third asks 1_3, which ends it.
    void AdvanceSubStep()
    {
        // The counter moves on before anything is published, so a listener that starts another
        // step from within this call does not have its sub-step overwritten.
        const int subStep = _currentSubStep++;
        switch (_currentMainStep) {
        case TutorialStep::None:
            return;
        case TutorialStep::Introduction:
            if (subStep == 0)
                return Explain("tutorial_advisor_text_1_1", Highlight::OwnPair);
            if (subStep == 1)
                return Explain("tutorial_advisor_text_1_2", Highlight::Opponents);
            return Ask("tutorial_advisor_text_1_3");
        case TutorialStep::Pass:
            return Ask("tutorial_advisor_text_2_1");
        case TutorialStep::Go:
            if (subStep == 0)
                return Explain("tutorial_advisor_text_3_1", Highlight::Nothing);
            if (subStep == 1)
                return Explain("tutorial_advisor_text_3_2", Highlight::GoButton);
            break;
        case TutorialStep::Shot:
            return Ask("tutorial_advisor_text_4_1");
        case TutorialStep::Goal:
            if (subStep == 0)
                return Explain("tutorial_advisor_text_5_1", Highlight::Nothing);
            break;
        }
        // Only Go and Goal get here, on the press after their last text. Steps that finish with
        // Ask have returned above, and their hint stays up.
        _bus->Publish(feedback::HideHintMessage{this, HINT_TYPE});
        EndMainStep();
    }

    // These words wait for a press, above the shade.
    void Explain(const char* key, Highlight highlight)
    {
        Toggle(true, highlight);
        Say(key);
    }

    // These words end the step, and stay while the player plans.
    void Ask(const char* key)
    {
        // The words go out before the end is reported, so that a step started in answer to it can
        // replace them.
        Say(key);
        EndMainStep();
    }

    void Say(const char* key)
    {
        _bus->Publish(feedback::ShowHintMessage{this, {HINT_TYPE, core::Loca::Get(key)}});
    }

    void EndMainStep()
    {
        Toggle(false, Highlight::Nothing);
        // The exchange empties the field before the message goes out and still hands over the step
        // that ended. Clearing it afterwards could wipe out a step that a listener has just begun.
        _bus->Publish(
            TutorialUiDeactivatedMessage{this, std::exchange(_currentMainStep, TutorialStep::None)});
    }

    // Drops the running step without telling the lesson, which has gone on by itself.
    void FallSilent()
    {
        _currentMainStep = TutorialStep::None;
        Toggle(false, Highlight::Nothing);
        // PassHand hints are not shown by this class, but they are taken down together with its
        // own.
        for (const char* const type : {HINT_TYPE, "PassHand"})
            _bus->Publish(feedback::HideHintMessage{this, type});
    }

    // Keeps the shade, the prompt and the rects in line with the highlight. The active rects must
    // match the number of boxes that Holes returns: none for Nothing, two for Opponents and one
    // otherwise.
    void Toggle(bool on, Highlight highlight)
    {
        _highlight = highlight;
        _overlay->GetObject().SetActive(on);
        _overlayButton->SetActive(on);
        _prompt->SetActive(highlight != Highlight::GoButton);
        _transparentRect1->GetObject().SetActive(highlight != Highlight::Nothing);
        _transparentRect2->GetObject().SetActive(highlight == Highlight::Opponents);
    }

    // Return and Space go on. Escape is the match screen's, and does nothing until that is shown.
    void TakeKeys()
    {
        // While a notification is active, the keys stay in the list for others.
        if (!_lesson || _popupManager->GetActiveNotification())
            return;
        bool isConfirmed = false;
        // Confirming keys are removed even when they are mere repeats, but only a fresh press
        // counts. Holding Space therefore moves on by one text and not by one in each frame.
        std::erase_if(engine::Input::Current().Keys, [&](const engine::KeyPress& press) {
            const bool confirms = press.Key == engine::Key::Return || press.Key == engine::Key::Space;
            isConfirmed = isConfirmed || (confirms && !press.Repeated);
            return confirms || (press.Key == engine::Key::Back && _lesson->CurrentTurn() == 0);
        });
        if (!isConfirmed)
            return;
        // Between the steps the keys press Go directly. During a step they act like a click on the
        // first rect, which also submits Go when that is highlighted.
        if (_currentMainStep == TutorialStep::None)
            _goButton->OnSubmit();
        else
            OnClickRect1();
    }

    // Everything is placed in each frame, so that it follows the view and the size of the window.
    void LateUpdate(float) override
    {
        if (!_lesson)
            return;
        const std::vector<Box> holes = Holes();
        _overlay->SetHoles(holes);
        // The order of the holes picks the rect: the first box goes to the first rect, the second
        // to the other.
        for (size_t i = 0; i < holes.size(); ++i)
            ModifyRect(i == 0 ? *_transparentRect1 : *_transparentRect2, holes[i]);
        PlaceAdvisor();
    }

    std::vector<Box> Holes() const
    {
        const match::Footballers& own = _lesson->GetEntitesForTeam(_lesson->UserTeam());
        const match::Footballers& others = _lesson->GetEntitesForTeam(_lesson->OpponentTeam());
        // One box spans both. From their first places, {35, 40} and {41, 43}, it covers the grass
        // from {31, 38} to {43, 45}, before the figures are added. BoxAround expects the
        // footballer with the smaller coordinates first.
        if (_highlight == Highlight::OwnPair)
            return {BoxAround(*own[1], *own[2])};
        // Each opponent gets a box of his own, so the grass between the two stays dark.
        if (_highlight == Highlight::Opponents)
            return {BoxAround(*others[1], *others[1]), BoxAround(*others[2], *others[2])};
        // Without holes the shade fills its whole area.
        if (_highlight == Highlight::Nothing)
            return {};
        const glm::vec2 corner = FromScreen(_goButton->Rect().ToScreen({0, 0}));
        return {Box::At(corner, _goButton->Rect().Size()).Grown(kAroundGo)};
    }

    // Returns the grass from one footballer to the other, with their whole figures and the ball above them.
    Box BoxAround(const match::BasePlayerDataProvider& first, const match::BasePlayerDataProvider& last) const
    {
        // The box starts as a single point and only grows, so it does not matter which way round
        // the camera shows the two corners of the grass.
        Box box =
            Including(Box::At(WorldToScreenPos(first.Position() - CameraUpperLeftCornerTolerance), {0, 0}),
                WorldToScreenPos(last.Position() + CameraLowerRightCornerTolerance));
        for (const auto* const footballer : {&first, &last}) {
            const Box figure = match::FigureOnScreen(*footballer);
            // Two opposite corners are enough to take in the whole figure, since Including sorts
            // out the smaller and larger values.
            box = Including(box, FromScreen(figure.Corner()));
            box = Including(box, FromScreen(figure.Corner() + figure.Size()));
            if (!footballer->HoldsBall())
                continue;
            // The ball's pin stands on the middle of the figure's upper edge: the box must reach
            // 88 units above it and 36 to either side.
            const glm::vec2 crown = FromScreen({figure.Middle().x, figure.Corner().y});
            for (const float side : {-kPinRadius, kPinRadius})
                box = Including(box, crown + glm::vec2(side, kPinHeight));
        }
        return box;
    }

    // These two return places from the middle of the canvas.
    glm::vec2 FromScreen(const glm::vec2& pixels) const
    {
        return engine::Rect::Of(GetObject()).FromScreen(pixels);
    }
    glm::vec2 WorldToScreenPos(FixedVector2 place) const
    {
        return FromScreen(ui::WorldGUIUtils::MainCamera().WorldToScreen(match::ToWorld(place)));
    }

    // Writes only what has changed, because it runs in each frame, mostly with the same box.
    static void ModifyRect(engine::Rect& rect, const Box& box)
    {
        if (rect.Position() != box.Middle())
            rect.SetPosition(box.Middle());
        if (rect.AskedSize() != box.Size())
            rect.SetSize(box.Size());
    }

    // His panel clings to the lower left corner, and is moved from there.
    void PlaceAdvisor()
    {
        // The second place is used for all shaded texts except the one about the own pair. Without
        // the shade, while the player plans, the panel is at the first.
        const bool isAside = _overlayButton->IsActiveSelf() && _highlight != Highlight::OwnPair;
        // Half of the space that the panel leaves free, which is how far its middle can move from
        // the canvas's middle before it touches an edge.
        const glm::vec2 room = (engine::Rect::Of(GetObject()).Size() - _advisorRoot->Size()) / 2.0f;
        // If the panel is larger than the canvas, the limit is 0 and the panel is centred; a
        // negative one would turn the bounds of the clamp around.
        const glm::vec2 most = glm::max(room - kScreenMargin, 0.0f);
        const glm::vec2 middle = glm::clamp(isAside ? AdvisorPosition2 : AdvisorPosition1, -most, most);
        // Turns a place measured from the middle into one from the corner. With a canvas 1000 wide
        // and a panel of 400, room is 300 and most is 284, so -290 becomes -284 and the panel ends
        // up 16 from the left edge, from which its own margin is taken off.
        const glm::vec2 position =
            middle + room - glm::vec2(_advisorRoot->Margin().Left, _advisorRoot->Margin().Bottom);
        if (_advisorRoot->Position() != position)
            _advisorRoot->SetPosition(position);
    }

    engine::Handle<engine::Rect> _transparentRect1, _transparentRect2, _advisorRoot;
    engine::Handle<engine::Button> _goButton;
    engine::Handle<ShadeWithHoles> _overlay;
    engine::Handle<engine::Object> _overlayButton, _prompt, _goHand;
    engine::Handle<feedback::PopupManager> _popupManager;

    core::EnsuredService<IGameManager> _gameManager;
    engine::Handle<match::Game> _lesson; // from its start to its clean-up
    TutorialStep _currentMainStep = TutorialStep::None;
    // The sub-step that the next call of AdvanceSubStep will show.
    int _currentSubStep = 0;
    Highlight _highlight = Highlight::Nothing;
};

const engine::Table TutorialUI::kTable = engine::Describe<TutorialUI, ui::ViewModelBehavior>("TutorialUI",
    {
        {"TransparentRect1", &TutorialUI::_transparentRect1},
        {"TransparentRect2", &TutorialUI::_transparentRect2},
        {"AdvisorRoot", &TutorialUI::_advisorRoot},
        {"GoButton", &TutorialUI::_goButton},
        {"Overlay", &TutorialUI::_overlay},
        {"OverlayButton", &TutorialUI::_overlayButton},
        {"Prompt", &TutorialUI::_prompt},
        {"GoHand", &TutorialUI::_goHand},
        {"PopupManager", &TutorialUI::_popupManager},
    },
    {{"OnClick", &TutorialUI::OnClick}, {"OnClickRect1", &TutorialUI::OnClickRect1}});

}
}
