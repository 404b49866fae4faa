#include "ui/widgets/ProgressButton.h"

#include "engine/scene/Object.h"

namespace ui {

const engine::Table ProgressButton::kTable = engine::Describe<ProgressButton, engine::Component>(
    "ProgressButton", {{"ProgressBar", &ProgressButton::_progressBar}, {"Icon", &ProgressButton::_icon}});

void ProgressButton::UpdateProgress(float currentProgress, float maxProgress)
{
    if (_progressBar)
        _progressBar->UpdateCurrentAndMaxAmount(
            currentProgress, maxProgress == kSameMaximum ? _progressBar->MaxAmount() : maxProgress);
}

void ProgressButton::SetIcon(const engine::Ref<engine::Sprite>& icon)
{
    if (!_icon)
        return;
    _icon->SetSprite(icon);
    _icon->GetObject().SetActive(icon != nullptr);
}

}
