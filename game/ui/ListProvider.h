#pragma once

#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"

#include <functional>
#include <vector>

namespace ui {

// Where a list stands and what its entries are copies of.
//     Rewards + Row + ListConfig LayoutGroup=. Prefab=Entry
//         Entry inactive < styles/Reward
class ListConfig final : public engine::Component {
public:
    engine::Handle<engine::Object> Prefab; // an object with the entries' view model
    engine::Handle<engine::Object> LayoutGroup; // their parent

    static const engine::Table kTable;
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
        for (const auto& child : _config->LayoutGroup->Children()) {
            if (Comp* const entry =
                    child.get() == _config->Prefab.Get() ? nullptr : child->template Get<Comp>())
                _viewModels.emplace_back(entry);
        }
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

private:
    Comp* Add()
    {
        engine::Object& entry =
            engine::Instantiate(*_config->Prefab, *_config->LayoutGroup, engine::Start::Hidden);
        entry.SetActive(true);
        return entry.Get<Comp>();
    }

    engine::Handle<ListConfig> _config;
    std::vector<engine::Handle<Comp>> _viewModels;
};

}
