/*
 * Drives screens and widgets through a whole life in a test scene: showing, hiding, clicking,
 * fading and filling lists. Tests add objects from prefab text, then act on them by calls or by
 * messages on the shared bus, let frames pass and read labels, images or counters. The small
 * components defined here are registered through their tables, so that the prefab text can name
 * them. The number of frames matters, since late set-up, timers and fades wait for it.
 */
#include "core/Initializer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/Toggle.h"
#include "engine/input/Input.h"
#include "support/Container.h"
#include "support/Program.h"
#include "support/Sounds.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/ViewModelBehavior.h"
#include "ui/lists/PagedListProvider.h"
#include "ui/over_world/ScreenFader.h"
#include "ui/text/FadingText.h"
#include "ui/text/LocalizedLabel.h"
#include "ui/text/SelfTypingText.h"
#include "ui/widgets/ButtonWithGraphic.h"
#include "ui/widgets/ProgressBar.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

// Notes what happens to it.
class ScreensTestView final : public ViewModelBehavior {
public:
    std::string Notes;
    int Heard = 0;

    using ViewModelBehavior::StartTimer;

    static const engine::Table kTable;

private:
    void OnAwake() override { Notes += "awake "; }
    void Init() override
    {
        Notes += "init ";
        On<LoadingScreenHiddenMessage>([this](auto&) { ++Heard; });
    }
    void LateInit() override { Notes += "late "; }
    void DeInit() override { Notes += "gone "; }
    void OnTimerTick() override { Notes += "tick "; }
};
const engine::Table ScreensTestView::kTable =
    engine::Describe<ScreensTestView, ViewModelBehavior>("ScreensTestView");

// The members are built before the constructor body runs, so the sound manager can be registered
// there and the bus fetched from the finished container. Sounds is declared before Services and so
// outlives the container that refers to it.
struct Screens : testing::Test {
    Screens()
    {
        Services.RegisterInstance<feedback::ISoundManager>(Sounds);
        Bus = Services.GetService<core::IMessageBus>();
    }

    test::Program Program;
    test::HeardSounds Sounds;
    test::Container Services;
    core::Service<core::IMessageBus> Bus;
};

TEST_F(Screens, LiveFromShowingToHiding)
{
    engine::Object& object = Program.Add("View + ScreensTestView");
    ScreensTestView& view = *object.Get<ScreensTestView>();
    Program.Frames(3);
    // Three frames are enough for Init but not for LateInit, and hiding now cancels the late step:
    // 20 more frames add no "late".
    object.SetActive(false); // before it was laid out
    Program.Frames(20);
    EXPECT_EQ(view.Notes, "awake init gone ");
    // Init subscribed the view, yet hiding has ended that subscription, so this message goes
    // unheard.
    Bus->Publish(LoadingScreenHiddenMessage{this});
    EXPECT_EQ(view.Heard, 0);

    view.Notes.clear();
    object.SetActive(true);
    // Showing again runs Init at once, before a frame has passed, so the view hears this. OnAwake
    // is not repeated.
    Bus->Publish(LoadingScreenHiddenMessage{this});
    EXPECT_EQ(view.Heard, 1);
    Program.Frames(10);
    EXPECT_EQ(view.Notes, "init late ");

    view.Notes.clear();
    view.StartTimer(2);
    // Two ticks have come by the end of these frames. The 101 frames after hiding must add none,
    // so "gone" stays the last note.
    Program.Frames(101);
    object.SetActive(false);
    Program.Frames(101);
    EXPECT_EQ(view.Notes, "tick tick gone ");
}

TEST_F(Screens, ButtonsSoundAlsoWhenTheyAreOff)
{
    engine::Object& object = Program.Add(R"(
Button < styles/Button
)");
    ButtonWithGraphic& button = *object.Get<ButtonWithGraphic>();
    int clicks = 0, inactiveClicks = 0;
    const engine::Subscription tokens[] = {
        button.OnClick.Subscribe([&] { ++clicks; }),
        button.OnInactiveClick.Subscribe([&] { ++inactiveClicks; }),
    };
    // Sends the three events of a real click in their order. The expected sounds show one for the
    // whole click, not one for each event.
    const auto click = [&] {
        engine::PointerEvent event;
        button.OnPointerDown(event);
        button.OnPointerUp(event);
        button.OnPointerClick(event);
    };
    click();
    EXPECT_EQ(clicks, 1);
    // From here a click raises OnInactiveClick in place of OnClick and plays the failure sound, so
    // clicks stays at 1.
    button.SetInteractable(false);
    click();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(inactiveClicks, 1);
    EXPECT_EQ(Sounds.Played, (std::vector<std::string>{"button", "click_fail"}));
}

