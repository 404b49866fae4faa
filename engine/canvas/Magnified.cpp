#include "engine/canvas/Magnified.h"

#include "engine/scene/Object.h"

namespace engine {

const Table Magnified::kTable = Describe<Magnified, Component>("Magnified", {{"Times", &Magnified::Times}});

float Magnified::Of(const Object& object)
{
    const Magnified* const above = All().empty() ? nullptr : object.GetAbove<Magnified>();
    return above ? above->Times : 1;
}

}
