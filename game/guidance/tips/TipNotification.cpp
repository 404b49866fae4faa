#include "core/Localization.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "feedback/popups/BaseNotification.h"
#include "guidance/tips/TipManager.h"
#include "guidance/tips/TipNotificationData.h"
#include "guidance/tips/TipPages.h"

namespace guidance {
namespace {

// A tip that comes by itself. It can be closed only on its last page, and counts as read then.
class TipNotification final : public feedback::AbstractNotification<TipNotificationData> {
public:
    // The yellow button turns the pages, and closes the popup on the last one.
    void GoOn()
    {
        if (_pages->IsOnLastPage())
            Close();
        else
            _pages->NextButton().Get<engine::Button>()->Click();
    }

    static const engine::Table kTable;

private:
    void ProcessData(const TipNotificationData& data) override
    {
        _pages->Show(*data.Tip);
        GetData()->MayUseCloseButton = _pages->IsOnLastPage();
        _onClose = [this, tip = data.Tip](auto&) { _tips->TipRead(*tip); };
    }

    void Init() override
    {
        AbstractNotification::Init();
        AddSubscribtionForCleanup(_pages->OnPageChanged.Subscribe([this] { OnPageChanged(); }));
        OnPageChanged();
    }

    void OnPageChanged()
    {
        const bool isLast = _pages->IsOnLastPage();
        _goOnText->SetText(core::Loca::Get(isLast ? "alert_button_ok" : "tip_next_page"));
        GetData()->MayUseCloseButton = isLast;
        _frame->SetClose(isLast ? [this] { Close(); } : std::function<void()>());
    }

    engine::Handle<TipPages> _pages;
    engine::Handle<engine::Label> _goOnText;
    core::EnsuredService<ITipManager> _tips;
};

const engine::Table TipNotification::kTable = engine::Describe<TipNotification, feedback::BaseNotification>(
    "TipNotification", {{"Pages", &TipNotification::_pages}, {"GoOnText", &TipNotification::_goOnText}},
    {{"GoOn", &TipNotification::GoOn}});

}
}
