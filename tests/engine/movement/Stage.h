#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/scene/Runtime.h"

#include <string>
#include <vector>

namespace engine {

// A running program whose time is turned by hand, and what it complained about.
struct Stage {
    ManualClock Clock;
    engine::Runtime Runtime{Clock};
    std::vector<std::string> Complaints;
    Subscription Listening =
        OnLog().Subscribe([this](const LogEntry& entry) { Complaints.push_back(entry.Text); });

    void Pass(double seconds, double frame = 0.1)
    {
        for (double passed = 0; passed < seconds - 1e-6; passed += frame) {
            Clock.Advance(frame);
            Runtime.Step();
        }
    }
};

// Writes down what it is asked to do.
struct Diary : Component {
    float Alpha = 1;
    Colour Tint;
    std::vector<std::string> Calls;
    int Changes = 0;

    void FieldsChanged() override { ++Changes; }
    void Opened() { Calls.push_back("Opened"); }
    void Closed()
    {
        Calls.push_back("Closed");
        GetObject().SetActive(false);
    }
    void Say(const std::string& word) { Calls.push_back(word); }

    static const Table kTable;
};

}