TEST_F(Screens, AToggleThatCannotBeUsedPalesItsIcon)
{
    const engine::Object& object = Program.Add(R"(
Toggle + Image + StandardToggle Icon=Icon IsInteractable=false
    Icon + Image Colour=#FF0000
)");
    const engine::Image& icon = *object.FindChild("Icon")->Get<engine::Image>();
    // The toggle starts out unusable, so its icon is pale without a change of state. The red of
    // the prefab must be remembered, as it comes back in full once the toggle can be used.
    EXPECT_EQ(icon.Colour(), (engine::Colour{0.5f, 0.5f, 0.5f, 0.5f}));
    object.Get<engine::Toggle>()->SetInteractable(true);
    EXPECT_EQ(icon.Colour(), (engine::Colour{1, 0, 0, 1}));
}

// The dot makes the fader use the image on its own object, and the path ../Fader leads from
// Loading to its sibling. The screen itself comes from the prefab after the < sign.
constexpr std::string_view kLoadingScene = R"(
Scene
    UI + Canvas
        Fader + Image + ScreenFader FadeImg=.
        Loading < Prefabs/UI/LoadingScreen + LoadingScreen ScreenFader=../Fader
)";

TEST_F(Screens, LoadingScreenGoesOnceWhenAllIsReady)
{
    const engine::Object& scene = Program.Add(kLoadingScene);
    const engine::Object& screen = *scene.FindChild("UI/Loading");
    int hidden = 0;
    const auto token = Bus->Subscribe<LoadingScreenHiddenMessage>([&](auto&) { ++hidden; });
    EXPECT_FALSE(screen.IsActive());
    for (int round = 1; round <= 2; ++round) {
        SCOPED_TRACE(round);
        Bus->Publish(ShowLoadingScreenMessage{this});
        // Asking to hide is not enough: the screen stays through 60 frames, because the message
        // that all is initialised has not come yet.
        Bus->Publish(HideLoadingScreenMessage{this});
        Program.Frames(60);
        EXPECT_TRUE(screen.IsActive());
        EXPECT_EQ(hidden, round - 1);
        // Now both conditions are met, and the hidden message goes out within this call. The
        // screen object may take longer, so it is looked at after another 60 frames.
        Bus->Publish(core::AllInitializedMessage{this});
        EXPECT_EQ(hidden, round);
        // A repeated request must not announce the hiding twice: hidden stays at 1 in the first
        // round and at 2 in the second.
        Bus->Publish(HideLoadingScreenMessage{this}); // a late one
        Program.Frames(60);
        EXPECT_FALSE(screen.IsActive());
        EXPECT_EQ(hidden, round);
        // Ends the round as a shutdown would. In the next one the screen again has to wait for
        // both messages.
        Bus->Publish(core::DeInitializeApplicationMessage{this});
    }
}

// A game that starts on a small screen may be maximised before it is ready.
TEST_F(Screens, LoadingScreenCoversAWindowThatGrows)
{
    const engine::Object& scene = Program.Add(kLoadingScene);
    Bus->Publish(ShowLoadingScreenMessage{this});
    Program.Frames(2);
    // This is a reference to the current screen's own size, so the exchange resizes it for the
    // whole program. The old size is put back at the end, which is reached even after a failed
    // check, since EXPECT does not leave the test.
    glm::vec2& screen = engine::Screen::Current().Size;
    const glm::vec2 before = std::exchange(screen, {2560, 1080});
    Program.Frames(2);
    const std::pair<std::string, float> corners[] = {{"LeftArea", 0}, {"RightArea", screen.x}};
    for (const auto& [half, x] : corners) {
        const engine::Rect& area = *scene.FindChild("UI/Loading/" + half)->Get<engine::Rect>();
        // The top corner of the window is turned into the area's own coordinates and must lie
        // within it. Growing the area by 1 forgives rounding at the edge.
        EXPECT_TRUE(area.Area().Grown(1).Contains(area.FromScreen({x, 0}))) << half;
    }
    screen = before;
}

class ScreensTestWaiter final : public engine::Component {
public:
    // The handle is taken by value because a coroutine keeps its own copy of such a parameter
    // across the wait. IsDone tells that the awaited fade has returned, whether it was completed
    // or cut short.
    engine::Routine WaitFor(engine::Handle<ScreenFader> fader)
    {
        co_await fader->FadeToColorRoutine({1, 0, 0, 1});
        IsDone = true;
    }
    bool IsDone = false;

    static const engine::Table kTable;
};
const engine::Table ScreensTestWaiter::kTable =
    engine::Describe<ScreensTestWaiter, engine::Component>("ScreensTestWaiter");

