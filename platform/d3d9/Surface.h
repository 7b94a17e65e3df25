#pragma once

#include "platform/d3d9/D3d9.h"

#include <epoxy/gl.h>

// A picture that can be drawn into. Its first row is the top one.
class Surface : public IDirect3DSurface9
{
public:
    D3DSURFACE_DESC GetDesc() const override { return Description; }
    virtual void AttachTo(GLuint framebuffer, GLenum attachment) const = 0;

protected:
    explicit Surface(const D3DSURFACE_DESC& description) : Description(description) {}

    D3DSURFACE_DESC Description;
};

// A back buffer or a depth surface, which nobody reads as a texture.
class PlainSurface final : public Surface
{
public:
    // Null when there is no such format. The card may take more samples than it was asked for, or fewer.
    static Ref<PlainSurface> Make(uint32_t width, uint32_t height, D3DFORMAT format, uint32_t samples);
    ~PlainSurface();

    void AttachTo(GLuint framebuffer, GLenum attachment) const override;

private:
    PlainSurface(const D3DSURFACE_DESC& description, GLenum storage);

    GLuint Name = 0;
};
