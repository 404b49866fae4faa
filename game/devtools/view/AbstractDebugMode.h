#pragma once

#include "engine/overlay/Overlay.h"

#include <glm/vec3.hpp>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace devtools {

namespace overlay = engine::overlay;

// The looks that all pages share.
inline constexpr overlay::Style BUTTON_STYLE{.FontSize = 20, .Height = 40, .Align = overlay::Align::Centre};
inline constexpr overlay::Style LABEL_STYLE{.FontSize = 20};

// The buttons of a game controller that drive the view.
enum ControllerButton {
    kActivate = 0,
    kDown = 2,
    kUp = 3,
    kPreviousPage = 4,
    kNextPage = 5,
    kToggleView = 9
};

// A page of the debug view. The view builds all pages before any service exists and owns them for the whole
// run, so a page looks for a service when it needs it, and says so when there is none.
class AbstractDebugMode {
public:
    enum class FontColor { Normal, Black, Yellow, Red };
    enum class FontStyle { Normal, Bold };

    virtual ~AbstractDebugMode() = default;

    const std::string Name, Description;
    const int Priority; // Lower ones come first.

    virtual bool BlockInput() const { return false; }
    virtual void Show() { _active = true; }
    virtual void Hide() { _active = false; }
    virtual void Update() { } // in each frame while the view is shown, whichever page it displays
    // The rest is called only while the page is displayed.
    virtual bool UseKey(const engine::KeyPress&) { return false; } // With true, the game does not hear it.
    virtual void DrawGizmos() { }
    virtual void PrintScrollViewContent() { }
    virtual void PrintStaticContent() { } // between the header and the part that scrolls

    static overlay::Style CreateFontStyle(
        int fontSize, FontStyle style, FontColor color, overlay::Align alignment);

protected:
    AbstractDebugMode(std::string name, std::string description, int priority);

    // Returns whether it was pressed. It is as wide as the page, and pale while it cannot be used.
    static bool WideButton(const std::string& text, bool isUsable = true);
    // Draws a row of a label and a text field. Returns whether the text has changed.
    static bool LabelledField(const std::string& label, std::string& text,
        const overlay::Style& style = overlay::Look::Current().Label, float width = overlay::kWholeWidth);

    static void DrawSquare(const glm::vec3& pos, float spacing, const engine::Colour& color);
    static void DrawArrow(const glm::vec3& pos, const glm::vec3& direction, const engine::Colour& color,
        float arrowHeadLength, float arrowHeadAngle);

    // Tints the backgrounds of what follows, until the colour is restored.
    void SetGuiBackgroundColor(const engine::Colour& color);
    void RestoreGuiBackgroundColor();
    static overlay::Style GetBackgroundStyle() { return {.Background = {0.5f, 0.5f, 0.5f, 0.5f}}; }

    bool _active = false; // The view is shown and displays this page.

private:
    std::optional<engine::Colour> _savedColor;
};

// Each page has a place of its own. Pages of equal priority stand in this order.
enum class PagePlace {
    Console,
    PathNetwork,
    Performance,
    Physics,
    Memory,
    Intro,
    User,
    RelayConnection,
    Loca,
    DailyTasks,
    Actions,
    Info,
    Team,
    Animator,
    AutoAnimation,
    Visitors,
    Ball,
    Game,
    Templates,
    Attribution,
    PlatformGames,
    Replays,
    PushNotifications
};

using PageFactory = std::unique_ptr<AbstractDebugMode> (*)();
void AddPage(PagePlace place, PageFactory make);
std::vector<std::unique_ptr<AbstractDebugMode>> MakeRegisteredPages(); // in the order of their places

// A constant of this type in a page's file makes the page known to the view:
//     const RegisteredPage<InfoDebugMode> kPage(PagePlace::Info);
template <class Page>
struct RegisteredPage {
    explicit RegisteredPage(PagePlace place)
    {
        AddPage(place, []() -> std::unique_ptr<AbstractDebugMode> { return std::make_unique<Page>(); });
    }
};

namespace colours {
inline constexpr engine::Colour kWhite{1, 1, 1}, kBlack{0, 0, 0}, kYellow{1, 0.92f, 0.02f},
    kRed{1, 0.35f, 0.33f}, kGreen{0.2f, 1, 0.3f}, kCyan{0, 1, 1};
}

inline const char* TrueOrFalse(bool value) { return value ? "True" : "False"; }

// Returns the whole number that the text is, or nothing.
std::optional<int> WholeNumberOf(const std::string& text);

}
