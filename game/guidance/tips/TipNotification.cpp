#include "engine/canvas/Pointers.h"
#include "feedback/popups/BaseNotification.h"
#include "guidance/tips/TipManager.h"
#include "guidance/tips/TipNotificationData.h"
#include "guidance/tips/TipPages.h"

namespace guidance {
namespace {

// A tip that comes by itself. It can be closed only on its last page, and counts as read then.
class TipNotification final : public feedback::AbstractNotification<TipNotificationData> {
public:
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
        _frame->SetPrimary(_pages->IsOnLastPage() ? *_closeButton : _pages->NextButton());
    }

    // On the last page Return closes the popup, as it has turned the pages before.
    void OnPageChanged()
    {
        const bool isLast = _pages->IsOnLastPage();
        if (std::exchange(GetData()->MayUseCloseButton, isLast) == isLast)
            return;
        _frame->SetClose(isLast ? [this] { Close(); } : std::function<void()>());
        engine::Pointers::Current().Select(isLast ? _closeButton.Get() : &_pages->NextButton());
    }

    engine::Handle<TipPages> _pages;
    engine::Handle<engine::Object> _closeButton;
    core::EnsuredService<ITipManager> _tips;
};

const engine::Table TipNotification::kTable =
    engine::Describe<TipNotification, feedback::BaseNotification>("TipNotification",
        {{"Pages", &TipNotification::_pages}, {"CloseButton", &TipNotification::_closeButton}});

}
}
