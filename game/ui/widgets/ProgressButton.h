#pragma once

#include "ui/widgets/ProgressBar.h"

namespace ui {

// A button with a bar and a picture; either may be missing.
class ProgressButton final : public engine::Component {
public:
    static constexpr float kSameMaximum = -1;

    void UpdateProgress(float currentProgress, float maxProgress = kSameMaximum);
    void SetIcon(const engine::Ref<engine::Sprite>& icon);

    static const engine::Table kTable;

private:
    engine::Handle<ui::ProgressBar> _progressBar;
    engine::Handle<engine::Image> _icon;
};

}
