#include "engine/draw/WorldPass.h"

#include "engine/scene/Object.h"

#include <fmt/format.h>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cstddef>
#include <utility>

namespace engine {
namespace {

// Its sizes are kMostParts and kMostJoints.
constexpr const char* kVertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 texturePlace;
layout(location = 3) in vec4 colour;
layout(location = 4) in uvec4 bones;
layout(location = 5) in vec4 weights;
layout(location = 6) in uint part;

layout(std140) uniform Joints { mat4 joints[128]; };
uniform mat4 toClip, toWorld;
uniform vec4 firstColours[16], secondColours[16];
uniform vec4 textureMove;
uniform vec3 lightDirection, key, above, around, below;
uniform bool shines;

out vec2 place;
out vec4 first, second;

void main()
{
    mat4 move = toWorld;
    if (BENDS && weights.x > 0) {
        vec4 share = weights / dot(weights, vec4(1));
        move = joints[bones.x] * share.x + joints[bones.y] * share.y + joints[bones.z] * share.z
            + joints[bones.w] * share.w;
    }
    gl_Position = toClip * (move * vec4(position, 1));

    vec3 up = normalize(mat3(move) * normal);
    vec3 soft = mix(around, up.y > 0 ? above : below, abs(up.y));
    vec4 light = vec4(shines ? vec3(1) : soft + key * max(-dot(up, lightDirection), 0), 1);
    first = colour * firstColours[part] * light;
    second = colour * secondColours[part] * light;
    place = texturePlace * textureMove.zw + textureMove.xy;
}
)";

constexpr const char* kFragmentShader = R"(
uniform sampler2D picture;
uniform bool isPattern;
uniform float cover;

in vec2 place;
in vec4 first, second;
out vec4 result;

void main()
{
    vec4 texel = HAS_PICTURE ? texture(picture, place) : vec4(1);
    if (HAS_PICTURE && isPattern)
        result = vec4(mix(first.rgb, second.rgb, texel.r) * (1 - texel.g) * first.a, first.a);
    else
        result = texel * vec4(first.rgb * first.a, first.a);
    result.a *= cover;
}
)";

template <class M>
void Place(GLuint index, GLint count, GLenum kind, GLboolean isShare, M MeshVertex::*member)
{
    const auto* offset = reinterpret_cast<const void*>(&(static_cast<MeshVertex*>(nullptr)->*member));
    glEnableVertexAttribArray(index);
    if (kind != GL_FLOAT && !isShare)
        glVertexAttribIPointer(index, count, kind, sizeof(MeshVertex), offset);
    else
        glVertexAttribPointer(index, count, kind, isShare, sizeof(MeshVertex), offset);
}

glm::vec4 Times(const Colour& a, const Colour& b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }

}

// The mesh on the card.
class MeshCard {
public:
    static void Bind(const Mesh& mesh)
    {
        std::shared_ptr<void>& content = mesh._card.Content;
        if (!content || !static_cast<gl::Geometry*>(content.get())->Array.IsAlive())
            content = std::make_shared<gl::Geometry>();
        gl::Geometry& sent = *static_cast<gl::Geometry*>(content.get());
        glBindVertexArray(sent.Array);
        if (sent.Version == mesh.Version())
            return;
        sent.Send(std::as_bytes(std::span(mesh.Vertices)), mesh.Indices);
        if (!sent.Version) {
            Place(0, 3, GL_FLOAT, GL_FALSE, &MeshVertex::Position);
            Place(1, 3, GL_FLOAT, GL_FALSE, &MeshVertex::Normal);
            Place(2, 2, GL_FLOAT, GL_FALSE, &MeshVertex::Texture);
            Place(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, &MeshVertex::Colour);
            Place(4, 4, GL_UNSIGNED_BYTE, GL_FALSE, &MeshVertex::Joints);
            Place(5, 4, GL_UNSIGNED_BYTE, GL_TRUE, &MeshVertex::Weights);
            Place(6, 1, GL_UNSIGNED_INT, GL_FALSE, &MeshVertex::Part);
        }
        sent.Version = mesh.Version();
    }
};

WorldPass::WorldPass()
{
    glBindBuffer(GL_UNIFORM_BUFFER, _jointBuffer);
    glBufferData(GL_UNIFORM_BUFFER, kMostJoints * sizeof(glm::mat4), nullptr, GL_DYNAMIC_DRAW);
    _shadowLook.Texture = SoftSpot();
    _shadowLook.Blend = Blend::Mixed;
    _shadowLook.Shines = true;
}

