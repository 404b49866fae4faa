#pragma once

#include <string>

namespace triggers {

class Condition;
struct VOCondition;

// How a condition is shown. What a kind does not have is empty.
struct ConditionDisplay {
    std::string TaskText; // "Score 3 goals"
    std::string Tooltip; // "Goals in duels and league matches count."; some kinds say the task again
    std::string Icon; // the name of a sprite
};

ConditionDisplay DisplayOf(const VOCondition& condition);
std::string GetProgressText(const Condition& condition); // Returns "Win 3 matches 1/3".
std::string GetProgressNumberText(int current, int target); // Returns "1/3".

}
