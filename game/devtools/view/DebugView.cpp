#include "devtools/view/DebugView.h"

#include "devtools/view/OptionsCollection.h"
#include "engine/base/Log.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/TextInput.h"
#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"

namespace devtools {
namespace {

constexpr size_t kTogglingFingers = 4;
constexpr float kHeaderButton = 50; // pixels

// Lists all other pages.
class IndexDebugMode final : public AbstractOptionsDebugMode {
public:
    explicit IndexDebugMode(DebugView& view)
        : AbstractOptionsDebugMode("Index", "", -1)
        , _view(&view)
    {
    }

    bool BlockInput() const override { return true; }

private:
    void FillOptions(OptionsCollection& options) override
    {
        for (const auto& mode : _view->Modes()) {
            if (mode.get() != this)
                options.AddOption(mode->Name, [this, &page = *mode] { _view->SetMode(page); });
        }
    }

    engine::Handle<DebugView> _view;
};

bool IsWritingInTheGame()
{
    const engine::Pointers* const pointers = engine::Pointers::Find();
    return pointers && pointers->Selected() && pointers->Selected()->Get<engine::TextInput>();
}

// Whatever a page does to the overlay's look, and wherever it throws, the next page finds things as they
// were.
void Print(const std::function<void()>& content)
{
    const overlay::Look before = overlay::Look::Current();
    engine::Guard(content);
    overlay::Look::Current() = before;
}

}

const engine::Table DebugView::kTable = engine::Describe<DebugView, engine::Component>("DebugView");

void DebugView::Created()
{
    if (Instance) {
        SetEnabled(false);
        Destroy();
        return;
    }
    Instance = this;
    _overlay.emplace([this] { Draw(); }, [this](auto& press) { return UseKey(press); });
    _controllers = engine::Controllers::Listen();
    CreateViews();
}

void DebugView::Destroyed()
{
    if (Instance == engine::Handle<DebugView>(this) && IsShown())
        ToggleEnable();
    _overlay.reset();
    _modes.clear();
}

void DebugView::CreateViews()
{
    _modes = MakeRegisteredPages();
    auto owned = std::make_unique<IndexDebugMode>(*this);
    IndexDebugMode& index = *owned;
    _modes.push_back(std::move(owned));
    std::ranges::stable_sort(_modes, {}, [](const auto& mode) { return mode->Priority; });
    index.RebuildOptions();
}

void DebugView::SetMode(const AbstractDebugMode& page)
{
    const auto found = std::ranges::find(_modes, &page, [](const auto& mode) { return mode.get(); });
    if (found == _modes.end())
        throw engine::ArgumentError("the page " + page.Name + " does not belong to the view");
    GoTo(static_cast<size_t>(found - _modes.begin()));
}

void DebugView::GoTo(size_t place)
{
    CurrentMode().Hide();
    _currentMode = place;
    if (IsShown())
        CurrentMode().Show();
}

void DebugView::ToggleEnable()
{
    _overlay->Show(!IsShown());
    if (IsShown())
        CurrentMode().Show();
    else
        CurrentMode().Hide();
}

void DebugView::Update(float)
{
    const engine::Input& input = engine::Input::Current();
    const engine::Controllers& controllers = engine::Controllers::Current();
    const bool hasFourFingers = input.Touches.size() >= kTogglingFingers;
    const bool isFourthFingerNew = !std::exchange(_hadFourFingers, hasFourFingers) && hasFourFingers;
    if (input.WentDownKey(engine::Key::F11) || controllers.WentDownButton(kToggleView) || isFourthFingerNew)
        ToggleEnable();
    if (!IsShown())
        return;

    for (const auto& mode : _modes)
        engine::Guard([&] { mode->Update(); });
    if (controllers.WentDownButton(kPreviousPage))
        PreviousMode();
    if (controllers.WentDownButton(kNextPage))
        NextMode();
    CurrentMode().DrawGizmos();
}

bool DebugView::UseKey(const engine::KeyPress& press)
{
    if (IsWritingInTheGame())
        return false;
    if (press.Key != engine::Key::Back)
        return CurrentMode().UseKey(press);
    ToggleEnable();
    return true;
}

void DebugView::Draw()
{
    const overlay::Area area({0, 0}, {WIDTH, engine::Screen::Current().Size.y});
    Print([this] { DrawHeader(); });
    Print([this] { CurrentMode().PrintStaticContent(); });
    const overlay::Scroll scroll(_scrollPos);
    Print([this] { CurrentMode().PrintScrollViewContent(); });
}

void DebugView::DrawHeader()
{
    {
        overlay::Style button = overlay::Look::Current().Button;
        button.Height = kHeaderButton;
        const overlay::Row row;
        if (overlay::Button("<<", button, kHeaderButton))
            GoTo(0);
        if (overlay::Button("<", button, kHeaderButton))
            PreviousMode();
        if (overlay::Button(">", button, kHeaderButton))
            NextMode();
        const overlay::Column name;
        overlay::Space((kHeaderButton - LABEL_STYLE.FontSize) / 2);
        overlay::Label(CurrentMode().Name, LABEL_STYLE);
    }
    overlay::Label(CurrentMode().Description);
}

}
