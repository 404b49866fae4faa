#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "friends/FriendsManager.h"
#include "park/visitors/VisitorManager.h"

namespace devtools {
namespace {

class VisitorDebugMode final : public AbstractDebugMode {
public:
    VisitorDebugMode()
        : AbstractDebugMode("Visitors", "Allows you to spawn visitors", 100)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        LabelledField("Count:", _countText);
        const std::optional<int> count = WholeNumberOf(_countText);
        if (WideButton("Spawn Visitors", count && RunningClub()))
            _visitors->DebugSpawnVisitor(*count);
        if (WideButton("Spawn Friend Visitors", count && _friends.Ensured()))
            _friends->DebugSpawnVisitor(*count);
        if (RunningClub())
            overlay::Label("On the grounds: " + std::to_string(_visitors->Visitors().size())
                + ". Visitors need the paths of scenes/grounds.");
    }

    core::EnsuredService<park::IVisitorManager> _visitors;
    core::EnsuredService<friends::IFriendsManager> _friends;
    std::string _countText = "1";
};

const RegisteredPage<VisitorDebugMode> kPage(PagePlace::Visitors);

}
}
