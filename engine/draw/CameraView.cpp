/*
 * Gathers what one camera draws: light, meshes, shapes, contact shadows and painted lists. Collect
 * stores ToClip first, because the later steps cull and place things with it, then fills the lists
 * and sorts them for drawing. Note walks the result and records the values that the picture
 * depends on. The lists hold plain pointers to meshes, materials and renderers, so a view is valid
 * only as long as those live.
 */
#include "engine/draw/CameraView.h"

#include "engine/scene/Object.h"

#include <glm/gtc/matrix_access.hpp>

#include <algorithm>
#include <limits>

namespace engine {
namespace {

// Sums and differences of the matrix rows give the six planes of the view, with normals that point
// inwards. The last term is how far the box reaches along the normal: a centre 3 outside with a
// reach of 2 gives -1 and is out, with a reach of 4 it gives 1 and stays. A box near an edge of
// the view may stay although it is not seen, which costs only a draw.
bool IsInView(const glm::mat4& toClip, const Bounds& bounds)
{
    const glm::vec3 centre = bounds.Centre(), half = bounds.Size() * 0.5f;
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {1.f, -1.f}) {
            const glm::vec4 plane = glm::row(toClip, 3) + side * glm::row(toClip, axis);
            const glm::vec3 normal(plane);
            if (glm::dot(normal, centre) + plane.w + glm::dot(glm::abs(normal), half) < 0)
                return false;
        }
    }
    return true;
}

}

void CameraView::Collect(const Camera& camera, const glm::mat4& toClip)
{
    ToClip = toClip;
    Solid.clear();
    Clear.clear();
    _joints.clear();
    CollectLight();
    CollectMeshes(camera);
    CollectShapes(camera);
    std::ranges::stable_sort(Solid, std::less(), &Thing::Distance); // what is hidden costs less
    // What blends must be drawn over what lies behind it, so the farthest comes first.
    std::ranges::stable_sort(Clear, std::greater(), &Thing::Distance);
    // This has to follow the sort: it moves the things on top to the end and, being stable, keeps
    // both parts ordered by distance.
    std::ranges::stable_partition(Clear, [](const Thing& thing) { return !thing.Look->IsOnTop; });
    CollectShadows(camera);
    CollectPainted(camera);
}

void CameraView::CollectLight()
{
    // Only the first light counts. Without one, a fixed direction from above is used.
    const engine::Light* const light = engine::Light::All().empty() ? nullptr : engine::Light::All().front();
    Light = light ? Lighting(*light) : Lighting();
    LightDirection = light ? light->Transform().Forward() : glm::normalize(glm::vec3(-0.4f, -1, -0.5f));
}

void CameraView::CollectMeshes(const Camera& camera)
{
    // Stands in for a missing material. It is static because the things keep its address beyond
    // this call.
    static const Ref<Material> plain = MakeRef<Material>();
    const glm::vec3 eye = camera.Transform().Position();
    for (const MeshRenderer* renderer : MeshRenderer::All()) {
        if (!camera.Sees(renderer->GetObject().Layer()) || !renderer->Mesh.Get())
            continue;
        const Bounds bounds = renderer->Bounds();
        if (!IsInView(ToClip, bounds))
            continue;
        const Material& look = renderer->Material.Get() ? *renderer->Material : *plain;
        // A thing remembers its joints as a start and a count, not as a pointer, because _joints
        // still grows and may move its contents.
        const size_t first = _joints.size();
        renderer->CollectJoints(_joints);
        (look.Blend == Blend::Solid ? Solid : Clear)
            .push_back({renderer->Mesh.Get().Get(), &look, renderer, glm::distance(eye, bounds.Centre()),
                first, _joints.size() - first});
    }
}

void CameraView::CollectShapes(const Camera& camera)
{
    const glm::vec3 eye = camera.Transform().Position();
    size_t count = 0;
    for (const ShapeRenderer* renderer : ShapeRenderer::All()) {
        if (!camera.Sees(renderer->GetObject().Layer()))
            continue;
        // Meshes are used again in the next frame and added only when they run out. The count
        // rises only for a shape that is kept, so one that is empty or out of view leaves its mesh
        // to the next.
        if (count == _shapes.size())
            _shapes.emplace_back();
        Mesh& mesh = _shapes[count];
        mesh.Clear();
        renderer->Shape(camera, mesh);
        if (mesh.Indices.empty() || !IsInView(ToClip, mesh.Bounds()))
            continue;
        // Shapes are sorted with what blends, whatever their material says. The null renderer
        // tells Note to record their vertices.
        Clear.push_back({&mesh, &renderer->Look(), nullptr, glm::distance(eye, mesh.Bounds().Centre())});
        ++count;
    }
}

