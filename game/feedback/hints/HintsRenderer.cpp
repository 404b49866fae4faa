#include "feedback/hints/HintViewModel.h"
#include "feedback/sound/Sounds.h"
#include "ui/LoadingScreenMessages.h"
#include "ui/Navigator.h"

#include <utility>

namespace feedback {
namespace {

// Owns the bubble that stands above all windows. A hint that comes behind the loading screen waits until that
// is gone and no window without the advisor is open.
class HintsRenderer final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<ShowHintMessage>([this](auto& message) { OnShowHint(message.Config); });
        On<HideHintMessage>([this](auto& message) { OnHideHint(message.HintType); });
        On<AnimateHintMessage>([this](auto&) { OnAnimateHint(); });
        On<ui::Navigate>([this](auto& message) {
            _isHidden = message.Action == ui::NavigateAction::Show && !message.ShowAdvisor;
        });
        On<ui::ShowLoadingScreenMessage>([this](auto&) { _isLoading = _isHidden = true; });
        On<ui::LoadingScreenHiddenMessage>([this](auto&) { _isLoading = _isHidden = false; });
        _isHidden = true;
        _hint->Hide();
    }

    void DeInit() override
    {
        ViewModelBehavior::DeInit();
        _isLoading = false;
    }

    void Update(float) override
    {
        if (_pending && !_isLoading && !_isHidden)
            ShowHint();
    }

    void OnShowHint(const HintConfig& config)
    {
        if (_pending)
            _hint->Hide();
        _pending = config;
        if (!_isLoading)
            ShowHint();
    }

    void ShowHint() { _hint->Show(*std::exchange(_pending, {})); }

    void OnHideHint(const std::string& type)
    {
        if (_pending && _pending->HintType == type)
            _pending.reset();
        if (_hint->Config() && _hint->Config()->HintType == type)
            _hint->Hide();
    }

    void OnAnimateHint()
    {
        _hint->Animate();
        Sounds::PlaySound("click_fail");
    }

    engine::Handle<HintViewModel> _hint;
    std::optional<HintConfig> _pending;
    bool _isHidden = true, _isLoading = false;
};

const engine::Table HintsRenderer::kTable = engine::Describe<HintsRenderer, ui::ViewModelBehavior>(
    "HintsRenderer", {{"Hint", &HintsRenderer::_hint}});

}
}
