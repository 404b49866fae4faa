#pragma once

#include "guidance/dialogues/DialoguePlayer.h"

#include <string>
#include <vector>

namespace guidance {

// Writes down all that one player tells, for a developer to read.
class DialogueDebugText {
public:
    explicit DialogueDebugText(DialoguePlayer& player);
    DialogueDebugText(const DialogueDebugText&) = delete;

    const std::string& GetDebugText() const { return _text; }

private:
    std::string _text = "-------------------------------\nBeginning New Player:\n";
    std::vector<engine::Subscription> _tokens;
};

}
