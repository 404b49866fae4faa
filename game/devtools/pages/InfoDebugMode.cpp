#include "core/Localization.h"
#include "devtools/view/AbstractDebugMode.h"
#include "devtools/view/Debugging.h"
#include "devtools/view/FrameRates.h"
#include "engine/base/Device.h"
#include "model/app/ClientLoginData.h"

#include <algorithm>

namespace devtools {
namespace {

class InfoDebugMode final : public AbstractDebugMode {
public:
    InfoDebugMode()
        : AbstractDebugMode("Info", "Provides some information about the game", 12)
    {
    }

private:
    void Update() override { _rates.CountFrame(); }

    void PrintScrollViewContent() override
    {
        overlay::Label("Platform:" + engine::Device::Platform());
        overlay::Label("Version " + std::string(app::kGameVersion));
        overlay::Label("Loca:" + core::Loca::Get("loca_version"));
        if (Debugging::Instance && Debugging::Instance->Config()) {
            const app::ConfigData& config = *Debugging::Instance->Config();
            overlay::Label("Server:" + config.Remote.EndPoint.value_or(""));
            overlay::Label("CDN:" + config.Cdn.BaseURL.value_or(""));
        }
        overlay::Label("User: " + CurrentUserId());
        overlay::Label(_rates.Live);
        overlay::Label(_rates.Average);
        if (overlay::Button(
                _showCurrentObjectCount ? "Hide current component count" : "Show current component count"))
            _showCurrentObjectCount = !_showCurrentObjectCount;
        if (!_showCurrentObjectCount)
            return;
        const auto count = std::ranges::count_if(engine::HandleBase::All(), [](const engine::Living* living) {
            return dynamic_cast<const engine::Component*>(living) != nullptr;
        });
        overlay::Label("ComponentCount:" + std::to_string(count));
        overlay::Label("Watch your frames die!");
    }

    FrameRates _rates;
    bool _showCurrentObjectCount = false;
};

const RegisteredPage<InfoDebugMode> kPage(PagePlace::Info);

}
}
