#include "comeback/news/NewsManager.h"
#include "engine/base/Text.h"
#include "engine/canvas/Arranger.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rect.h"

#include <algorithm>

namespace comeback {
namespace {

constexpr float kScreenMargin = 24;
constexpr float kPlainWidth = 640;
constexpr float kNarrowestPlate = 480;
constexpr float kPlateMargin = 16; // between the plate with the words and the edges of the picture

// News for all managers. With a picture it is as large as that, and the words stand on a plate at its foot.
class NewsNotification final : public BackendNotification<NewsData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const NewsData& data) override
    {
        BackendNotification::ProcessData(data);
        _frame->SetText(engine::ReplaceAll(data.Content, "<br />", "\n"));
        _frame->SetIcon(data.Background ? "" : "icon_news");
        _customBackground->SetTexture(data.Background);
        _customBackground->SetEnabled(static_cast<bool>(data.Background));
        _pictureSize =
            data.Background ? glm::vec2(data.Background->Width(), data.Background->Height()) : glm::vec2(0);
        _room = glm::vec2(-1);
    }

    // The screen may change its size while the popup is open.
    void Update(float) override
    {
        const glm::vec2 room = engine::Rect::Of(GetObject()).Size() - 2 * kScreenMargin;
        if (std::exchange(_room, room) == room)
            return;
        const bool hasPicture = _pictureSize.x > 0;
        glm::vec2 size(engine::Rect::kFit);
        if (hasPicture)
            size = _pictureSize * std::min({1.f, room.x / _pictureSize.x, room.y / _pictureSize.y});
        _body->Align = hasPicture ? engine::Align::Bottom : engine::Align::Center;
        _body->Rect().SetSize(size);
        const float width = hasPicture ? std::max(size.x - 2 * kPlateMargin, kNarrowestPlate) : kPlainWidth;
        _plate->SetSize({width, engine::Rect::kFit});
    }

    engine::Handle<engine::Column> _body;
    engine::Handle<engine::Image> _customBackground; // It fills the body.
    engine::Handle<engine::Rect> _plate;
    glm::vec2 _pictureSize{0}; // It is 0 without a picture.
    glm::vec2 _room{0}; // for which the sizes were set
};

const engine::Table NewsNotification::kTable =
    engine::Describe<NewsNotification, feedback::BaseNotification>("NewsNotification",
        {
            {"Body", &NewsNotification::_body},
            {"CustomBackground", &NewsNotification::_customBackground},
            {"Plate", &NewsNotification::_plate},
        });

}
}
