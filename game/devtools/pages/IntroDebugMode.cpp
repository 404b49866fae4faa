#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "guidance/cutscenes/CutsceneManager.h"

namespace devtools {
namespace {

// Asks for the cutscenes. Each waits until the main window is free.
class IntroDebugMode final : public AbstractDebugMode {
public:
    IntroDebugMode()
        : AbstractDebugMode("Intro", "Debugs the different intro 'cutscenes'.", 2)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        PrintStarter("Start Welcome Cutscene", "welcome_cutscene");
        PrintStarter("Start Promotion Cutscene", "promotion_cutscene");
    }

    void PrintStarter(const char* text, const char* cutscene)
    {
        if (WideButton(text, RunningClub()))
            _bus->Publish(guidance::StartCutsceneMessage{{this, cutscene}});
    }

    core::EnsuredService<core::IMessageBus> _bus;
};

const RegisteredPage<IntroDebugMode> kPage(PagePlace::Intro);

}
}
