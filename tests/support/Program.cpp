#include "support/Program.h"

#include <gtest/gtest.h>

namespace test {

LogWatch::LogWatch()
    : _subscription(engine::OnLog().Subscribe([this](const engine::LogEntry& entry) {
        _entries.push_back(entry);
        if (entry.Kind != engine::LogKind::Log && entry.Kind != engine::LogKind::Warning)
            _errors.push_back(entry.Text);
    }))
{
}

LogWatch::~LogWatch()
{
    for (const std::string& error : _errors)
        ADD_FAILURE() << "logged as an error: " << error;
}

std::vector<std::string> LogWatch::TakeErrors() { return std::exchange(_errors, {}); }

engine::Object& Program::Add(std::string_view prefab)
{
    return engine::Instantiate(*engine::Prefab::Parse(prefab), Runtime.Root());
}

void Program::Frames(int count, double seconds)
{
    for (int i = 0; i < count; ++i) {
        Clock.Advance(seconds);
        Runtime.Step();
    }
}

}
