/*
 * Describes Diary to the engine by name; Calls is left out, and tests rely on that.
 */
#include "engine/movement/Stage.h"

namespace engine {

const Table Diary::kTable = Describe<Diary, Component>("TestDiary",
    {
        {"Alpha", &Diary::Alpha},
        {"Tint", &Diary::Tint},
    },
    {
        {"Opened", &Diary::Opened},
        {"Closed", &Diary::Closed},
        {"Say", &Diary::Say},
    });

}
