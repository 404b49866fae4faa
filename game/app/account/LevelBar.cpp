#include "app/account/UserLevelProvider.h"
#include "core/Localization.h"
#include "engine/canvas/Events.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"
#include "feedback/Icons.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/tooltips/ToolTipTrigger.h"
#include "net/Changes.h"
#include "ui/Pieces.h"
#include "ui/ViewModelBehavior.h"
#include "ui/widgets/ProgressBar.h"

namespace app {
namespace {

using core::Loca;

// The club's level and how far it is to the next one.
class LevelBar final : public ui::ViewModelBehavior,
                       public feedback::ITextToolTipProvider,
                       public engine::IClick {
public:
    static inline engine::Handle<LevelBar> Instance; // the one that was created last

    glm::vec3 DropLocation() const { return _xpIcon->Transform().Position(); }

    std::string ToolTipTitle() const override
    {
        return Loca::Get("tt_menu_level_title", {{"level", _level.Level}});
    }

    std::string ToolTipText() const override
    {
        if (_level.MaxLevelReached)
            return Loca::Get("tt_menu_level_text_max_reached");
        return Loca::Get("tt_menu_level_text",
            {{"needed_xp", _level.NextLevelXp - _level.Xp}, {"next_level", _level.Level + 1}});
    }

    void OnPointerClick(engine::PointerEvent&) override
    {
        if (_level.MaxLevelReached)
            ShowPopup(Loca::Get("popup_max_level_reached_text"), Loca::Get("popup_max_level_reached_title"),
                feedback::Icons::XP);
    }

    static const engine::Table kTable;

private:
    void OnAwake() override { Instance = this; }

    void Init() override
    {
        ViewModelBehavior::Init();
        On<XpChanged>([this](auto&) { Refresh(); });
        On<LevelUp>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        if (!_changes.Ensured() || !_changes->Club().User)
            return;
        _level = LevelOf(_changes->Club());
        ui::SetText(_levelText, std::to_string(_level.Level));
        if (_level.MaxLevelReached)
            ui::SetAmount(_levelOverlayBar, 1, 1);
        else
            ui::SetAmount(_levelOverlayBar, _level.Xp - _level.CurrentLevelXp,
                _level.NextLevelXp - _level.CurrentLevelXp);
    }

    engine::Handle<ui::ProgressBar> _levelOverlayBar;
    engine::Handle<engine::Object> _xpIcon;
    engine::Handle<engine::Label> _levelText;
    UserLevel _level;
    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table LevelBar::kTable = engine::Describe<LevelBar, ui::ViewModelBehavior>("LevelBar",
    {
        {"LevelOverlayBar", &LevelBar::_levelOverlayBar},
        {"XpIcon", &LevelBar::_xpIcon},
        {"LevelText", &LevelBar::_levelText},
    });

}

void PlayXpEffect(core::IMessageBus& bus, int amount, const glm::vec3& from)
{
    if (LevelBar::Instance)
        feedback::EffectsHelper::PlayMove(bus, feedback::Icons::XP, amount, from,
            LevelBar::Instance->DropLocation(), {}, "XPSparcleEffect", feedback::Drop::Yes);
}

}
