/*
 * Fills the title and the greeting of the advisor's context menu with localized texts when the
 * menu is set up, and leaves the rest to its base class.
 */
#include "core/Localization.h"
#include "engine/canvas/Label.h"
#include "park_view/marks/ContextMenuBase.h"

namespace guidance {
namespace {

// The advisor's greeting above the ways that he offers.
class AdvisorContextMenu final : public park_view::ContextMenuBase {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ContextMenuBase::Init();
        _titleText->SetText(core::Loca::Get("advisor_context_title"));
        _greetingText->SetText(core::Loca::Get("advisor_context_text"));
    }

    engine::Handle<engine::Label> _titleText, _greetingText;
};

// These names tie the two labels to the component's data. Init writes through both handles, so
// they must be set before it runs.
const engine::Table AdvisorContextMenu::kTable =
    engine::Describe<AdvisorContextMenu, park_view::ContextMenuBase>("AdvisorContextMenu",
        {
            {"TitleText", &AdvisorContextMenu::_titleText},
            {"GreetingText", &AdvisorContextMenu::_greetingText},
        });

}
}
