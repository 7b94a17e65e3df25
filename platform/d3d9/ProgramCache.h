#pragma once

#include "platform/d3d9/GameShader.h"
#include "platform/d3d9/ProgramKey.h"

#include <epoxy/gl.h>
#include <map>
#include <unordered_map>

// The linked programs of one OpenGL context. They read texture stage n from unit n, where an opaque white texture
// stands for none, and the blocks of UniformBlocks.h, and expect glClipControl(GL_UPPER_LEFT, GL_ZERO_TO_ONE).
class ProgramCache
{
public:
    // Also sets what vertices without a colour or coordinates read.
    ProgramCache();
    ~ProgramCache();
    ProgramCache(const ProgramCache&) = delete;
    ProgramCache& operator=(const ProgramCache&) = delete;

    // A null shader is the fixed function. Gives 0, logged once, for a combination that does not work: then draw
    // nothing. A known combination costs a look-up; ask only after a shader or the key has changed.
    GLuint Get(const GameVertexShader* vertex, const GamePixelShader* pixel, const ProgramKey& key);

private:
    struct Combination
    {
        uint32_t VertexShader, PixelShader; // ids, 0 for the fixed function
        ProgramKey Key;
        bool operator==(const Combination&) const = default;
    };
    struct Hash
    {
        size_t operator()(const Combination& combination) const;
    };

    GLuint Link(const std::string& vertexText, const std::string& pixelText);
    GLuint Compile(GLenum stage, const std::string& text);

    std::unordered_map<Combination, GLuint, Hash> Known;
    // Many combinations differ only in states that their stages do not look at, and so have equal texts.
    std::unordered_map<std::string, GLuint> Stages;
    std::map<std::pair<GLuint, GLuint>, GLuint> Programs;
};
