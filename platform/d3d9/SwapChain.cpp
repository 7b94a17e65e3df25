/*
 * Shows a back buffer in a window. Make builds the buffer, and the constructor wraps it in a
 * framebuffer, with a second picture of one sample if the first has several. Present checks the
 * source rectangle, binds the window's framebuffer and lets Show copy the picture there, then has
 * the window present it.
 */
#include "platform/d3d9/SwapChain.h"

namespace
{
GLuint MakeFramebuffer(const PlainSurface& surface)
{
    GLuint framebuffer = 0;
    glCreateFramebuffers(1, &framebuffer);
    surface.AttachTo(framebuffer, GL_COLOR_ATTACHMENT0);
    return framebuffer;
}

int32_t WidthOf(const D3DRECT& rectangle)
{
    return rectangle.Right - rectangle.Left;
}

int32_t HeightOf(const D3DRECT& rectangle)
{
    return rectangle.Bottom - rectangle.Top;
}

// Whole multiples keep sharp texels; any other size would drop or double some of them.
GLenum FilterFor(const D3DRECT& source, const D3DRECT& destination)
{
    // From 640 x 480 to 1280 x 960 both remainders are 0, which gives GL_NEAREST; to 1024 x 768
    // the width leaves 384, which gives GL_LINEAR. The source must not be empty, or this divides
    // by zero; Present sees to that.
    bool multiple = WidthOf(destination) % WidthOf(source) == 0 && HeightOf(destination) % HeightOf(source) == 0;
    return multiple ? GL_NEAREST : GL_LINEAR;
}
}

Ref<SwapChain> SwapChain::Make(Window& window, const D3DPRESENT_PARAMETERS& parameters)
{
    Ref<PlainSurface> backBuffer = PlainSurface::Make(parameters.BackBufferWidth, parameters.BackBufferHeight,
                                                      parameters.BackBufferFormat, parameters.MultiSampleType);
    return backBuffer ? Ref(new SwapChain(window, backBuffer)) : nullptr;
}

SwapChain::SwapChain(Window& window, Ref<PlainSurface> backBuffer) : Shown(window), BackBuffer(backBuffer)
{
    BackFramebuffer = MakeFramebuffer(*BackBuffer);
    D3DSURFACE_DESC description = BackBuffer->GetDesc();
    if (description.MultiSampleType != 0)
    {
        // Same size and format, since OpenGL resolves samples only between alike pictures.
        Resolved = PlainSurface::Make(description.Width, description.Height, description.Format, 0);
        ResolvedFramebuffer = MakeFramebuffer(*Resolved);
    }
}

SwapChain::~SwapChain()
{
    glDeleteFramebuffers(1, &BackFramebuffer);
    // Without a resolved picture this name is 0, which OpenGL ignores.
    glDeleteFramebuffers(1, &ResolvedFramebuffer);
}

Ref<IDirect3DSurface9> SwapChain::GetBackBuffer(uint32_t index)
{
    return index == 0 ? BackBuffer : nullptr;
}

HRESULT SwapChain::Present(const D3DRECT* source, const D3DRECT* destination)
{
    if (PlayedLoss::Get() != PlayedLoss::Device::Works)
    {
        return D3DERR_DEVICELOST;
    }
    Window::Point window = Shown.ClientSize();
    D3DSURFACE_DESC buffer = BackBuffer->GetDesc();
    D3DRECT wholeBuffer = {0, 0, int32_t(buffer.Width), int32_t(buffer.Height)};
    D3DRECT wholeWindow = {0, 0, window.X, window.Y};
    const D3DRECT& from = source ? *source : wholeBuffer;
    const D3DRECT& to = destination ? *destination : wholeWindow;
    if (WidthOf(from) <= 0 || HeightOf(from) <= 0 || from.Left < 0 || from.Top < 0 || from.Right > wholeBuffer.Right ||
        from.Bottom > wholeBuffer.Bottom)
    {
        return D3DERR_INVALIDCALL;
    }
    // The window is the target only during this call; the framebuffer that was drawn into before
    // is bound again at the end.
    GLint before = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // A destination may leave parts of the window uncovered, which would otherwise keep stale
    // pixels.
    if (destination)
    {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    Show(from, to, window.Y);
    Shown.Present();
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
    return D3D_OK;
}

// Samples are resolved first, since OpenGL refuses to scale them in the same step. The window's first row is its
// lowest.
void SwapChain::Show(const D3DRECT& from, const D3DRECT& to, int32_t windowHeight) const
{
    if (Resolved)
    {
        glBlitNamedFramebuffer(BackFramebuffer, ResolvedFramebuffer, from.Left, from.Top, from.Right, from.Bottom,
                               from.Left, from.Top, from.Right, from.Bottom, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    // Top and bottom are counted from the window's lower edge, which turns the picture over: in a
    // window 600 high, rows 50 to 500 become 550 to 100.
    glBlitNamedFramebuffer(Resolved ? ResolvedFramebuffer : BackFramebuffer, 0, from.Left, from.Top, from.Right,
                           from.Bottom, to.Left, windowHeight - to.Top, to.Right, windowHeight - to.Bottom,
                           GL_COLOR_BUFFER_BIT, FilterFor(from, to));
}
