#pragma once

#include "devtools/view/AbstractDebugMode.h"

#include <algorithm>

namespace devtools {

// What the two kinds of list page share: a list that is filled whenever the page is shown, and a filter.
template <class T>
class FilteredDebugMode : public AbstractDebugMode {
public:
    void Show() override
    {
        AbstractDebugMode::Show();
        UpdateList();
    }

protected:
    using AbstractDebugMode::AbstractDebugMode;

    virtual bool Filter(const T&) const { return true; } // Says whether it passes the text in _filter.
    virtual void UpdateList() { } // Fills _myList.

    std::vector<T> Filtered() const
    {
        std::vector<T> passed;
        std::ranges::copy_if(
            _myList, std::back_inserter(passed), [this](const T& item) { return Filter(item); });
        return passed;
    }

    bool PrintFilter() { return LabelledField("Filter:", _filter); } // Returns whether the text has changed.

    std::vector<T> _myList;
    std::string _filter;
};

// A page that shows all elements of its list that pass the filter.
template <class T>
class AbstractListDebugMode : public FilteredDebugMode<T> {
public:
    void PrintScrollViewContent() override
    {
        this->PrintFilter();
        const std::vector<T> filtered = this->Filtered();
        overlay::Label("List:" + std::to_string(filtered.size()));
        for (const T& item : filtered)
            Draw(item);
    }

protected:
    explicit AbstractListDebugMode(std::string name = "Plain List of things",
        std::string description = "Allows you to easily make a list mode", int priority = 1000)
        : FilteredDebugMode<T>(std::move(name), std::move(description), priority)
    {
    }

    virtual void Draw(const T&) { }
};

// A page that shows one element of its list at a time.
template <class T>
class AbstractListableDebugMode : public FilteredDebugMode<T> {
public:
    void PrintStaticContent() override
    {
        const bool isNewFilter = this->PrintFilter();
        const std::vector<T> filtered = this->Filtered();
        if (isNewFilter && PlaceIn(filtered) < 0)
            SelectFirstOf(filtered);
        overlay::Label("Auswahlen:" + std::to_string(filtered.size()));
        if (!_selected)
            return;
        const overlay::Row row;
        PrintArrow("<", -1, filtered);
        overlay::Label(std::to_string(PlaceIn(filtered)) + ") " + GetSelectedName());
        overlay::FlexibleSpace();
        PrintArrow(">", 1, filtered);
    }

    void PrintScrollViewContent() override
    {
        if (_selected)
            DrawSelected();
    }

protected:
    explicit AbstractListableDebugMode(std::string name = "List of things",
        std::string description = "Allows you to easily make a listable mode", int priority = 1000)
        : FilteredDebugMode<T>(std::move(name), std::move(description), priority)
    {
    }

    virtual void SetSelected(std::optional<T> item) { _selected = std::move(item); }
    void UpdateList() override { SelectFirstOf(this->_myList); }
    virtual void DrawSelected() { }
    virtual std::string GetSelectedName() const { return "Dummy"; }

    std::optional<T> _selected;

private:
    void SelectFirstOf(const std::vector<T>& list)
    {
        SetSelected(list.empty() ? std::nullopt : std::optional(list.front()));
    }

    int PlaceIn(const std::vector<T>& list) const // Returns -1 when the selected element is not there.
    {
        const auto found = _selected ? std::ranges::find(list, *_selected) : list.end();
        return found == list.end() ? -1 : static_cast<int>(found - list.begin());
    }

    void PrintArrow(const char* text, int step, const std::vector<T>& filtered)
    {
        const overlay::Pale pale(filtered.empty());
        if (!overlay::Button(text, overlay::Look::Current().Button, 20))
            return;
        const int count = static_cast<int>(filtered.size()), place = PlaceIn(filtered);
        SetSelected(filtered[static_cast<size_t>(place < 0 ? 0 : (place + count + step) % count)]);
    }
};

}
