/*
 * Gathers the tips that have a text, mixes them and shows them as pages of a swipe list. This
 * happens once at the start and again whenever texts are loaded, so a first try without texts is
 * made good later.
 */
#include "app/Localization.h"
#include "core/Collections.h"
#include "core/Localization.h"
#include "engine/canvas/Label.h"
#include "ui/lists/SwipeList.h"

#include <fmt/format.h>

namespace guidance {
namespace {

// Something to read on the loading screen, from the moment the texts are there. Nothing waits for it.
class LoadingScreenTips final : public ui::ViewModelBehavior {
public:
    // The remainder leads from the last page to the first: with 5 pages, index 4 gives (4 + 1) % 5
    // = 0.
    void ShowNext() { _listConfig->JumpToPage((_listConfig->CurrentPageIndex() + 1) % _listConfig->Count()); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        if (!_bus.Ensured())
            return; // A picture of the prefab has no game around it.
        On<app::LocaLoadedMessage>([this](auto&) { Shuffle(); });
        Shuffle();
    }

    void Shuffle()
    {
        std::vector<std::string> tips;
        for (int number = _tipNumberLowerBound; number <= _tipNumberUpperBound; ++number) {
            // The number is padded to three digits, so 7 asks for loading_tip_007. A number
            // without a text is passed over, so the range may have gaps.
            if (const std::string key = fmt::format("loading_tip_{:03}", number); core::Loca::Exists(key))
                tips.push_back(core::Loca::Get(key));
        }
        _listConfig->GetObject().SetActive(!tips.empty());
        _listConfig->Show<engine::Label>(
            core::Randomized(tips), [](auto& page, auto& tip) { page.SetText(tip); });
    }

    engine::Handle<ui::SwipeListConfig> _listConfig;
    int _tipNumberLowerBound = 1, _tipNumberUpperBound = 21;
};

const engine::Table LoadingScreenTips::kTable =
    engine::Describe<LoadingScreenTips, ui::ViewModelBehavior>("LoadingScreenTips",
        {{"ListConfig", &LoadingScreenTips::_listConfig}}, {{"ShowNext", &LoadingScreenTips::ShowNext}});

}
}
