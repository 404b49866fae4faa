#include "engine/base/Files.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "support/Game.h"
#include "support/TemporaryFolder.h"

#include <cstdlib>
#include <optional>

namespace test {
namespace {

// Many tests may share a process. Each finds an empty data folder, apart from the player's, the usual screen
// and the first day.
class FreshStart : public testing::EmptyTestEventListener {
public:
    FreshStart()
    {
        setenv("LC_ALL", "C.UTF-8", 1); // Tests read English words, whatever the desktop speaks.
        Renew();
    }

private:
    void OnTestStart(const testing::TestInfo&) override
    {
        Renew();
        TurnBackServerClock(); // Renew may run before that clock is made.
    }
    void Renew()
    {
        _folder.emplace();
        engine::SetDataFolder(_folder->Path());
        engine::Screen::Current() = {};
        engine::Input::Current() = {};
    }

    std::optional<TemporaryFolder> _folder;
};

const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new FreshStart); // The tests' program owns it.
    return true;
}();

}
}
