#pragma once

namespace animation {
struct AutoAnimationConfig;
}

namespace match {

// The frames of a footballer's animations decide matches. This throws ArgumentError, and names the fault,
// unless each one that the rules ask for begins at once when it is asked for, and each kick lets the ball go.
void CheckFootballerAnimations(const animation::AutoAnimationConfig& actor);

}
