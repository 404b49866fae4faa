#pragma once

#include "engine/draw/Light.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Paint.h"
#include "engine/draw/PictureNotes.h"

#include <deque>
#include <span>
#include <vector>

namespace engine {

// What a camera sees in this frame, ready to be drawn.
class CameraView {
public:
    struct Thing {
        const Mesh* Shape;
        const Material* Look;
        const MeshRenderer* Renderer; // null: the shape is in world space
        float Distance;
        size_t FirstJoint = 0, JointCount = 0;
    };
    struct List {
        const PaintList* Content;
        glm::mat4 ToClip;
        int Order;
    };

    void Collect(const Camera& camera, const glm::mat4& toClip);
    void Note(PictureNotes& notes) const;
    void NoteLists(PictureNotes& notes, int above) const; // only those of a higher order

    bool SeesWorld() const { return !Solid.empty() || !Clear.empty(); }
    std::span<const glm::mat4> JointsOf(const Thing& thing) const
    {
        return std::span(_joints).subspan(thing.FirstJoint, thing.JointCount);
    }

    glm::mat4 ToClip{1};
    Lighting Light;
    glm::vec3 LightDirection{0};
    std::vector<Thing> Solid, Clear; // from near to far, and from far to near
    Mesh Shadows; // on the ground
    std::vector<List> Lists; // in their order

private:
    void CollectMeshes(const Camera& camera);
    void CollectShapes(const Camera& camera);
    void CollectShadows(const Camera& camera);
    void CollectPainted(const Camera& camera);
    void CollectLight();
    void Note(const Thing& thing, PictureNotes& notes) const;

    std::vector<glm::mat4> _joints;
    std::deque<Mesh> _shapes; // of those that are made anew for each camera
};

}
