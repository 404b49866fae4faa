#pragma once

#include "core/Services.h"

#include <string>

namespace feedback {

// Plays the sounds of the interface and of the match by name.
class ISoundManager : public core::IService {
public:
    virtual void PlaySound(const std::string& name) = 0;
};

// The one piece of music that plays.
class IMusicManager : public core::IService {
public:
    // Fades over to another and returns what played before; empty when nothing did.
    virtual std::string SetSoundLoop(const std::string& name, float fadeSpeed) = 0;
};

}
