#include "model/app/Settings.h"

#include "engine/base/Table.h"

namespace app {

const engine::Table Settings::kTable = engine::Describe<Settings>("Settings",
    {
        {"avatar_id", &Settings::AvatarId},
        {"sound_enabled", &Settings::SoundEnabled},
        {"music_enabled", &Settings::MusicEnabled},
        {"sound_volume", &Settings::SoundVolume},
        {"music_volume", &Settings::MusicVolume},
        {"graphic_settings_animations_off", &Settings::AnimationsDisabled},
        {"invite_enabled", &Settings::AllowFriendRequests},
        {"popup_notification_filter", &Settings::PopupNotificationFilterLevel},
        {"username_validated", &Settings::UsernameValidated},
        {"notification_income_full_enabled", &Settings::NotificationIncomeFullEnabled},
        {"notification_stamina_full_enabled", &Settings::NotificationStaminaFullEnabled},
        {"notification_new_daily_task_enabled", &Settings::NotificationNewDailyTaskEnabled},
        {"notification_task_expired_enabled", &Settings::NotificationTaskExpiredEnabled},
        {"low_memory_active", &Settings::LowMemoryActive},
        {"placement_zoom_strength", &Settings::PlacementZoomStrength},
    });

}
