#include "friends/screens/FriendDetails.h"

#include "friends/FriendNotificationData.h"
#include "friends/screens/FriendSlot.h"
#include "ui/Pieces.h"
#include "ui/widgets/ProgressBar.h"

#include <utility>

namespace friends {

const engine::Table FriendLevelBar::kTable =
    engine::Describe<FriendLevelBar, engine::Component>("FriendLevelBar",
        {
            {"XpBar", &FriendLevelBar::_xpBar},
            {"CurrentLevel", &FriendLevelBar::_currentLevel},
            {"TargetLevel", &FriendLevelBar::_targetLevel},
        });

void FriendLevelBar::Show(const VOFriend& other)
{
    const int level = other.FriendLevel();
    const int begin = GetXpForLevel(level);
    ui::SetAmount(_xpBar, other.CurrentFriendLevelXp() - begin, GetXpForLevel(level + 1) - begin);
    _currentLevel->SetText(std::to_string(level));
    _targetLevel->SetText(std::to_string(level + 1));
}

const engine::Table FriendDetails::kTable =
    engine::Describe<FriendDetails, ui::ViewModelBehavior>("FriendDetails",
        {
            {"Infos", &FriendDetails::_infos},
            {"NoFriendInfo", &FriendDetails::_noFriendInfo},
            {"VisitFriendButton", &FriendDetails::_visitFriendButton},
            {"Messages", &FriendDetails::_messages},
            {"LevelBar", &FriendDetails::_levelBar},
            {"AvatarView", &FriendDetails::_avatarView},
            {"Hint", &FriendDetails::_hint},
            {"Name", &FriendDetails::_name},
            {"Upgrades", &FriendDetails::_upgrades},
            {"Footballers", &FriendDetails::_footballers},
            {"Level10Footballers", &FriendDetails::_level10Footballers},
            {"Cups", &FriendDetails::_cups},
            {"Stars", &FriendDetails::_stars},
            {"AchievementProgress", &FriendDetails::_achievementProgress},
            {"StarsProgress", &FriendDetails::_starsProgress},
        },
        {
            {"ShowInfos", &FriendDetails::ShowInfos},
            {"ShowMessages", &FriendDetails::ShowMessages},
            {"DeleteFriend", &FriendDetails::DeleteFriend},
        });

void FriendDetails::SetFriend(const FriendRef& other)
{
    const bool isSame = other && _friend && other->Id == _friend->Id;
    _friend = other;
    if (!isSame)
        ShowInfos();
    _messages->SetFriend(other);
    if (other)
        UpdateFriendInfos();
}

bool FriendDetails::LeaveMessages()
{
    const bool areShown = _messages->GetObject().IsActiveSelf();
    if (areShown)
        ShowInfos();
    return areShown;
}

void FriendDetails::ShowPage(bool isConversation)
{
    _noFriendInfo->SetActive(!_friend);
    _infos->SetActive(_friend && !isConversation);
    _messages->GetObject().SetActive(_friend && isConversation);
    _hint->Show(
        feedback::HintConfig::Of(isConversation ? "friends_messages_window_hint" : "friends_window_hint"));
}

void FriendDetails::UpdateFriendInfos()
{
    const VOFriend& other = *_friend;
    _name->SetText(ShownName(other.Name));
    _levelBar->Show(other);
    _upgrades->SetText(std::to_string(other.CashBoxUpgrades));
    _footballers->SetText(std::to_string(other.FootballerCount));
    _level10Footballers->SetText(std::to_string(other.Level10FootballerCount));
    _stars->SetText(ui::Fraction(other.DistinctStars, other.StarTemplateCount));
    ui::SetAmount(_starsProgress, other.DistinctStars, other.StarTemplateCount);
    _cups->SetText(ui::Fraction(other.UserAchievementCount, other.AchievementTemplateCount));
    ui::SetAmount(_achievementProgress, other.UserAchievementCount, other.AchievementTemplateCount);
    _visitFriendButton->SetActive(other.AwaitsHelp());

    const bool hasFigure = other.Avatar && other.Avatar->Head;
    _avatarView->GetObject().SetActive(hasFigure);
    if (const std::string look = engine::ToJson(other.Avatar);
        hasFigure && std::exchange(_look, look) != look)
        _avatarView->Show(other.Avatar, other.Avatar);
}

void FriendDetails::DeleteFriend()
{
    if (IFriendRequests* const window = GetObject().GetAbove<IFriendRequests>(); window && _friend)
        window->OnRemoveClicked(_friend);
}

}
