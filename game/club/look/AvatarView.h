#pragma once

#include "ui/over_world/UIGameEntityView.h"

#include <string>

namespace club {

struct VOAvatar;

// Shows a footballer as a figure in a window or popup, on styles/Figure. The rectangle needs a size of its
// own.
class AvatarView final : public ui::UIGameEntityView {
public:
    // Dresses the figure, which goes on moving. Without `kit` it wears that of the player's club.
    void Show(const engine::Ref<VOAvatar>& avatar, const engine::Ref<VOAvatar>& kit = {});
    // Plays a clip of models/footballer, such as "cheer_special", and returns its length in seconds.
    // Afterwards the figure stands idle again. The view must be shown.
    float Play(const std::string& clip);

    static const engine::Table kTable;

private:
    void Enabled() override;
    engine::Routine IdleAfter(float seconds);
    float Start(const std::string& clip);

    engine::Ref<VOAvatar> _avatar; // the one that is shown
};

}
