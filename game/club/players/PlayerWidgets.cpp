// Small components about footballers that a prefab may use without any code of its own.
#include "club/players/PlayerCard.h"
#include "club/players/PlayerDetailViewModel.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "engine/canvas/Control.h"
#include "ui/drag/DropHandler.h"

namespace club {
namespace {

// Names one stat of the footballer whom a detail view shows, in the label beside it. "$stat" in the key
// stands for the stat.
class LocalizedPlayerStatLabel final : public engine::Component {
public:
    void Enabled() override
    {
        std::string text;
        if (const engine::Ref<VOPlayer>& player = _detailView->Player())
            text = core::Loca::Get(
                engine::ReplaceAll(_key, "$stat", StatKey(GetStatOrder(*player).at(_statIndex))));
        GetObject().Get<engine::Label>()->SetText(text);
    }

    static const engine::Table kTable;

private:
    engine::Handle<PlayerDetailViewModel> _detailView;
    int _statIndex = 0;
    std::string _key;
};

const engine::Table LocalizedPlayerStatLabel::kTable =
    engine::Describe<LocalizedPlayerStatLabel, engine::Component>("LocalizedPlayerStatLabel",
        {
            {"DetailView", &LocalizedPlayerStatLabel::_detailView},
            {"StatIndex", &LocalizedPlayerStatLabel::_statIndex},
            {"Key", &LocalizedPlayerStatLabel::_key},
        });

// A place for a skill, which is only grey or white: a press does nothing.
class SkillSlotViewModel final : public engine::Component {
public:
    void Enabled() override
    {
        _image->SetGrey(!_unlockable);
        _button->SetInteractable(_unlockable);
    }

    static const engine::Table kTable;

private:
    bool _unlockable = true;
    engine::Handle<engine::Image> _image;
    engine::Handle<engine::Button> _button;
};

const engine::Table SkillSlotViewModel::kTable =
    engine::Describe<SkillSlotViewModel, engine::Component>("SkillSlotViewModel",
        {
            {"Unlockable", &SkillSlotViewModel::_unlockable},
            {"Image", &SkillSlotViewModel::_image},
            {"Button", &SkillSlotViewModel::_button},
        });

// Takes any dragged footballer and hands him to the operation that its Action names.
class DropPlayerHandler final : public ui::DropHandler<engine::Ref<VOPlayer>> {
public:
    static const engine::Table kTable;
};

const engine::Table DropPlayerHandler::kTable =
    engine::Describe<DropPlayerHandler, ui::BaseDropHandler>("DropPlayerHandler");

}
}
