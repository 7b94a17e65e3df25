#pragma once

#include "platform/d3d9/Program.h"

#include <unordered_map>

// The linked OpenGL programs of one context. Stage n of the textures is texture unit n; a stage without a texture needs
// an opaque white one there. Programs write colour 0 of the framebuffer and expect glClipControl(GL_UPPER_LEFT,
// GL_ZERO_TO_ONE).
class ProgramCache
{
public:
    // Also sets what vertices without a colour or coordinates read.
    ProgramCache();
    ~ProgramCache();
    ProgramCache(const ProgramCache&) = delete;
    ProgramCache& operator=(const ProgramCache&) = delete;

    // A null shader is the fixed function. Gives 0, logged once, for a combination that does not work: draw nothing then.
    // Known combinations cost a look-up; ask only after a shader or the key has changed.
    GLuint Get(const GameVertexShader* vertex, const GamePixelShader* pixel, const ProgramKey& key);
};
