#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "engine/scene/Object.h"

#include <string>
#include <vector>

namespace guidance {

NAMED_ENUM(CutsceneActor, Player, Actor1)

// An object that is lent to a cutscene. It is put back afterwards where it stood when this was made.
struct CutsceneActorReference {
    CutsceneActorReference(engine::Object& actor, CutsceneActor type)
        : ActorObject(&actor)
        , ActorType(type)
        , OriginalPosition(actor.Transform().Position())
        , OriginalRotation(actor.Transform().Rotation())
    {
    }

    void PutBack()
    {
        if (!ActorObject)
            return;
        FinalPosition = ActorObject->Transform().Position();
        ActorObject->Transform().SetPosition(OriginalPosition);
        ActorObject->Transform().SetRotation(OriginalRotation);
    }

    engine::Handle<engine::Object> ActorObject;
    CutsceneActor ActorType;
    glm::vec3 OriginalPosition;
    glm::quat OriginalRotation;
    glm::vec3 FinalPosition{0}; // where the cutscene has left it
};

struct CutsceneMessage : core::MessageBase {
    std::string CutsceneId; // a prefab of content/Prefabs/Cutscenes
    glm::vec3 Position{0};
    std::vector<CutsceneActorReference> Actors{};
};

// Asks for a cutscene. It waits for the main window and a finished tutorial, and until nothing else is shown
// or waiting. Of several that wait, the last one plays first.
//     _bus->Publish(guidance::StartCutsceneMessage{{this, "welcome_cutscene"}});
struct StartCutsceneMessage : CutsceneMessage { };
struct CutsceneStartedMessage : CutsceneMessage { };
struct CutsceneFinishedMessage : CutsceneMessage { }; // One that was broken off is not announced.

// Plays one cutscene at a time. It is a component of the start scene.
class ICutsceneManager {
public:
    virtual ~ICutsceneManager() = default;
    virtual bool IsCutscenePlaying() const = 0;
    virtual bool IsCutsceneFinished(const std::string& name) const = 0; // It is from its start on.
};

}
