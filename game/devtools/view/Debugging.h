#pragma once

#include "app/ServiceConfig.h"
#include "engine/scene/Component.h"

#include <optional>
#include <string>

namespace devtools {

// Stands on the object of Bootstrap in a development run. It brings the request panel, switches the extended
// info, and reports on the heap when asked to.
class Debugging final : public engine::Component {
public:
    static inline engine::Handle<Debugging> Instance;

    bool LogGarbage = false; // every five seconds
    bool LogGarbageOnce = false; // within five seconds; then it is switched off

    void Init(const app::ServiceConfig& config);
    const std::optional<app::ConfigData>& Config() const { return _config; } // Empty before Init.
    void SetExtendedInfo(bool isShown);

    static const engine::Table kTable;

private:
    void Created() override;
    void Started() override;
    engine::Routine ReportGarbage();

    std::optional<app::ConfigData> _config;
    engine::Handle<engine::Component> _extendedInfo;
};

}
