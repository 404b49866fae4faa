#include "app/UserManager.h"
#include "app/UserMessages.h"
#include "core/StringUtils.h"
#include "engine/canvas/Label.h"
#include "model/economy/BalanceRules.h"
#include "ui/ViewModelBehavior.h"

namespace start {
namespace {

using namespace ui;

// The club's name, level and money, or as much of them as the prefab has labels for.
class ClubBar final : public ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<app::UserDataReceivedMessage>([this](auto& message) { Show(*message.UserData); });
        On<economy::BalanceChanged>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh()
    {
        if (_userManager.Ensured() && _userManager->User())
            Show(*_userManager->User());
    }

    void Show(const app::IUser& user)
    {
        Show(_name, engine::WithoutMarkup(user.Username));
        Show(_level, std::to_string(user.CurrentLevel));
        Show(_money, AmountOf(user, economy::Currency::Default));
        Show(_premium, AmountOf(user, economy::Currency::Premium));
    }

    static void Show(const engine::Handle<engine::Label>& label, const std::string& text)
    {
        if (label)
            label->SetText(text);
    }

    static std::string AmountOf(const app::IUser& user, economy::Currency currency)
    {
        const auto found = user.Balance.Amounts.find(currency);
        return core::StringUtils::FormatNumber(found == user.Balance.Amounts.end() ? 0 : found->second);
    }

    engine::Handle<engine::Label> _name, _level, _money, _premium;
    core::EnsuredService<app::IUserManager> _userManager;
};

const engine::Table ClubBar::kTable = engine::Describe<ClubBar, ViewModelBehavior>("ClubBar",
    {
        {"Name", &ClubBar::_name},
        {"Level", &ClubBar::_level},
        {"Money", &ClubBar::_money},
        {"Premium", &ClubBar::_premium},
    });

}
}
