/*
 * Fills two pages of sample pieces when they are initialised. StagesSample shows a figure with a
 * list of its model's clips, a match object and a pattern, and a click on a clip makes the figure
 * play it. ProfileSample fills a picture picker, the portraits below it and a list of credits.
 * Both take their avatar from the current club, so the club data has to be there before Init runs.
 */
#include "app/CreditsViewModel.h"
#include "app/settings/FavoriteAnimalSelection.h"
#include "club/look/AvatarView.h"
#include "club/look/PlayerPortraitViewModel.h"
#include "engine/draw/Gltf.h"
#include "engine/movement/ModelClips.h"
#include "model/club/VOPlayer.h"
#include "net/Changes.h"
#include "park_view/entities/GameObjectView.h"
#include "ui/over_world/UIPatternPreview.h"
#include "ui/widgets/AnimationItemViewModel.h"

// The pages of the window of pieces that fill themselves.
namespace devtools {
namespace {

// Takes the avatar of the last player in the club, which therefore needs at least one player.
engine::Ref<club::VOAvatar> SampleAvatar()
{
    return core::EnsuredService<net::IChanges>()->Club().User->Players.back()->Avatar;
}

// A figure that plays each of its clips, an object of the match, and a pattern.
class StagesSample final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        _figure->Show(SampleAvatar());
        // The clips are read from the model file and not from the figure. A click passes only the
        // clip's name on, so the figure has to know its clips by the same names.
        _clips->Show<ui::AnimationItemViewModel>(
            engine::ReadModelClips(*engine::Gltf::Load("models/footballer")),
            [](auto& entry, auto& clip) { entry.SetClip(clip); });
        _object->CreateGameObject("goal", "goal");
        _pattern->Init(engine::Texture::Load("Textures/shirt_05"));
    }

    void DeInit() override
    {
        // Undoes Init in reverse: the pattern is released first, and the base class comes last.
        _pattern->DeInit();
        ViewModelBehavior::DeInit();
    }

    void OnAnimationClicked(const engine::Ref<engine::Clip>& clip) { _figure->Play(clip->Name); }

    engine::Handle<club::AvatarView> _figure;
    engine::Handle<ui::SwipeListConfig> _clips;
    engine::Handle<park_view::GameObjectView> _object;
    engine::Handle<ui::UIPatternPreview> _pattern;
};

const engine::Table StagesSample::kTable =
    engine::Describe<StagesSample, ui::ViewModelBehavior>("StagesSample",
        {
            {"Figure", &StagesSample::_figure},
            {"Clips", &StagesSample::_clips},
            {"Object", &StagesSample::_object},
            {"Pattern", &StagesSample::_pattern},
        },
        {{"OnAnimationClicked", &StagesSample::OnAnimationClicked}});

// The picker of a profile picture, portraits in other brightnesses, and pages of the credits.
class ProfileSample final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        _picker->SetAvatars({"icon_ball", "icon_cup", "icon_star", "icon_boots", "icon_club", "icon_key",
            "icon_medal", "icon_trophy", "icon_shirt", "icon_clock", "icon_energy", "icon_scarf",
            "icon_animal", "icon_bank"});
        // Portraits are found by searching below this object, so more of them can be added to the
        // page without a new entry in the table.
        for (auto* const portrait : GetObject().GetAllBelow<club::PlayerPortraitViewModel>())
            portrait->SetAvatar(SampleAvatar());
        const engine::Ref<engine::Sprite> cup = engine::Sprite::Load("icon_trophy");
        // The three pages cover the cases of the view: picture with title and text, picture alone,
        // and text without a picture. Fields left out stay empty.
        const std::vector<app::CreditsPage> pages{{cup, "Touchline", "A picture, a title and a text"}, {cup},
            {{}, "Thanks", "A page without a picture"}};
        _credits->Show<app::CreditsViewModel>(pages, [](auto& view, auto& page) { view.SetPage(page); });
    }

    engine::Handle<app::FavoriteAnimalSelection> _picker;
    engine::Handle<ui::ListConfig> _credits;
};

const engine::Table ProfileSample::kTable = engine::Describe<ProfileSample, ui::ViewModelBehavior>(
    "ProfileSample", {{"Picker", &ProfileSample::_picker}, {"Credits", &ProfileSample::_credits}});

}
}
