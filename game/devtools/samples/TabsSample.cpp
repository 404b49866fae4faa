/*
 * Wires a group of tabs by code and shows the caption of the chosen one. A change of a toggle is
 * passed to the group together with its caption object, and the group's own event then fills the
 * label.
 */
#include "engine/canvas/Label.h"
#include "ui/widgets/ToggleGroupExpanded.h"

namespace devtools {
namespace {

// Lets each tab of the group beside it report its caption, and writes down the one that it hears of.
class TabsSample final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        const engine::Handle group = GetObject().Get<ui::ToggleGroupExpanded>();
        for (const engine::Handle<engine::Toggle> tab : GetObject().GetAllBelow<engine::Toggle>()) {
            // Each tab needs a child called "Text", which is looked up at every change.
            _tokens.push_back(tab->OnChanged.Subscribe(
                [group, tab] { group->ToggleEventTriggered(*tab, *tab->GetObject().FindChild("Text")); }));
        }
        _tokens.push_back(group->OnToggleValueChanged.Subscribe([this](auto& tab, engine::Object& caption) {
            // A tab that is switched off is passed over, so its caption cannot replace the chosen
            // one.
            if (tab.IsOn())
                _heard->SetText("Choices: " + caption.Get<engine::Label>()->Text());
        }));
    }

    engine::Handle<engine::Label> _heard;
    std::vector<engine::Subscription> _tokens;
};

const engine::Table TabsSample::kTable =
    engine::Describe<TabsSample, engine::Component>("TabsSample", {{"Heard", &TabsSample::_heard}});

}
}
