/*
 * Wraps the OpenGL objects the renderer uses, so that each is made in a constructor and deleted by
 * its owner. Every Context gets a number of its own, and a Name remembers the number under which
 * it was made; that decides later whether there is still something to delete. Functions that bind
 * an object leave it bound, so callers have to expect changed OpenGL state. Shaders that fail to
 * compile or link, and surfaces the card refuses, end in an Error.
 */
#include "engine/draw/Gl.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

#include <fmt/format.h>

#include <string>

namespace engine::gl {
namespace {

// Number of the living context, 0 between contexts. Name compares against it.
uint32_t currentContext = 0;

// The source has to end in a null character, as no length is passed. The card's log is cut to 2048
// characters; going through c_str() drops the unused zeros behind it.
GLuint Compile(GLenum kind, const char* source)
{
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        std::string message(2048, '\0');
        glGetShaderInfoLog(shader, static_cast<GLsizei>(message.size()), nullptr, message.data());
        throw Error("a shader does not compile: " + std::string(message.c_str()));
    }
    return shader;
}

}

Context::Context()
{
    // Counts on and never returns to an earlier number, so a Name from context 1 does not take
    // itself for alive in context 2.
    static uint32_t last = 0;
    currentContext = ++last;
}

Context::~Context() { currentContext = 0; }

uint32_t Context::Current() { return currentContext; }

void Context::ReportErrors(const char* where)
{
    // Each glGetError call takes away one recorded error, hence the loop.
    for (int i = 0; i < 8; ++i) { // a lost context reports without end
        const GLenum error = glGetError();
        if (error == GL_NO_ERROR)
            return;
        Log(LogKind::Error, fmt::format("OpenGL error 0x{:04x} while drawing {}", error, where));
    }
}

Name::Name(Kind kind)
    : _kind(kind)
{
    switch (_kind) {
    case Texture:
        glGenTextures(1, &_name);
        break;
    case Buffer:
        glGenBuffers(1, &_name);
        break;
    case VertexArray:
        glGenVertexArrays(1, &_name);
        break;
    case Framebuffer:
        glGenFramebuffers(1, &_name);
        break;
    case Renderbuffer:
        glGenRenderbuffers(1, &_name);
        break;
    }
}

Name::~Name()
{
    // After its context is gone the number may belong to another object in the new one, which a
    // delete would destroy.
    if (!IsAlive())
        return;
    switch (_kind) {
    case Texture:
        glDeleteTextures(1, &_name);
        break;
    case Buffer:
        glDeleteBuffers(1, &_name);
        break;
    case VertexArray:
        glDeleteVertexArrays(1, &_name);
        break;
    case Framebuffer:
        glDeleteFramebuffers(1, &_name);
        break;
    case Renderbuffer:
        glDeleteRenderbuffers(1, &_name);
        break;
    }
}

void Geometry::Send(std::span<const std::byte> vertices, std::span<const uint32_t> indices)
{
    // The array comes first because OpenGL stores the index buffer binding in the bound vertex
    // array; otherwise the indices would attach to whichever array was bound before.
    glBindVertexArray(Array);
    glBindBuffer(GL_ARRAY_BUFFER, Vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size()), vertices.data(), GL_DYNAMIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(),
        GL_DYNAMIC_DRAW);
}

Program::Program(const char* vertex, const char* fragment)
    : _program(glCreateProgram())
{
    const GLuint parts[] = {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)};
    for (const GLuint part : parts)
        glAttachShader(_program, part);
    glLinkProgram(_program);
    // Shaders still attached are only marked here and vanish with the program.
    for (const GLuint part : parts)
        glDeleteShader(part);
    GLint linked = 0;
    glGetProgramiv(_program, GL_LINK_STATUS, &linked);
    if (!linked)
        throw Error("the parts of a shader do not fit together");
}

Program::~Program() { glDeleteProgram(_program); }

GLint Program::Place(std::string_view uniform) const
{
    // A uniform the program lacks gives -1, which is remembered too; OpenGL ignores values set at
    // -1.
    const auto known = _places.find(uniform);
    if (known != _places.end())
        return known->second;
    const std::string name(uniform);
    return _places[name] = glGetUniformLocation(_program, name.c_str());
}

Surface::Surface(int width, int height, int samples)
    : Width(width)
    , Height(height)
    , Samples(samples)
{
    glBindRenderbuffer(GL_RENDERBUFFER, _colour);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, _depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colour);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw Error(fmt::format("the graphics card cannot draw {} x {} pixels", width, height));
}

void Surface::Begin() const
{
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    // The viewport belongs to the context and not to the framebuffer, so it must be set with every
    // change of surface.
    glViewport(0, 0, Width, Height);
}

void Surface::CopyTo(GLuint framebuffer) const
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    // Equal rectangles are required when several samples a pixel are merged into one. Depth is not
    // copied.
    glBlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}
