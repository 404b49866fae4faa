#include "devtools/view/OptionsCollection.h"

#include "engine/input/Controllers.h"

namespace devtools {
namespace {

overlay::Style Highlighted(overlay::Style style, bool selected, const engine::Colour& colour)
{
    if (selected)
        style.Text = colour;
    return style;
}

}

DebugOption::DebugOption(std::string text, OptionGroup group)
    : Text(std::move(text))
    , Group(std::move(group))
{
}

void DebugOption::Print(bool selected)
{
    overlay::Label(Text, Highlighted(LABEL_STYLE, selected, colours::kGreen));
}

SelectableDebugOption::SelectableDebugOption(
    std::string text, std::function<void()> action, OptionGroup group)
    : DebugOption(std::move(text), std::move(group))
    , _action(std::move(action))
{
}

void SelectableDebugOption::Print(bool selected)
{
    if (overlay::Button(Text, Highlighted(BUTTON_STYLE, selected, colours::kYellow), overlay::kWholeWidth))
        Activate();
}

void FilterDebugOption::Print(bool selected)
{
    DebugOption::Print(selected);
    overlay::TextField(Filter, overlay::Look::Current().TextField, 300);
}

void OptionsCollection::AddHeader(std::string text, OptionGroup group)
{
    _options.push_back(std::make_shared<DebugOption>(std::move(text), std::move(group)));
}

void OptionsCollection::AddOption(std::string text, std::function<void()> action, OptionGroup group)
{
    _options.push_back(
        std::make_shared<SelectableDebugOption>(std::move(text), std::move(action), std::move(group)));
}

void OptionsCollection::AddGroupOption(std::string text, OptionGroup fromGroup, OptionGroup toGroup)
{
    const auto enter = [this, toGroup = std::move(toGroup)] {
        _currentGroup = toGroup;
        _currentIndex = FirstInGroup();
    };
    AddOption(std::move(text), enter, std::move(fromGroup));
}

void OptionsCollection::AddFilter(std::string text, OptionGroup group)
{
    _options.push_back(std::make_shared<FilterDebugOption>(std::move(text), std::move(group)));
}

void OptionsCollection::Clear()
{
    _options.clear();
    _currentIndex = 0;
}

void OptionsCollection::Update()
{
    const engine::Controllers& controllers = engine::Controllers::Current();
    if (controllers.WentDownButton(kDown))
        _currentIndex = NextInGroup();
    if (controllers.WentDownButton(kUp))
        _currentIndex = PreviousInGroup();
    if (controllers.WentDownButton(kActivate))
        ActivateCurrent();
}

bool OptionsCollection::UseKey(const engine::KeyPress& press)
{
    if (press.Key == engine::Key::Down)
        _currentIndex = NextInGroup();
    else if (press.Key == engine::Key::Up)
        _currentIndex = PreviousInGroup();
    else if (press.Key != engine::Key::Return)
        return false;
    else if (!press.Repeated)
        ActivateCurrent();
    return true;
}

void OptionsCollection::PrintContent()
{
    const overlay::Column column;
    const OptionGroup group = _currentGroup;
    std::string filter;
    for (size_t i = 0; i < _options.size(); ++i) {
        const std::shared_ptr<DebugOption> option = _options[i];
        if (option->Group != group)
            continue;
        if (const auto* const narrowing = dynamic_cast<const FilterDebugOption*>(option.get()))
            filter = narrowing->Filter;
        else if (option->Text.find(filter) == std::string::npos)
            continue;
        option->Print(static_cast<int>(i) == _currentIndex);
    }
}

int OptionsCollection::FirstInGroup() const
{
    const auto first =
        std::ranges::find_if(_options, [this](const auto& option) { return option->Group == _currentGroup; });
    return first == _options.end() ? 0 : static_cast<int>(first - _options.begin());
}

int OptionsCollection::NeighbourInGroup(int step) const
{
    for (int index = _currentIndex + step; index >= 0 && index < std::ssize(_options); index += step) {
        if (_options[static_cast<size_t>(index)]->Group == _currentGroup)
            return index;
    }
    return _currentIndex;
}

void OptionsCollection::ActivateCurrent()
{
    if (_options.empty())
        return;
    const std::shared_ptr<DebugOption> option = _options[static_cast<size_t>(_currentIndex)];
    option->Activate();
}

void AbstractOptionsDebugMode::RebuildOptions()
{
    _options.Clear();
    FillOptions(_options);
}

void AbstractOptionsDebugMode::Update()
{
    if (_active)
        _options.Update();
}

}
