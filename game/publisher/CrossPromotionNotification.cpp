#include "comeback/news/CrossPromotionNotificationData.h"
#include "comeback/news/NewsManager.h"
#include "engine/base/Text.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Rect.h"

#include <cmath>
#include <map>

namespace publisher {
namespace {

constexpr double kDeadSeconds = 1; // A click that was meant for the game must not follow the link.

// Returns transparent black for a text that is no colour.
engine::Colour HtmlColour(const std::string& given)
{
    static const std::map<std::string, std::string> kNames{{"AQUA", "#0FF"}, {"BLACK", "#000"},
        {"BLUE", "#00F"}, {"FUCHSIA", "#F0F"}, {"GRAY", "#808080"}, {"GREEN", "#008000"}, {"LIME", "#0F0"},
        {"MAROON", "#800000"}, {"NAVY", "#000080"}, {"OLIVE", "#808000"}, {"ORANGE", "#FFA500"},
        {"PURPLE", "#800080"}, {"RED", "#F00"}, {"SILVER", "#C0C0C0"}, {"TEAL", "#008080"}, {"WHITE", "#FFF"},
        {"YELLOW", "#FF0"}};
    std::string text = engine::ToUpper(engine::Trim(given));
    if (const auto named = kNames.find(text); named != kNames.end())
        text = named->second;
    if (text.size() == 4 || text.size() == 5) { // Each digit stands for two.
        for (size_t i = text.size(); i-- > 1;)
            text.insert(i, 1, text[i]);
    }
    engine::Colour colour;
    return engine::Form<engine::Colour>::Read(text, colour) ? colour : engine::Colour{0, 0, 0, 0};
}

// Shows an advert. It stays invisible until its picture has come, and closes unseen when there is none.
class CrossPromotionNotification final
    : public comeback::BackendNotification<comeback::CrossPromotionNotificationData> {
public:
    void OnOkay()
    {
        if (!IsOpen())
            return;
        const std::string link = _advert.Link;
        Close();
        _news->HandleLink(link);
    }

    static const engine::Table kTable;

private:
    void ProcessData(const comeback::CrossPromotionNotificationData& data) override
    {
        BackendNotification::ProcessData(data);
        _advert = data;
        _background->SetAlpha(0);
        _background->SetCatchesPointer(false);
        _background->SetInteractable(false);
    }

    void Init() override
    {
        BackendNotification::Init();
        StartRoutine(Present());
    }

    std::string Address() const
    {
        if (_advert.ImageUrl.empty())
            return "";
        return _advert.HardImageURL.empty() ? _news->AddressOf(_advert.ImageUrl) : _advert.HardImageURL;
    }

    engine::Routine Present()
    {
        const auto picture = std::make_shared<std::optional<engine::Ref<engine::Texture>>>();
        _news->FetchPicture(Address(), [picture](const auto& texture) { *picture = texture; });
        do
            co_await engine::NextFrame();
        while (!*picture);
        if (!**picture) {
            Close();
            co_return;
        }
        Show(**picture);
        GetObject().Get<engine::Animator>()->Play("Opening"); // The first time, there was nothing to be seen.
        co_await engine::RealSeconds(kDeadSeconds);
        _background->SetInteractable(true);
        _frame->TakeKeys();
    }

    // The picture is as high as a wide screen, and as wide as a narrow one.
    void Show(const engine::Ref<engine::Texture>& picture)
    {
        const glm::vec2 screen = engine::Rect::Of(GetObject()).Size(),
                        size(picture->Width(), picture->Height());
        const int side = screen.x < screen.y ? 0 : 1;
        _backgroundTexture->Rect().SetSize(size * (std::trunc(screen[side]) / size[side]));
        _backgroundTexture->SetTexture(picture);
        _backgroundColorSprite->SetColour(HtmlColour(_advert.ColorValue));
        _background->SetAlpha(1);
        _background->SetCatchesPointer(true);
    }

    engine::Handle<engine::Group> _background; // all that is seen of the popup
    engine::Handle<engine::Image> _backgroundColorSprite, _backgroundTexture;
    comeback::CrossPromotionNotificationData _advert;
    core::EnsuredService<comeback::NewsManager> _news;
};

const engine::Table CrossPromotionNotification::kTable =
    engine::Describe<CrossPromotionNotification, feedback::BaseNotification>("CrossPromotionNotification",
        {
            {"Background", &CrossPromotionNotification::_background},
            {"BackgroundColorSprite", &CrossPromotionNotification::_backgroundColorSprite},
            {"BackgroundTexture", &CrossPromotionNotification::_backgroundTexture},
        },
        {{"OnOkay", &CrossPromotionNotification::OnOkay}});

}
}
