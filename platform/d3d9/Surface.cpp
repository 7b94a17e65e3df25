/*
 * Keeps drawable pictures that are no textures in OpenGL renderbuffers. Make turns the format into
 * a storage and checks the size before it calls the constructor, which allocates without checks of
 * its own; AttachTo then lets a framebuffer draw into the result.
 */
#include "platform/d3d9/Surface.h"

#include "platform/d3d9/TextureFormat.h"

#include <algorithm>

namespace
{
// Colour formats count only if the table of texture formats lets them be drawn into; 0 stands for
// no storage and makes Make return null.
GLenum StorageOf(D3DFORMAT format)
{
    switch (format)
    {
    case D3DFMT_D24S8: return GL_DEPTH24_STENCIL8;
    case D3DFMT_D16: return GL_DEPTH_COMPONENT16;
    default:
    {
        const TextureFormat* colour = FindTextureFormat(format);
        return colour && colour->Allows(D3DUSAGE_RENDERTARGET) ? colour->Storage : 0;
    }
    }
}
}

Ref<PlainSurface> PlainSurface::Make(uint32_t width, uint32_t height, D3DFORMAT format, uint32_t samples)
{
    GLenum storage = StorageOf(format);
    GLint largest = 0, mostSamples = 0;
    glGetIntegerv(GL_MAX_RENDERBUFFER_SIZE, &largest);
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    if (!storage || width == 0 || height == 0 || std::max(width, height) > uint32_t(largest))
    {
        return nullptr;
    }
    // 0 samples stay 0, which OpenGL takes as an ordinary renderbuffer.
    samples = std::min(samples, uint32_t(mostSamples));
    return Ref(new PlainSurface({format, D3DUSAGE_RENDERTARGET, samples, 0, width, height}, storage));
}

PlainSurface::PlainSurface(const D3DSURFACE_DESC& description, GLenum storage) : Surface(description)
{
    glCreateRenderbuffers(1, &Name);
    glNamedRenderbufferStorageMultisample(Name, GLsizei(description.MultiSampleType), storage,
                                          GLsizei(description.Width), GLsizei(description.Height));
}

PlainSurface::~PlainSurface()
{
    glDeleteRenderbuffers(1, &Name);
}

void PlainSurface::AttachTo(GLuint framebuffer, GLenum attachment) const
{
    glNamedFramebufferRenderbuffer(framebuffer, attachment, GL_RENDERBUFFER, Name);
}
