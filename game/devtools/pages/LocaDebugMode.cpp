#include "core/Localization.h"
#include "devtools/view/AbstractDebugMode.h"

namespace devtools {
namespace {

class LocaDebugMode final : public AbstractDebugMode {
public:
    LocaDebugMode()
        : AbstractDebugMode("Loca", "Localization based things", 11)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        overlay::Label("Version:" + core::Loca::Get("loca_version"));
        if (_ensuredLoca.Ensured())
            overlay::Label("Current size:" + std::to_string(_ensuredLoca->CurrentSize()));
        LabelledField("Search key:", _toFind);
        if (overlay::Button("Resolve"))
            _found = _toFind.empty() ? "" : core::Loca::Get(_toFind);
        overlay::Label("Last resolved:" + _found);
    }

    core::EnsuredService<core::ILocalization> _ensuredLoca;
    std::string _toFind, _found;
};

const RegisteredPage<LocaDebugMode> kPage(PagePlace::Loca);

}
}
