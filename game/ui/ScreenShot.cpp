#include "core/Localization.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "engine/text/TextBlock.h"
#include "ui/text/FadingText.h"

#include <fmt/format.h>

#include <cstdlib>
#include <regex>

namespace ui {
namespace {

namespace fs = std::filesystem;

fs::path Home()
{
    const char* const home = std::getenv("HOME");
    return home ? home : ".";
}

// The user's own, whatever it is called in his language.
fs::path PicturesFolder()
{
    const fs::path user = Home();
    const char* const settings = std::getenv("XDG_CONFIG_HOME");
    const std::string folders =
        engine::ReadFile((settings ? fs::path(settings) : user / ".config") / "user-dirs.dirs").value_or("");
    std::smatch named;
    if (std::regex_search(folders, named, std::regex(R"re(XDG_PICTURES_DIR="\$HOME/([^"]+)")re")))
        return user / named[1].str();
    return user / "Pictures";
}

// Saves what is on the screen when its key is pressed.
class ScreenShot final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Update(float) override
    {
        if (!engine::Input::Current().WentDownKey(_key) || !engine::Renderer::Find())
            return;
        const fs::path folder = PicturesFolder();
        std::error_code fault; // WriteFile reports it.
        fs::create_directories(folder, fault);
        fs::path file;
        do
            file = folder / fs::path(fmt::format("{}{}{}", _prefix, _counter++, _suffix)).filename();
        while (fs::exists(file));
        if (engine::WriteFile(file, engine::Renderer::Find()->Picture()->ToPng())) {
            engine::Log(engine::LogKind::Log, "saved " + file.string());
            Tell("screenshot_saved", file);
        } else {
            Tell("screenshot_failed", folder);
        }
    }

    // Shows where the picture is, once the game has its texts.
    void Tell(const std::string& key, const fs::path& place)
    {
        if (!_bus.Ensured() || !core::Loca::Exists(key))
            return;
        const fs::path shown = "~" / place.lexically_relative(Home());
        const std::string text = core::Loca::Get(key, {{"place", engine::WithoutMarkup(shown.string())}});
        _bus->Publish(
            ShowFadingTextMessage{this, text, 4, 0.5f, FadingTextSortLayer::Overlay, "PictureSaved"});
    }

    engine::Key _key = engine::Key::F12;
    std::string _prefix = "Screenshot_", _suffix = ".png";
    int _counter = 1;
    core::EnsuredService<core::IMessageBus> _bus;
};

const engine::Table ScreenShot::kTable = engine::Describe<ScreenShot, engine::Component>("ScreenShot",
    {
        {"Key", &ScreenShot::_key},
        {"Prefix", &ScreenShot::_prefix},
        {"Suffix", &ScreenShot::_suffix},
        {"Counter", &ScreenShot::_counter},
    });

}
}
