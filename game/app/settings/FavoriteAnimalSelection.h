#pragma once

#include "app/settings/SettingsManager.h"
#include "engine/canvas/Image.h"
#include "ui/lists/SwipeList.h"

#include <string>
#include <vector>

namespace app {

// A picture in the picker of profile pictures. A click reports "OnAvatarSelected" to the objects above it.
class AvatarViewModel final : public engine::Component {
public:
    const std::string& Avatar() const { return _avatar; }
    void SetAvatar(const std::string& id); // An empty one leaves the place empty.
    void SetCurrentAvatarId(const std::string& id); // Marks the entry if this is the id of its own picture.
    void OnClick();

    static const engine::Table kTable;

private:
    void Refresh();

    engine::Handle<engine::Object> _selection, _stateActive, _stateEmpty; // Only the first must be there.
    engine::Handle<engine::Image> _avatarImage;
    std::string _avatar, _currentAvatarId;
};

// Lets the player choose his profile picture from those that the settings manager names.
class FavoriteAnimalSelection final : public ui::ViewModelBehavior {
public:
    void SetAvatars(std::vector<std::string> ids); // Lists these icons instead.
    void Save();

    static const engine::Table kTable;

private:
    void Init() override;
    engine::Routine JumpToCurrent();
    void OnAvatarSelected(const engine::Handle<AvatarViewModel>& entry);
    void ShowList();

    engine::Handle<ui::SwipeListConfig> _list;
    core::EnsuredService<ISettingsManager> _settings;
    std::vector<std::string> _avatars;
    std::string _currentId;
};

}
