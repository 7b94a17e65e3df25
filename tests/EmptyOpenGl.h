/*
 * Replaces the global function pointers of libepoxy with stubs and puts the former ones back at
 * the end. This holds for the whole process, not just for one thread or context. If two of these
 * overlap, the later one has to end first, or it would put the stubs of the other back.
 */
#pragma once

#include <epoxy/gl.h>
#include <functional>
#include <vector>

// As long as it lives, the OpenGL functions that a frame calls do nothing: what is left is our own cost.
class EmptyOpenGl
{
public:
    EmptyOpenGl()
    {
        Empty(epoxy_glBindBuffer);
        Empty(epoxy_glBindBufferRange);
        Empty(epoxy_glBindFramebuffer);
        Empty(epoxy_glBindSampler);
        Empty(epoxy_glBindTextureUnit);
        Empty(epoxy_glBindVertexArray);
        Empty(epoxy_glBindVertexBuffer);
        Empty(epoxy_glBlendColor);
        Empty(epoxy_glBlendFunc);
        Empty(epoxy_glBlitNamedFramebuffer);
        Empty(epoxy_glClear);
        Empty(epoxy_glClearColor);
        Empty(epoxy_glClearNamedFramebufferfv);
        Empty(epoxy_glClearNamedFramebufferiv);
        Empty(epoxy_glClientWaitSync);
        Empty(epoxy_glCullFace);
        Empty(epoxy_glDeleteSync);
        Empty(epoxy_glDepthFunc);
        Empty(epoxy_glDepthMask);
        Empty(epoxy_glDisable);
        Empty(epoxy_glDrawArrays);
        Empty(epoxy_glDrawElementsBaseVertex);
        Empty(epoxy_glEnable);
        Empty(epoxy_glFenceSync);
        Empty(epoxy_glGetIntegerv);
        Empty(epoxy_glNamedFramebufferRenderbuffer);
        Empty(epoxy_glNamedFramebufferTexture);
        Empty(epoxy_glScissor);
        Empty(epoxy_glUseProgram);
        Empty(epoxy_glViewport);
    }
    ~EmptyOpenGl()
    {
        for (const std::function<void()>& fill : Fill)
        {
            fill();
        }
    }
    // A copy would restore the pointers a second time.
    EmptyOpenGl(const EmptyOpenGl&) = delete;
    EmptyOpenGl& operator=(const EmptyOpenGl&) = delete;

private:
    // The signature is deduced from the pointer. Result() gives zero or null, so glFenceSync
    // returns a null sync; glGetIntegerv leaves its output as it was.
    template <typename Result, typename... Arguments>
    void Empty(Result (*&function)(Arguments...))
    {
        // The former pointer is saved by value before the next line overwrites it.
        Fill.push_back([&function, real = function] { function = real; });
        function = [](Arguments...) { return Result(); };
    }

    std::vector<std::function<void()>> Fill;
};
