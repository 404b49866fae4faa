#include "engine/draw/PaintPass.h"

#include <glm/gtc/type_ptr.hpp>

namespace engine {
namespace {

constexpr const char* kVertexShader = R"(#version 330 core
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texturePlace;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 secondColour;

uniform mat4 toClip;
uniform vec4 clip;

out vec2 place;
out vec4 first, second;
out float gl_ClipDistance[4];

void main()
{
    gl_Position = toClip * vec4(position, 0, 1);
    gl_ClipDistance[0] = position.x - clip.x;
    gl_ClipDistance[1] = position.y - clip.y;
    gl_ClipDistance[2] = clip.z - position.x;
    gl_ClipDistance[3] = clip.w - position.y;
    place = texturePlace;
    first = colour;
    second = secondColour;
}
)";

// Colours are multiplied by their opacity; `how` is engine::Paint.
constexpr const char* kFragmentShader = R"(#version 330 core
uniform sampler2D picture;
uniform int how;
uniform float alpha;

in vec2 place;
in vec4 first, second;
out vec4 result;

void main()
{
    vec4 texel = texture(picture, place);
    vec4 colour = vec4(first.rgb * first.a, first.a);
    if (how == 1)
        result = colour * texel.a;
    else if (how == 2) {
        vec2 mixed = texel.rg / max(texel.a, 0.004);
        vec4 tint = mix(first, second, mixed.r);
        result = vec4(tint.rgb * (1 - mixed.g) * tint.a, tint.a) * texel.a;
    } else if (how == 3)
        result = vec4(vec3(dot(texel.rgb, vec3(0.3, 0.59, 0.11))), texel.a) * colour;
    else
        result = texel * colour;
    result *= alpha;
    if (how == 4)
        result.a = 0;
}
)";

void Place(GLuint index, GLint count, GLenum kind, size_t offset)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, kind, kind == GL_UNSIGNED_BYTE, sizeof(PaintVertex),
        reinterpret_cast<const void*>(offset));
}

void Bind(const PaintList& list)
{
    std::shared_ptr<void>& content = list.Card.Content;
    if (!content || !static_cast<gl::Geometry*>(content.get())->Array.IsAlive())
        content = std::make_shared<gl::Geometry>();
    gl::Geometry& sent = *static_cast<gl::Geometry*>(content.get());
    glBindVertexArray(sent.Array);
    if (sent.Version == list.Version)
        return;
    sent.Send(std::as_bytes(std::span(list.Vertices)), list.Indices);
    if (!sent.Version) {
        Place(0, 2, GL_FLOAT, offsetof(PaintVertex, Position));
        Place(1, 2, GL_FLOAT, offsetof(PaintVertex, Texture));
        Place(2, 4, GL_UNSIGNED_BYTE, offsetof(PaintVertex, Colour));
        Place(3, 4, GL_UNSIGNED_BYTE, offsetof(PaintVertex, Second));
    }
    sent.Version = list.Version;
}

}

PaintPass::PaintPass()
    : _program(kVertexShader, kFragmentShader)
{
}

void PaintPass::Draw(const PaintList& list, const glm::mat4& toClip, DrawFigures& figures)
{
    if (list.Indices.empty())
        return;
    Bind(list);
    glUniformMatrix4fv(_program.Place("toClip"), 1, GL_FALSE, glm::value_ptr(toClip));
    for (const PaintBatch& batch : list.Batches) {
        if (!batch.Count || batch.Alpha <= 0)
            continue;
        TextureCard::Bind(batch.Texture, GL_CLAMP_TO_EDGE);
        glUniform4fv(_program.Place("clip"), 1, glm::value_ptr(batch.Clip));
        glUniform1i(_program.Place("how"), static_cast<int>(batch.How));
        glUniform1f(_program.Place("alpha"), batch.Alpha);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.Count), GL_UNSIGNED_INT,
            reinterpret_cast<const void*>(batch.First * sizeof(uint32_t)));
        figures.Calls += 1;
        figures.Triangles += static_cast<int>(batch.Count) / 3;
    }
}

void PaintPass::Draw(const CameraView& view, DrawFigures& figures)
{
    if (view.Lists.empty())
        return;
    _program.Use();
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    for (GLenum side = 0; side < 4; ++side)
        glEnable(GL_CLIP_DISTANCE0 + side);
    for (const CameraView::List& list : view.Lists)
        Draw(*list.Content, list.ToClip, figures);
    for (GLenum side = 0; side < 4; ++side)
        glDisable(GL_CLIP_DISTANCE0 + side);
}

}