TEST_F(Screens, ANewFadeEndsTheOneBefore)
{
    const engine::Object& scene = Program.Add(R"(
UI + Canvas
    Fader + Image Colour=#000000 + ScreenFader FadeImg=. + ScreensTestWaiter
)");
    const engine::Handle fader = scene.GetBelow<ScreenFader>();
    ScreensTestWaiter& waiter = *scene.GetBelow<ScreensTestWaiter>();
    waiter.StartRoutine(waiter.WaitFor(fader));
    Program.Frames(5, 0.05);
    EXPECT_FALSE(waiter.IsDone);
    // The first fade is still running after 5 frames of 0.05, or 0.25 in all. Starting another
    // must finish it for its waiter too, otherwise the routine would hang for good. Once the
    // picture is clear, its image is switched off.
    fader->FadeToClear();
    Program.Frames(2, 0.05);
    EXPECT_TRUE(waiter.IsDone);
    Program.Frames(60, 0.05);
    EXPECT_FALSE(fader->GetObject().Get<engine::Image>()->IsEnabled());
}

// Knows what it shows from the moment it is shown.
class ScreensTestLeague final : public ViewModelBehavior, public ILocaTokenProvider {
public:
    core::LocaTokens LocaTokens() const override { return {{"place", _place}}; }

    static const engine::Table kTable;

private:
    // The place is 0 until this runs. A label that asked for its tokens too early would therefore
    // show 0 and not 3.
    void Init() override { _place = 3; }

    int _place = 0;
};
const engine::Table ScreensTestLeague::kTable =
    engine::Describe<ScreensTestLeague, ViewModelBehavior>("ScreensTestLeague");

TEST_F(Screens, LabelsTakeTheirValuesFromTheShownScreen)
{
    struct Texts final : core::ILocalization {
        std::string GetString(std::string_view key, const core::LocaTokens& tokens) override
        {
            // Joins the key and the first token's value, so the label's text shows which tokens it
            // was given. At least one token is needed.
            return std::string(key) + " " + tokens.at(0).Value;
        }
        void GetStringLazyInit(std::function<void(const std::string&)> receive, std::string key,
            core::LocaTokens tokens) override
        {
            receive(GetString(key, tokens));
        }
        bool HasKey(std::string_view) const override { return true; }
        int CurrentSize() const override { return 1; }
    } texts;
    Services.RegisterInstance<core::ILocalization>(texts);
    const engine::Object& league = Program.Add(R"(
League + ScreensTestLeague
    Place + Label Text=league_place + LocalizedLabel tokenProvider=..
)");
    Program.Frames(1);
    EXPECT_EQ(league.GetBelow<engine::Label>()->Text(), "league_place 3");
}

TEST_F(Screens, ProgressBarsSayHowFarItIs)
{
    // The fill is (current - min) / (max - min): 10, 15, 20 gives 5 / 10 = 0.5. A range without
    // width gives 0 instead of a division by zero. Plain labels cut the fraction off, so 7.9 reads
    // 7, while percentages round halves to the even number: 12.5 reads 12 and 13.5 reads 14. The
    // fill itself is not rounded.
    const struct {
        const char* look;
        float min, current, max;
        const char* label;
        float filled;
    } cases[] = {
        {"", 0, 5, 0, "5/0", 0},
        {"", 0, 7.9f, 20, "7/20", 0.395f},
        {"", 5, 5, 5, "5/5", 0},
        {" ShowAsPercentage=true", 10, 15, 20, "50%", 0.5f},
        {" ShowAsPercentage=true", 0, 12.5f, 100, "12%", 0.125f},
        {" ShowAsPercentage=true", 0, 13.5f, 100, "14%", 0.135f},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.label);
        const engine::Object& object = Program.Add("Bar + ProgressBar Foreground=Fill FillType=FillImage"
            + std::string(c.look) + "\n    Fill + Image\n");
        ProgressBar& bar = *object.Get<ProgressBar>();
        // Set before the update, which works out both the label and the fill from it.
        bar.MinAmount = c.min;
        bar.UpdateCurrentAndMaxAmount(c.current, c.max);
        EXPECT_EQ(bar.ProgressLabel, c.label);
        EXPECT_FLOAT_EQ(object.FindChild("Fill")->Get<engine::Image>()->Filled(), c.filled);
    }
}

