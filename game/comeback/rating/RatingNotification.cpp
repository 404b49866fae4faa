#include "comeback/rating/RatingManager.h"
#include "engine/canvas/Toggle.h"
#include "feedback/popups/BaseNotification.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

#include <array>

namespace comeback {
namespace {

constexpr std::array kRatings{1, 2, 3, 4, 5};

// Five stars to choose from.
class RatingNotification final : public feedback::AbstractNotification<RatingNotificationData> {
public:
    void SetRating(int rating)
    {
        _rating->RatingValue = rating;
        PreviewRating(rating);
    }
    void PreviewRating(int rating);
    void ClearPreviewRating() { PreviewRating(_rating->RatingValue); }

    static const engine::Table kTable;

private:
    void ProcessData(const RatingNotificationData& data) override
    {
        _rating = engine::RefCast<RatingNotificationData>(GetData());
        SetRating(0);
        _toggle->SetOn(false);
        _toggle->GetObject().SetActive(data.MayUseCloseButton);
        _frame->SetIcon("icon_club");
        _onClose = [this](auto&) {
            if (_toggle->IsOn())
                _ratings->DontShowAgain();
        };
    }

    engine::Handle<ui::ListConfig> _ratingStarListConfig;
    engine::Handle<engine::Toggle> _toggle; // against further prompts
    engine::Ref<RatingNotificationData> _rating;
    core::EnsuredService<IRatingManager> _ratings;
};

const engine::Table RatingNotification::kTable =
    engine::Describe<RatingNotification, feedback::BaseNotification>("RatingNotification",
        {
            {"RatingStarListConfig", &RatingNotification::_ratingStarListConfig},
            {"Toggle", &RatingNotification::_toggle},
        });

// One star. Under the pointer it shows the rating that a click would choose.
class RatingStarViewModel final : public engine::Component, public engine::IHover {
public:
    void Show(int ratingValue, bool isActive)
    {
        _ratingValue = ratingValue;
        ui::SetIcon(_image, isActive ? _activeSprite : _inactiveSprite);
    }

    void OnClick() { _popup->SetRating(_ratingValue); }
    void OnPointerEnter(engine::PointerEvent&) override { _popup->PreviewRating(_ratingValue); }
    void OnPointerExit(engine::PointerEvent&) override { _popup->ClearPreviewRating(); }

    static const engine::Table kTable;

private:
    engine::Handle<RatingNotification> _popup;
    engine::Handle<engine::Image> _image;
    std::string _activeSprite, _inactiveSprite;
    int _ratingValue = 0;
};

const engine::Table RatingStarViewModel::kTable =
    engine::Describe<RatingStarViewModel, engine::Component>("RatingStarViewModel",
        {
            {"Popup", &RatingStarViewModel::_popup},
            {"Image", &RatingStarViewModel::_image},
            {"ActiveSprite", &RatingStarViewModel::_activeSprite},
            {"InactiveSprite", &RatingStarViewModel::_inactiveSprite},
        },
        {{"OnClick", &RatingStarViewModel::OnClick}});

void RatingNotification::PreviewRating(int rating)
{
    _ratingStarListConfig->Show<RatingStarViewModel>(
        kRatings, [rating](auto& star, int value) { star.Show(value, value <= rating); });
}

}
}
