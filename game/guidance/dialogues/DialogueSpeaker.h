#pragma once

#include "engine/base/Colour.h"
#include "model/guidance/VODialogueTemplate.h"

namespace guidance {

// Somebody who speaks in dialogues. The manager and the player know him by Handle.
class IDialogueSpeaker {
public:
    virtual ~IDialogueSpeaker() = default;
    virtual engine::Colour SpeakerColor() const = 0; // of his bubble
    virtual guidance::SpeakerName SpeakerName() const = 0;
};

class DialogueSpeaker final : public engine::Living, public IDialogueSpeaker {
public:
    DialogueSpeaker(guidance::SpeakerName name, const engine::Colour& colour)
        : _name(name)
        , _colour(colour)
    {
    }

    engine::Colour SpeakerColor() const override { return _colour; }
    guidance::SpeakerName SpeakerName() const override { return _name; }

private:
    guidance::SpeakerName _name;
    engine::Colour _colour;
};

}