void WorldPass::SetLight(const gl::Program& program) const
{
    const auto set = [&](const char* uniform, const Colour& colour) {
        glUniform3f(program.Place(uniform), colour.R, colour.G, colour.B);
    };
    set("key", _view->Light.Key);
    set("above", _view->Light.Above);
    set("around", _view->Light.Around);
    set("below", _view->Light.Below);
    glUniform3fv(program.Place("lightDirection"), 1, glm::value_ptr(_view->LightDirection));
}

void WorldPass::SetColours(const gl::Program& program, const Mesh& mesh, const Material& look)
{
    std::array<glm::vec4, kMostParts> first, second;
    const size_t count = std::clamp<size_t>(mesh.Parts.size(), 1, kMostParts);
    for (size_t part = 0; part < count; ++part) {
        static const Colour white;
        const Colour* one = part < mesh.Parts.size() ? look.Colours.Find(mesh.Parts[part]) : nullptr;
        const Colour* two = part < mesh.Parts.size() ? look.Colours.Find(mesh.Parts[part] + "2") : nullptr;
        first[part] = Times(look.Colour, one ? *one : white);
        second[part] = two ? Times(look.Colour, *two) : first[part];
    }
    glUniform4fv(program.Place("firstColours"), static_cast<GLsizei>(count), glm::value_ptr(first[0]));
    glUniform4fv(program.Place("secondColours"), static_cast<GLsizei>(count), glm::value_ptr(second[0]));
}

// Without a graphics card both ways of a shader's `if` are worked through. So the grass, which fills the
// screen, gets a program that knows nothing of pictures, and the crowd one that knows nothing of bones.
const gl::Program& WorldPass::Use(bool bends, bool hasPicture)
{
    std::optional<gl::Program>& program = _programs[bends][hasPicture];
    if (!program) {
        const std::string head =
            fmt::format("#version 330 core\n#define BENDS {}\n#define HAS_PICTURE {}\n", bends, hasPicture);
        program.emplace((head + kVertexShader).c_str(), (head + kFragmentShader).c_str());
        if (bends)
            glUniformBlockBinding(*program, glGetUniformBlockIndex(*program, "Joints"), 0);
    }
    if (std::exchange(_used, &*program) != &*program) {
        program->Use();
        glUniformMatrix4fv(program->Place("toClip"), 1, GL_FALSE, glm::value_ptr(_view->ToClip));
        SetLight(*program);
    }
    return *program;
}

void WorldPass::Draw(const CameraView::Thing& thing, DrawFigures& figures)
{
    const Material& look = *thing.Look;
    MeshCard::Bind(*thing.Shape);
    const bool hasPicture = look.Texture.Get() || look.IsPattern;
    if (hasPicture)
        TextureCard::Bind(look.Texture.Get(), GL_REPEAT);
    (look.IsOnTop ? glDisable : glEnable)(GL_DEPTH_TEST);

    std::span<const glm::mat4> joints = _view->JointsOf(thing);
    joints = joints.first(std::min(joints.size(), kMostJoints));
    if (!joints.empty() && !std::ranges::equal(joints, _sentJoints)) { // the parts of a figure share them
        glBufferSubData(GL_UNIFORM_BUFFER, 0, static_cast<GLsizeiptr>(joints.size_bytes()), joints.data());
        _sentJoints.assign(joints.begin(), joints.end());
    }

    const gl::Program& program = Use(!joints.empty(), hasPicture);
    SetColours(program, *thing.Shape, look);
    const glm::mat4 toWorld = thing.Renderer ? thing.Renderer->Transform().ToWorld() : glm::mat4(1);
    glUniformMatrix4fv(program.Place("toWorld"), 1, GL_FALSE, glm::value_ptr(toWorld));
    glUniform1i(program.Place("isPattern"), look.IsPattern);
    glUniform1i(program.Place("shines"), look.Shines);
    glUniform1f(program.Place("cover"), look.Blend == Blend::Added ? 0.f : 1.f);
    glUniform4f(program.Place("textureMove"), look.TextureOffset.x, look.TextureOffset.y, look.TextureScale.x,
        look.TextureScale.y);

    const auto count = static_cast<GLsizei>(thing.Shape->Indices.size());
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
    figures.Calls += 1;
    figures.Triangles += count / 3;
}

void WorldPass::Draw(const CameraView& view, DrawFigures& figures)
{
    _view = &view;
    _used = nullptr;
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _jointBuffer);

    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    for (const CameraView::Thing& thing : view.Solid)
        Draw(thing, figures);

    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    if (!view.Shadows.Indices.empty())
        Draw({&view.Shadows, &_shadowLook, nullptr, 0}, figures);
    for (const CameraView::Thing& thing : view.Clear) {
        // Without the depth test, the back of a model would show through its front.
        (thing.Renderer && thing.Look->IsOnTop ? glEnable : glDisable)(GL_CULL_FACE);
        Draw(thing, figures);
    }
    glDisable(GL_CULL_FACE);
}

}
