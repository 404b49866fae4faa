#pragma once

#include "engine/overlay/Overlay.h"
#include "support/Hand.h"

#include <string>
#include <vector>

namespace test {

// Reads and uses what engine::Overlay shows, with the pointer and the keys.
class Developer {
public:
    Developer(Program& program, Hand& hand);

    void OpenPage(const std::string& name); // Shows the debug view with that page.

    static std::vector<std::string> Labels();
    static std::vector<std::string> Buttons(); // the pale ones too
    static bool Says(const std::string& part); // Returns whether a label contains it.
    static std::string LabelAfter(const std::string& start); // Returns the rest of the label that starts so.
    static bool IsPale(const std::string& button);
    static std::string FieldAfter(const std::string& label);

    // These scroll to the item first, and throw when there is none.
    void Press(const std::string& button);
    void PressButton(size_t number); // counted as in Buttons
    // Replaces the text of the field behind a label, or of the first field when the label is empty.
    void Write(const std::string& label, const std::string& text);

private:
    void Click(size_t item);

    Program& _program;
    Hand& _hand;
};

}
