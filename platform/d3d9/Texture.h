#pragma once

#include "platform/d3d9/D3d9.h"
#include "platform/d3d9/TextureFormat.h"

class Texture final : public IDirect3DTexture9
{
public:
    // `levels` 0 is a full chain.
    static HRESULT Make(uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage, D3DFORMAT format,
                        Ref<Texture>& texture);
    ~Texture();

    // What is drawn with, or into.
    GLuint GetName() const { return Unpacked ? Unpacked : Name; }

    uint32_t GetLevelCount() const override;
    D3DSURFACE_DESC GetLevelDesc(uint32_t level) const override;
    Ref<IDirect3DSurface9> GetSurfaceLevel(uint32_t level) override;
    void* LockRect(uint32_t level, const D3DRECT* rectangle) override;
    HRESULT UnlockRect(uint32_t level) override;
    void GenerateMipSubLevels() override;

private:
    struct Level
    {
        uint32_t Width, Height;
        // Empty, or what the card holds. It stays where a level is changed in pieces or again and again, so that no
        // change has to wait for the card.
        std::vector<std::byte> Copy;
        D3DRECT LockedPart{}; // empty when it is not locked
        bool OnCard = false;  // something was written
        bool Fetched = false; // the copy was read back from the card
    };

    Texture(uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage, const TextureFormat& format);
    void Fetch(uint32_t level);
    void Send(uint32_t level, uint32_t firstRow, uint32_t rows);
    void Unpack(uint32_t level, GLint top, GLsizei height);

    GLuint Name = 0;
    // In software, OpenGL unpacks compressed texels anew for each pixel that shows them. There, they are drawn from
    // this copy; it is 0 where there is none.
    GLuint Unpacked = 0;
    const TextureFormat& Format;
    D3DUSAGE Usage;
    std::vector<Level> Levels;
};
