#include "devtools/view/Debugging.h"

#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "world/GameEntity.h"

#include <fmt/format.h>

#include <map>

namespace devtools {
namespace {

constexpr double kGarbageInterval = 5; // seconds

// Tells what the heap could give back, and how many entities and modules of each class are alive.
std::string GarbageReport()
{
    int entities = 0;
    std::map<std::string, int> modules;
    for (const engine::Living* const living : engine::HandleBase::All()) {
        if (dynamic_cast<const world::GameEntity*>(living))
            ++entities;
        else if (dynamic_cast<const world::IGameEntityModule*>(living))
            ++modules[engine::TypeName(typeid(*living))];
    }
    std::string report = fmt::format("[GC]Collected {} kBytes of Garbage\nInstances of GameEntity: {}",
        engine::Memory::Trim() / 1024, entities);
    for (const auto& [name, count] : modules)
        report += fmt::format("\nInstances of {}: {}", name.substr(name.rfind(':') + 1), count);
    return report;
}

}

const engine::Table Debugging::kTable = engine::Describe<Debugging, engine::Component>("Debugging",
    {
        {"LogGarbage", &Debugging::LogGarbage},
        {"LogGarbageOnce", &Debugging::LogGarbageOnce},
    });

void Debugging::Created()
{
    Instance = this;
    engine::Instantiate(*engine::Prefab::Load("devtools/DebugPanel"), engine::Runtime::Current().Root());
}

void Debugging::Started() { StartRoutine(ReportGarbage()); }

void Debugging::Init(const app::ServiceConfig& config)
{
    _config = config.Config();
    if (_config->Debug)
        SetExtendedInfo(_config->Debug->Extended);
}

void Debugging::SetExtendedInfo(bool isShown)
{
    if (isShown && !_extendedInfo)
        _extendedInfo = &GetObject().AddComponent(*engine::Table::Find("ExtendedDebugInfo"));
    else if (!isShown && _extendedInfo)
        std::exchange(_extendedInfo, nullptr)->Destroy();
}

engine::Routine Debugging::ReportGarbage()
{
    for (;;) {
        co_await engine::Seconds(kGarbageInterval);
        if (std::exchange(LogGarbageOnce, false) || LogGarbage)
            engine::Log(engine::LogKind::Log, GarbageReport());
    }
}

}
