#include "app/settings/FavoriteAnimalSelection.h"

#include "ui/Pieces.h"

#include <algorithm>

namespace app {

const engine::Table AvatarViewModel::kTable =
    engine::Describe<AvatarViewModel, engine::Component>("AvatarViewModel",
        {
            {"Selection", &AvatarViewModel::_selection},
            {"StateActive", &AvatarViewModel::_stateActive},
            {"StateEmpty", &AvatarViewModel::_stateEmpty},
            {"AvatarImage", &AvatarViewModel::_avatarImage},
        },
        {{"OnClick", &AvatarViewModel::OnClick}});

void AvatarViewModel::SetAvatar(const std::string& id)
{
    _avatar = id;
    Refresh();
}

void AvatarViewModel::SetCurrentAvatarId(const std::string& id)
{
    _currentAvatarId = id;
    Refresh();
}

void AvatarViewModel::Refresh()
{
    ui::SetShown(_stateActive, !_avatar.empty());
    ui::SetShown(_stateEmpty, _avatar.empty());
    ui::SetIcon(_avatarImage, _avatar);
    _selection->SetActive(!_avatar.empty() && _avatar == _currentAvatarId);
}

void AvatarViewModel::OnClick() { GetObject().SendUpwards("OnAvatarSelected", engine::Handle(this)); }

const engine::Table FavoriteAnimalSelection::kTable =
    engine::Describe<FavoriteAnimalSelection, ui::ViewModelBehavior>("FavoriteAnimalSelection",
        {{"List", &FavoriteAnimalSelection::_list}},
        {
            {"OnAvatarSelected", &FavoriteAnimalSelection::OnAvatarSelected},
            {"Save", &FavoriteAnimalSelection::Save},
        });

void FavoriteAnimalSelection::Init()
{
    ViewModelBehavior::Init();
    if (_avatars.empty())
        _avatars = _settings->GetAvatars();
    _currentId = _settings->Settings()->AvatarId;
    ShowList();
}

void FavoriteAnimalSelection::SetAvatars(std::vector<std::string> ids)
{
    _avatars = std::move(ids);
    if (IsActiveAndEnabled())
        ShowList();
}

void FavoriteAnimalSelection::ShowList()
{
    _list->Show<AvatarViewModel>(_avatars, [this](AvatarViewModel& entry, const std::string& id) {
        entry.SetAvatar(id);
        entry.SetCurrentAvatarId(_currentId);
    });
    StartRoutine(JumpToCurrent());
}

// The list knows its pages once it has been laid out.
engine::Routine FavoriteAnimalSelection::JumpToCurrent()
{
    co_await engine::EndOfFrame();
    _list->JumpToItem(static_cast<int>(std::ranges::find(_avatars, _currentId) - _avatars.begin()));
}

void FavoriteAnimalSelection::OnAvatarSelected(const engine::Handle<AvatarViewModel>& entry)
{
    _currentId = entry->Avatar();
    _list->Refresh();
}

void FavoriteAnimalSelection::Save()
{
    Settings changed = *_settings->Settings();
    changed.AvatarId = _currentId;
    _settings->SaveSettings(changed);
}

}
