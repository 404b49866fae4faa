#pragma once

#include "park/paths/PathManager.h"
#include "world/EntityModules.h"

namespace park {

// What an agent who walks on the paths has beside his place: the way he faces, and whether he is seen. The
// heading is not the spatial rotation, which would turn his cells. Points are those of the world, and their
// height is ignored.
class WalkerModule final : public world::IGameEntityModule {
public:
    explicit WalkerModule(PathManager& paths)
        : _paths(&paths)
    {
    }

    float Size = 1; // Against a figure that is two units tall. It decides only how fast his legs move.

    PathManager& Paths() const { return *_paths; }
    engine::Handle<NavRect> Rect() const; // Returns the one on which he stands, or null.

    glm::vec3 Position() const;
    float DistanceTo(const glm::vec3& point) const;
    void StepTowards(const glm::vec3& point, float distance); // He never passes the point.

    float Heading() const { return _heading; } // in radians about y, 0 along +z
    glm::vec3 Forward() const;
    void Face(const glm::vec3& point);
    // Turns him as far as he can in that time, and returns whether he faces the point then.
    bool TurnTowards(const glm::vec3& point, float seconds);

    bool IsShown() const { return _isShown; }
    void Show(bool isShown);
    engine::Event<> ShownChanged;

private:
    float AngleTo(const glm::vec3& point) const;

    engine::Handle<PathManager> _paths;
    float _heading = 0;
    bool _isShown = true;
};

}
