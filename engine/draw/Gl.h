#pragma once

#include "engine/draw/Texture.h"

#include <epoxy/gl.h>
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

#include <map>
#include <span>
#include <string>
#include <string_view>

// What the renderer's files share of OpenGL. Nobody else includes this.
namespace engine::gl {

// One life of the graphics context. Names made in an earlier one are gone with it.
class Context {
public:
    Context();
    ~Context();
    Context(const Context&) = delete;
    Context& operator=(const Context&) = delete;

    static uint32_t Current(); // 0: there is none

    // Mistakes found by the card's own checks since the last call, to the log.
    static void ReportErrors(const char* where);
};

// A name on the card, deleted with its owner unless the context went first.
class Name {
public:
    enum Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer };

    explicit Name(Kind kind);
    ~Name();
    Name(const Name&) = delete;
    Name& operator=(const Name&) = delete;

    operator GLuint() const { return _name; }
    bool IsAlive() const { return _context == Context::Current(); }

private:
    const Kind _kind;
    const uint32_t _context = Context::Current();
    GLuint _name = 0;
};

// Vertices and indices as they lie on the card.
struct Geometry {
    Name Array{Name::VertexArray};
    Name Vertices{Name::Buffer}, Indices{Name::Buffer};
    uint64_t Version = 0;

    void Send(std::span<const std::byte> vertices, std::span<const uint32_t> indices);
};

class Program {
public:
    Program(const char* vertex, const char* fragment);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void Use() const { glUseProgram(_program); }
    GLint Place(std::string_view uniform) const; // asked of the card once
    operator GLuint() const { return _program; }

private:
    GLuint _program = 0;
    mutable std::map<std::string, GLint, std::less<>> _places;
};

// A surface with depth that cameras draw on, with so many samples a pixel.
class Surface {
public:
    Surface(int width, int height, int samples);

    const int Width, Height, Samples;
    void Begin() const;
    // Copies what was drawn to another framebuffer of the same size.
    void CopyTo(GLuint framebuffer) const;

private:
    Name _framebuffer{Name::Framebuffer}, _colour{Name::Renderbuffer}, _depth{Name::Renderbuffer};
};

}

namespace engine {

// The texture on the card, colours multiplied by their opacity.
class TextureCard {
public:
    // Binds it, sent anew when it has changed; an empty one is plain white. Beyond its edges it is GL_REPEAT
    // or GL_CLAMP_TO_EDGE.
    static void Bind(const Ref<Texture>& texture, GLint beyondEdges);
    // What a camera drew becomes the texture's picture; its pixels follow when somebody asks.
    static void Fill(const Ref<Texture>& texture, const gl::Surface& from);

private:
    struct Sent;
    static Sent& Of(const Texture& texture);
    static void Send(const Texture& texture, Sent& sent);
};

}
