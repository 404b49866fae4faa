#pragma once

#include "devtools/view/AbstractDebugMode.h"

#include <functional>

namespace devtools {

using OptionGroup = std::optional<std::string>;

// A line of text in a list of options, and the base of the other options.
class DebugOption {
public:
    DebugOption(std::string text, OptionGroup group);
    virtual ~DebugOption() = default;

    const std::string Text;
    const OptionGroup Group;

    virtual void Print(bool selected);
    virtual void Activate() { }
};

class SelectableDebugOption final : public DebugOption {
public:
    SelectableDebugOption(std::string text, std::function<void()> action, OptionGroup group);

    void Print(bool selected) override;
    void Activate() override { _action(); }

private:
    std::function<void()> _action;
};

// A text field that narrows the options behind it in its group, as far as the next filter.
class FilterDebugOption final : public DebugOption {
public:
    using DebugOption::DebugOption;

    std::string Filter;

    void Print(bool selected) override;
};

// A list of options with a highlight that keys and controllers move. It shows those of one group at a time.
class OptionsCollection {
public:
    void AddHeader(std::string text, OptionGroup group = {});
    void AddOption(std::string text, std::function<void()> action, OptionGroup group = {});
    void AddGroupOption(std::string text, OptionGroup fromGroup, OptionGroup toGroup);
    void AddFilter(std::string text, OptionGroup group = {});
    void Clear(); // The current group stays.

    const OptionGroup& CurrentGroup() const { return _currentGroup; }

    void Update(); // Hears the controllers.
    bool UseKey(const engine::KeyPress& press);
    void PrintContent();

private:
    int FirstInGroup() const;
    int NextInGroup() const { return NeighbourInGroup(1); }
    int PreviousInGroup() const { return NeighbourInGroup(-1); }
    int NeighbourInGroup(int step) const; // Returns the current index when there is none.
    void ActivateCurrent();

    int _currentIndex = 0;
    OptionGroup _currentGroup;
    std::vector<std::shared_ptr<DebugOption>> _options; // An option outlives a Clear that its action calls.
};

// A page that consists of options. It calls RebuildOptions when it knows them.
class AbstractOptionsDebugMode : public AbstractDebugMode {
public:
    void RebuildOptions();
    const OptionGroup& CurrentGroup() const { return _options.CurrentGroup(); }

    void Update() override;
    bool UseKey(const engine::KeyPress& press) override { return _options.UseKey(press); }
    void PrintScrollViewContent() override { _options.PrintContent(); }

protected:
    using AbstractDebugMode::AbstractDebugMode;

    virtual void FillOptions(OptionsCollection& options) = 0;

private:
    OptionsCollection _options;
};

}
