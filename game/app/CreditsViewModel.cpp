#include "app/CreditsViewModel.h"

#include "engine/scene/Object.h"

namespace app {
namespace {

void Show(const engine::Handle<engine::Label>& label, const std::optional<std::string>& text)
{
    if (!label)
        return;
    label->SetText(text.value_or(""));
    label->GetObject().SetActive(text.has_value());
}

}

const engine::Table CreditsViewModel::kTable =
    engine::Describe<CreditsViewModel, engine::Component>("CreditsViewModel",
        {
            {"CreditsImage", &CreditsViewModel::_creditsImage},
            {"CreditsTitle", &CreditsViewModel::_creditsTitle},
            {"CreditsText", &CreditsViewModel::_creditsText},
        });

void CreditsViewModel::SetPage(std::optional<CreditsPage> page)
{
    _page = std::move(page);
    if (!_page)
        return;
    if (_creditsImage) {
        _creditsImage->SetSprite(_page->Sprite);
        _creditsImage->GetObject().SetActive(static_cast<bool>(_page->Sprite));
    }
    Show(_creditsTitle, _page->Title);
    Show(_creditsText, _page->Text);
}

}
