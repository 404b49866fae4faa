#include "friends/FriendNotificationData.h"

#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/text/TextBlock.h"

namespace friends {

std::string ShownName(const std::string& name)
{
    return name.empty() ? core::Loca::Get("friend_former_club") : engine::WithoutMarkup(name);
}

FriendNotificationData::FriendNotificationData(
    const FriendRef& about, const char* titleKey, const char* textKey, const char* icon)
    : Friend(about)
{
    const core::EpochTime& created = about->Relation.Created;
    const std::string date = created ? core::DateUtils::DateOnlyString(created.DateTime()) : "";
    Title = core::Loca::Get(titleKey);
    Content = core::Loca::Get(textKey, {{"user", ShownName(about->Name)}, {"date", date}});
    Icon = icon;
    if (about->Avatar && about->Avatar->Head)
        Avatar = about->Avatar;
}

bool ChooseFriendGiftNotificationData::Equals(const BaseNotificationData& other) const
{
    if (!BaseNotificationData::Equals(other))
        return false;
    const auto& theirs = static_cast<const ChooseFriendGiftNotificationData&>(other).Selection;
    return Selection && theirs && Selection->Id == theirs->Id && Selection->Level == theirs->Level;
}

}