void CameraView::CollectShadows(const Camera& camera)
{
    Shadows.Clear();
    for (const ContactShadow* shadow : ContactShadow::All()) {
        if (!camera.Sees(shadow->GetObject().Layer()))
            continue;
        const glm::vec3 place = shadow->Transform().Position();
        // A shadow shrinks and fades with height, and below the ground it counts as lying on it.
        // With a radius of 0.5 and a height of 2, nearness is 1 / (1 + 2 / 2) = 0.5, so the radius
        // becomes 0.25 and the strength half.
        const float height = std::max(place.y - shadow->Ground, 0.f);
        const float nearness = 1 / (1 + height / (4 * shadow->Radius));
        const float radius = shadow->Radius * nearness;
        const Pixel colour{
            8, 20, 30, static_cast<uint8_t>(255 * std::clamp(shadow->Strength * nearness, 0.f, 1.f))};
        const auto first = static_cast<uint32_t>(Shadows.Vertices.size());
        // Each corner serves twice: as the texture coordinate, and stretched from 0..1 to -1..1 as
        // the offset from the middle. The two triangles share the first and third corner.
        for (const glm::vec2 corner : {glm::vec2(0, 1), glm::vec2(1, 1), glm::vec2(1, 0), glm::vec2(0, 0)}) {
            const glm::vec2 side = (corner * 2.f - 1.f) * radius;
            Shadows.Vertices.push_back(
                {{place.x + side.x, shadow->Ground, place.z + side.y}, {0, 1, 0}, corner, colour});
        }
        Shadows.AddTriangle(first, first + 1, first + 2);
        Shadows.AddTriangle(first, first + 2, first + 3);
    }
}

void CameraView::CollectPainted(const Camera& camera)
{
    std::vector<Painted*> painted;
    for (Painted* entry : PaintedEntry::All()) {
        if (entry->IsPainted() && camera.Sees(entry->PaintLayer()))
            painted.push_back(entry);
    }
    // Entries of equal order stay in the order in which All() lists them.
    std::ranges::stable_sort(painted, {}, &Painted::PaintOrder);
    Lists.clear();
    // The address of what Paint returns is kept, so it has to stay in place until the lists are
    // drawn.
    for (Painted* entry : painted)
        Lists.push_back({&entry->Paint(), ToClip * entry->PaintToWorld(), entry->PaintOrder()});
}

void CameraView::Note(PictureNotes& notes) const
{
    notes.Add(ToClip);
    if (SeesWorld()) {
        notes.Add(Light);
        notes.Add(LightDirection);
        notes.AddAll(std::span(Shadows.Vertices));
    }
    for (const std::vector<Thing>* const things : {&Solid, &Clear}) {
        // The size marks where one list ends, so a thing that moves from Solid to Clear changes
        // the notes.
        notes.Add(things->size());
        for (const Thing& thing : *things)
            Note(thing, notes);
    }
    NoteLists(notes, std::numeric_limits<int>::min());
}

void CameraView::NoteLists(PictureNotes& notes, int above) const
{
    // Lists at or below the given order are left out. Note passes the smallest int to take in the
    // ones above it.
    for (const List& list : Lists) {
        if (list.Order <= above)
            continue;
        notes.Add(list.Content->Version);
        notes.Add(list.ToClip);
        // A batch without a texture adds 0, so that the number of notes does not depend on it.
        for (const PaintBatch& batch : list.Content->Batches)
            notes.Add(batch.Texture ? batch.Texture->Version() : 0);
    }
}

void CameraView::Note(const Thing& thing, PictureNotes& notes) const
{
    const Material& look = *thing.Look;
    notes.Add(look.Colour);
    for (const auto& [name, colour] : look.Colours) {
        notes.AddAll(std::span(name));
        notes.Add(colour);
    }
    notes.Add(look.Texture.Get() ? look.Texture->Version() : 0);
    notes.Add(look.TextureOffset);
    notes.Add(look.TextureScale);
    for (const bool is : {look.IsPattern, look.Shines, look.IsOnTop, look.Blend == Blend::Added})
        notes.Add(is);
    // For a mesh with a renderer, its version, place and joints stand in for the vertices, which
    // spares reading them all.
    if (thing.Renderer) {
        notes.Add(thing.Shape->Version());
        notes.Add(thing.Renderer->Transform().ToWorld());
        notes.AddAll(JointsOf(thing));
    } else {
        notes.AddAll(std::span(thing.Shape->Vertices)); // made anew in each frame, mostly the same
        notes.AddAll(std::span(thing.Shape->Indices));
    }
}

}
