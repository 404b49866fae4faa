#include "guidance/tips/TipPages.h"
#include "ui/ViewModelBehavior.h"

namespace guidance {
namespace {

// For the pages of a tip on a panel that is no popup of the queue: its cross is there only on the last page.
class TipPopUp final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        AddSubscribtionForCleanup(_pages->OnPageChanged.Subscribe([this] { Refresh(); }));
        Refresh();
    }

    void Refresh() { _closeButton->SetActive(_pages->IsOnLastPage()); }

    engine::Handle<TipPages> _pages;
    engine::Handle<engine::Object> _closeButton;
};

const engine::Table TipPopUp::kTable = engine::Describe<TipPopUp, ui::ViewModelBehavior>(
    "TipPopUp", {{"Pages", &TipPopUp::_pages}, {"CloseButton", &TipPopUp::_closeButton}});

}
}
