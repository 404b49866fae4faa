#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"

#include <optional>
#include <string>

namespace app {

struct CreditsPage {
    engine::Ref<engine::Sprite> Sprite{};
    std::optional<std::string> Title{}, Text{};
};

// Shows one page of the credits, and hides what the page lacks. A prefab may leave out any of the three
// parts.
class CreditsViewModel final : public engine::Component {
public:
    const std::optional<CreditsPage>& Page() const { return _page; }
    void SetPage(std::optional<CreditsPage> page); // Without one, all stays as it is.

    static const engine::Table kTable;

private:
    engine::Handle<engine::Image> _creditsImage;
    engine::Handle<engine::Label> _creditsTitle, _creditsText;
    std::optional<CreditsPage> _page;
};

}
