#include "club/look/AvatarView.h"

#include "club/Figure.h"
#include "engine/movement/ClipPlayer.h"
#include "feedback/popups/NotificationData.h"
#include "feedback/popups/NotificationPicture.h"
#include "model/club/VOAvatar.h"
#include "net/Changes.h"

namespace club {
namespace {

// Shows the figure that a standard popup is given. One that brings no kit wears that of the player's club.
class NotificationFigure final : public engine::Component, public feedback::INotificationPicture {
public:
    bool ShowPicture(const feedback::StandardNotificationData& data) override
    {
        GetObject().SetActive(static_cast<bool>(data.Avatar));
        if (data.Avatar)
            _view->Show(data.Avatar, data.Avatar->Shirt ? data.Avatar : nullptr);
        return GetObject().IsActiveSelf();
    }

    static const engine::Table kTable;

private:
    engine::Handle<AvatarView> _view;
};

const engine::Table NotificationFigure::kTable = engine::Describe<NotificationFigure, engine::Component>(
    "NotificationFigure", {{"View", &NotificationFigure::_view}});

}

const engine::Table AvatarView::kTable = engine::Describe<AvatarView, ui::UIGameEntityView>("AvatarView");

void AvatarView::Show(const engine::Ref<VOAvatar>& avatar, const engine::Ref<VOAvatar>& kit)
{
    if (std::exchange(_avatar, avatar) != avatar)
        BeginNext();
    const engine::Ref<VOAvatar> worn = kit ? kit : core::EnsuredService<net::IChanges>()->Club().User->Avatar;
    Dress(Model(), avatar ? *avatar : VOAvatar(), *worn);
}

float AvatarView::Play(const std::string& clip)
{
    const float seconds = Start(clip);
    StopAllRoutines();
    StartRoutine(IdleAfter(seconds));
    return seconds;
}

void AvatarView::Enabled()
{
    UIGameEntityView::Enabled();
    Start("idle");
}

engine::Routine AvatarView::IdleAfter(float seconds)
{
    co_await engine::Seconds(seconds);
    Start("idle");
}

float AvatarView::Start(const std::string& clip)
{
    engine::ClipPlayer& player = *Model().Get<engine::ClipPlayer>();
    player.Stop();
    player.Clip = engine::Asset<engine::Clip>("models/footballer#" + clip);
    player.Play();
    return player.Length();
}

}
