/*
 * Draws the frame of SmallDraws directly in OpenGL, as a baseline for the classes that draw it.
 * The constructor of PlainDraws makes a target, a program, a mesh and two textures, and leaves all
 * but the textures bound. DrawFrame relies on that state and changes only the texture, the shift
 * or the blending between draws. A window must exist first, because the OpenGL calls need its
 * context.
 */
#include "benchmarks/DrawFrames.h"

#include "tests/SmallDraws.h"

#include <epoxy/gl.h>

namespace
{
class PlainDraws
{
public:
    PlainDraws()
    {
        MakeTarget();
        MakeProgram();
        MakeMesh();
        glCreateTextures(GL_TEXTURE_2D, 2, Textures);
        for (GLuint texture : Textures)
        {
            // Only storage is made and nothing is uploaded, so the contents are undefined. The
            // draws just need something to read from.
            glTextureStorage2D(texture, 1, GL_RGBA8, 4, 4);
            glTextureParameteri(texture, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        }
        // Set once for good: Change() only switches blending on and off.
        glBlendFunc(GL_ONE, GL_ONE);
    }

    void DrawFrame() const
    {
        for (int i = 0; i < SmallDraws::Count; ++i)
        {
            // True for the first draw as well, so a frame starts with a change.
            if (i % SmallDraws::ChangeEvery == 0)
            {
                Change(i / SmallDraws::ChangeEvery);
            }
            // The null pointer is an offset of zero into the index buffer of the bound vertex
            // array. Six indices make two triangles.
            glDrawElementsBaseVertex(GL_TRIANGLES, 6, GL_UNSIGNED_SHORT, nullptr, 0);
        }
    }

private:
    void Change(int number) const
    {
        // Kinds of change take turns, and every three changes the value flips: 2 switches blending
        // off, 5 on, 8 off again. So a repeated kind really changes something within a frame.
        bool odd = number / 3 % 2 != 0;
        switch (number % 3)
        {
        case 0: glBindTextureUnit(0, Textures[odd]); break;
        case 1: glUniform4f(0, float(number), 0, 0, 0); break;
        default: odd ? glEnable(GL_BLEND) : glDisable(GL_BLEND);
        }
    }

    static void MakeTarget()
    {
        GLuint framebuffer = 0, surfaces[2] = {};
        glCreateFramebuffers(1, &framebuffer);
        glCreateRenderbuffers(2, surfaces);
        glNamedRenderbufferStorage(surfaces[0], GL_RGBA8, 640, 480);
        glNamedRenderbufferStorage(surfaces[1], GL_DEPTH24_STENCIL8, 640, 480);
        glNamedFramebufferRenderbuffer(framebuffer, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, surfaces[0]);
        glNamedFramebufferRenderbuffer(framebuffer, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, surfaces[1]);
        // Drawing goes to this framebuffer from here on, not to the window, and always at 640 by
        // 480.
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glViewport(0, 0, 640, 480);
        glEnable(GL_DEPTH_TEST);
        // The target is cleared only once. The shift leaves the depth alone, so draws at equal
        // depth still pass, where GL_LESS would drop them after the first.
        glDepthFunc(GL_LEQUAL);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    }

    static void MakeProgram()
    {
        constexpr const char* texts[] = {"#version 450\n"
                                         "layout(location = 0) uniform vec4 shift;\n"
                                         "layout(location = 0) in vec4 position;\n"
                                         "layout(location = 1) in vec4 colour;\n"
                                         "layout(location = 2) in vec2 coordinate;\n"
                                         "out vec4 passedColour; out vec2 passedCoordinate;\n"
                                         "void main() { gl_Position = position + shift * 0.0001;"
                                         " passedColour = colour; passedCoordinate = coordinate; }",
                                         "#version 450\n"
                                         "layout(binding = 0) uniform sampler2D image;\n"
                                         "in vec4 passedColour; in vec2 passedCoordinate; out vec4 result;\n"
                                         "void main() { result = texture(image, passedCoordinate) * passedColour; }"};
        GLuint program = glCreateProgram();
        // The first text is the vertex shader, the second the fragment shader.
        for (int i = 0; i < 2; ++i)
        {
            GLuint shader = glCreateShader(i == 0 ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER);
            glShaderSource(shader, 1, &texts[i], nullptr);
            glCompileShader(shader);
            glAttachShader(program, shader);
        }
        glLinkProgram(program);
        glUseProgram(program);
    }

    static void MakeMesh()
    {
        GLuint vertexArray = 0, buffers[2] = {};
        glCreateVertexArrays(1, &vertexArray);
        glCreateBuffers(2, buffers);
        // Without flags the storage can be neither mapped nor rewritten by the program, which
        // suits a mesh that never changes.
        glNamedBufferStorage(buffers[0], sizeof(SmallDraws::Vertices), SmallDraws::Vertices, 0);
        glNamedBufferStorage(buffers[1], sizeof(SmallDraws::Indices), SmallDraws::Indices, 0);
        glVertexArrayVertexBuffer(vertexArray, 0, buffers[0], 0, sizeof(SmallDraws::Vertex));
        // The vertex array remembers its index buffer, so binding the array at the end brings both
        // buffers.
        glVertexArrayElementBuffer(vertexArray, buffers[1]);
        // Three floats feed a vec4 in the shader, and OpenGL fills in 1 for the missing w.
        glVertexArrayAttribFormat(vertexArray, 0, 3, GL_FLOAT, GL_FALSE, 0);
        // The four colour bytes lie at offset 12, after three floats, with blue first. They reach
        // the shader as values from 0 to 1, and the coordinate follows at 16.
        glVertexArrayAttribFormat(vertexArray, 1, GL_BGRA, GL_UNSIGNED_BYTE, GL_TRUE, 12);
        glVertexArrayAttribFormat(vertexArray, 2, 2, GL_FLOAT, GL_FALSE, 16);
        for (GLuint i = 0; i < 3; ++i)
        {
            glEnableVertexArrayAttrib(vertexArray, i);
            // All three attributes read from binding 0, as they lie interleaved in one buffer.
            glVertexArrayAttribBinding(vertexArray, i, 0);
        }
        glBindVertexArray(vertexArray);
    }

    GLuint Textures[2] = {};
};
}

void DrawPlainFrames(benchmark::State& state)
{
    GlWindow window;
    PlainDraws draws;
    for (auto _ : state)
    {
        draws.DrawFrame();
        // Part of each iteration, so that an iteration includes its own drawing instead of leaving
        // it to a later one.
        glFinish(); // waits without using the processor
    }
}
