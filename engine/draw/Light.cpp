/*
 * Lists the fields of Light and ContactShadow by name, each table naming Component as its base.
 * Light's four colours are inherited from Lighting.
 */
#include "engine/draw/Light.h"

namespace engine {

const Table Light::kTable = Describe<Light, Component>("Light",
    {
        {"Key", &Light::Key},
        {"Above", &Light::Above},
        {"Around", &Light::Around},
        {"Below", &Light::Below},
    });

const Table ContactShadow::kTable = Describe<ContactShadow, Component>("ContactShadow",
    {
        {"Radius", &ContactShadow::Radius},
        {"Strength", &ContactShadow::Strength},
        {"Ground", &ContactShadow::Ground},
    });

}
