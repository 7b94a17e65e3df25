/*
 * Finds or builds the OpenGL program for two shaders and a key. A known combination is answered
 * from the first table; a new one has its two texts framed, each compiled unless an equal text was
 * before, and the pair linked unless it already is. A combination that fails is kept as 0 and not
 * built again. The context must be current for all of this, the destructor included.
 */
#include "platform/d3d9/ProgramCache.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/d3d9/FixedPixel.h"
#include "platform/d3d9/FixedVertex.h"
#include "platform/d3d9/Joint.h"
#include "platform/d3d9/VertexAttributes.h"
#include "platform/Window.h"

// What does not work is not drawn.
static void Report(const char* fault, const char* message)
{
    LogSys("%s: %s", fault, message);
    if (Window* window = GameWindow::Get())
    {
        window->NoteFlaw();
    }
}

ProgramCache::ProgramCache()
{
    for (GLuint i = 0; i < VertexAttributes::Count; ++i)
    {
        // A disabled attribute array reads this value. The first colour is set after the loop, so
        // that its white is not overwritten.
        glVertexAttrib4f(i, 0, 0, 0, 0);
    }
    glVertexAttrib4f(VertexAttributes::GetLocation(D3DDECLUSAGE_COLOR, 0), 1, 1, 1, 1);
}

ProgramCache::~ProgramCache()
{
    for (const auto& [stages, program] : Programs)
    {
        // A failed link stands here as 0, which OpenGL ignores, as it does for failed shaders
        // below.
        glDeleteProgram(program);
    }
    for (const auto& [text, stage] : Stages)
    {
        glDeleteShader(stage);
    }
}

GLuint ProgramCache::Get(const GameVertexShader* vertex, const GamePixelShader* pixel, const ProgramKey& key)
{
    // Ids rather than pointers, as a new shader may get the address of a deleted one.
    auto [known, isNew] = Known.try_emplace({vertex ? vertex->GetId() : 0, pixel ? pixel->GetId() : 0, key});
    if (isNew)
    {
        known->second = Link(Joint::FrameVertexStage(vertex ? vertex->GetCode().Text : MakeFixedVertexStage(key), key),
                             Joint::FramePixelStage(pixel ? pixel->GetCode().Text : MakeFixedPixelStage(key), key));
    }
    return known->second;
}

GLuint ProgramCache::Link(const std::string& vertexText, const std::string& pixelText)
{
    GLuint vertex = Compile(GL_VERTEX_SHADER, vertexText);
    GLuint pixel = Compile(GL_FRAGMENT_SHADER, pixelText);
    if (!vertex || !pixel)
    {
        return 0;
    }
    GLuint& program = Programs[{vertex, pixel}];
    if (program)
    {
        return program;
    }
    program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, pixel);
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked)
    {
        char message[1000] = "";
        glGetProgramInfoLog(program, sizeof(message), nullptr, message);
        Report("a program does not link", message);
        glDeleteProgram(std::exchange(program, 0));
    }
    return program;
}

GLuint ProgramCache::Compile(GLenum stage, const std::string& text)
{
    // The text alone is the key: the frames of the two stages differ, so no vertex text equals a
    // pixel text.
    auto [known, isNew] = Stages.try_emplace(text);
    if (!isNew)
    {
        return known->second;
    }
    GLuint shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled)
    {
        char message[1000] = "";
        glGetShaderInfoLog(shader, sizeof(message), nullptr, message);
        Report("a shader does not compile", message);
        glDeleteShader(std::exchange(shader, 0));
    }
    known->second = shader;
    return shader;
}

size_t ProgramCache::Hash::operator()(const Combination& combination) const
{
    // The bytes can stand for the key because it has no gaps. Ids 3 and 5 join as 0x300000005, and
    // the multiplication spreads them over the upper bits.
    std::string_view key(reinterpret_cast<const char*>(&combination.Key), sizeof(ProgramKey));
    uint64_t shaders = uint64_t(combination.VertexShader) << 32 | combination.PixelShader;
    return std::hash<std::string_view>()(key) ^ shaders * 0x9E3779B97F4A7C15;
}
