#pragma once

#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <iterator>
#include <ranges>
#include <type_traits>
#include <vector>

namespace ui {

// Returns the component of a row that a list fills, or the row's object itself.
template <class Row>
Row& RowOf(engine::Object& object)
{
    if constexpr (std::is_same_v<Row, engine::Object>)
        return object;
    else if (Row* const row = object.Get<Row>())
        return *row;
    else
        throw engine::Error(object.Path() + " has no " + engine::TypeName(typeid(Row)));
}

template <class Row, class Objects>
std::vector<Row*> RowsOf(const Objects& objects)
{
    std::vector<Row*> rows;
    for (const auto& object : objects)
        rows.push_back(&RowOf<Row>(*object));
    return rows;
}

// Calls `fill(row, item)`, or `fill(row, item, index)` where it takes that.
template <class Fill, class Row, class Item>
void FillRow(Fill& fill, Row& row, const Item& item, int index)
{
    if constexpr (std::is_invocable_v<Fill&, Row&, const Item&, int>)
        fill(row, item, index);
    else
        fill(row, item);
}

// A short list whose entries all exist. They are copies of an inactive template, made as they are needed.
//     Rewards + Row + ListConfig Prefab=Entry
//         Entry inactive < styles/Reward
class ListConfig final : public engine::Component {
public:
    engine::Handle<engine::Object> Prefab; // an object with the entries' view model
    engine::Handle<engine::Object> LayoutGroup; // their parent; its own object unless another is named

    // Fills and shows one entry for each item, and hides the others. `Row` is a component of the entries, or
    // engine::Object. Children of that kind that the prefab has placed come first.
    //     _rewards->Show<RewardView>(rewards, [](auto& row, auto& reward) { row.Show(reward); });
    template <class Row, class Items, class Fill>
    void Show(const Items& items, Fill fill)
    {
        const std::vector<engine::Object*> entries = Entries(&Is<Row>, std::ranges::distance(items));
        size_t index = 0;
        for (const auto& item : items) {
            FillRow(fill, RowOf<Row>(*entries[index]), item, static_cast<int>(index));
            entries[index++]->SetActive(true);
        }
        for (; index < entries.size(); ++index)
            entries[index]->SetActive(false);
    }

    // Returns the entries that are shown.
    template <class Row>
    std::vector<Row*> Rows()
    {
        std::vector<engine::Object*> entries = Entries(&Is<Row>, 0);
        std::erase_if(entries, [](const engine::Object* entry) { return !entry->IsActiveSelf(); });
        return RowsOf<Row>(entries);
    }

    static const engine::Table kTable;

private:
    template <class TType, class Comp>
    friend class ListProvider;

    template <class Row>
    static bool Is(const engine::Object& object)
    {
        if constexpr (std::is_same_v<Row, engine::Object>)
            return true;
        else
            return object.Get<Row>() != nullptr;
    }

    engine::Object& Parent() const { return LayoutGroup ? *LayoutGroup : GetObject(); }
    // Returns all entries, after adding hidden ones until there are at least so many.
    std::vector<engine::Object*> Entries(bool (*isEntry)(const engine::Object&), ptrdiff_t least);
};

// Shows one view model for each element of some data, in their order. They are made when more are needed and
// used again by each update; surplus ones get the empty value.
template <class TType, class Comp>
class ListProvider {
public:
    // Entries that the prefab has placed already come first.
    explicit ListProvider(const engine::Handle<ListConfig>& config)
        : _config(config)
    {
        for (Comp* const entry : RowsOf<Comp>(_config->Entries(&ListConfig::Is<Comp>, 0)))
            _viewModels.emplace_back(entry);
    }

    std::function<void(Comp& entry, const TType& data)> UpdateDelegate;
    std::function<void(Comp& entry, const TType& data, int index)> UpdateWithIndexDelegate;

    void UpdateData(const std::vector<TType>& datas)
    {
        while (_viewModels.size() < datas.size())
            _viewModels.emplace_back(Add());
        for (size_t i = 0; i < _viewModels.size(); ++i) {
            const TType data = i < datas.size() ? datas[i] : TType();
            if (UpdateDelegate)
                UpdateDelegate(*_viewModels[i], data);
            if (UpdateWithIndexDelegate)
                UpdateWithIndexDelegate(*_viewModels[i], data, static_cast<int>(i));
        }
    }

    const std::vector<engine::Handle<Comp>>& DataProvider() const { return _viewModels; }
    auto Components() const { return _viewModels | std::views::transform(&engine::Handle<Comp>::operator*); }

private:
    Comp* Add()
    {
        engine::Object& entry =
            engine::Instantiate(*_config->Prefab, _config->Parent(), engine::Start::Hidden);
        entry.SetActive(true);
        return entry.Get<Comp>();
    }

    engine::Handle<ListConfig> _config;
    std::vector<engine::Handle<Comp>> _viewModels;
};

}