TEST_F(Screens, TypedPagesEndBetweenWords)
{
    // A page holds up to 10 characters before its dots. In "four five next" the last space within
    // them is at index 9, so the cut falls there and the space opens the next page. A word of 16
    // letters has no space to cut at and is split after 10.
    const struct {
        const char* text;
        std::vector<std::string> pages;
    } cases[] = {
        {"four five next", {"four five ...", " next"}},
        {"incomprehensible", {"incomprehe ...", "nsible"}},
        {"short", {"short"}},
        {"", {""}},
    };
    const engine::Object& object =
        Program.Add("Text + Label + SelfTypingText Paged=true CharactersPerPage=10");
    const engine::Label& label = *object.Get<engine::Label>();
    SelfTypingText& typing = *object.Get<SelfTypingText>();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        typing.SetFullText(c.text);
        // Typing starts with one visible character, and -1 stands for the whole text. Each page
        // thus takes two clicks, one to complete it and one to leave it. Leaving the last page
        // leads round to the first, which the check after the loop relies on.
        for (const std::string& page : c.pages) {
            EXPECT_EQ(label.Text(), page);
            if (page.empty())
                continue;
            EXPECT_EQ(label.VisibleCharacters(), 1);
            typing.OnClick(); // the rest of the page
            EXPECT_EQ(label.VisibleCharacters(), -1);
            typing.OnClick(); // the next one
        }
        EXPECT_EQ(label.Text(), c.pages.front());
    }
}

TEST_F(Screens, ListsUseTheirEntriesAgain)
{
    // Title has no label and must be passed over, while First is a ready entry that the list has
    // to fill. Entry is the inactive pattern for further ones.
    const engine::Object& object = Program.Add(R"(
List + Row + ListConfig LayoutGroup=. Prefab=Entry
    Title
    First + Label
    Entry inactive + Label
)");
    ListProvider<std::string, engine::Label> list(object.Get<ListConfig>());
    list.UpdateDelegate = [](engine::Label& entry, const std::string& text) { entry.SetText(text); };
    const auto texts = [&] {
        std::vector<std::string> shown;
        for (const engine::Label* label : object.GetAllBelow<engine::Label>())
            shown.push_back(label->Text());
        return shown;
    };
    list.UpdateData({"a", "b", "c"});
    EXPECT_EQ(texts(), (std::vector<std::string>{"a", "b", "c"}));
    // Going from three items to one leaves three labels in place, the spare ones blank.
    list.UpdateData({"d"});
    EXPECT_EQ(texts(), (std::vector<std::string>{"d", "", ""}));
    EXPECT_EQ(list.Components().front().Text(), "d");
}

TEST_F(Screens, TheLastPageOfAListResetsTheSlotsThatItLeavesEmpty)
{
    const engine::Object& object = Program.Add(R"(
List + PagedListConfig ItemsPerPage=3 Prefab=Slot LayoutGroup=Slots
    Slots
    Slot inactive + Label
)");
    // Pages count from 0, so four items at 3 a page make pages 0 and 1. The second holds "d" and
    // two empty slots, which go to ResetDelegate; without it they could still show "b" and "c".
    PagedListProvider<std::string, engine::Label> list(object.Get<PagedListConfig>());
    list.UpdateDelegate = [](engine::Label& slot, const std::string& text) { slot.SetText(text); };
    list.ResetDelegate = [](engine::Label& slot) { slot.SetText("-"); };
    list.UpdateData({"a", "b", "c", "d"});
    EXPECT_TRUE(list.HasNextPage());
    list.JumpToPage(1);
    EXPECT_FALSE(list.HasNextPage());
    std::string shown;
    for (const engine::Label* const slot : list.GetComponents())
        shown += slot->Text();
    EXPECT_EQ(shown, "d--");
}

TEST_F(Screens, TextsFadeOrStay)
{
    const engine::Object& scene = Program.Add(R"(
UI + Canvas + FadingTextWidget Container=Game OverlayContainer=Over
    Game
    Over
)");
    const auto countIn = [&](const char* layer) { return scene.FindChild(layer)->Children().size(); };
    // The two times add up to 2. The text is there after 95 frames and gone after 105, which fits
    // frames of 0.02. It names no layer and lands in Game.
    Bus->Publish(ShowFadingTextMessage{this, "OUT OF PLAY!", 1.5f, 0.5f});
    Bus->Publish(ShowNonFadingTextMessage{this, "away", "Connection lost", FadingTextSortLayer::Overlay});
    // The same key again: the text already shown counts for both messages, so Over holds one
    // child, which stays until that key is hidden.
    Bus->Publish(ShowNonFadingTextMessage{this, "away", "Connection lost", FadingTextSortLayer::Overlay});
    Program.Frames(95);
    EXPECT_EQ(countIn("Game"), 1U);
    Program.Frames(10);
    EXPECT_EQ(countIn("Game"), 0U);
    EXPECT_EQ(countIn("Over"), 1U);
    Bus->Publish(HideNonFadingTextMessage{this, "away"});
    Program.Frames(1);
    EXPECT_EQ(countIn("Over"), 0U);
}

}
}
