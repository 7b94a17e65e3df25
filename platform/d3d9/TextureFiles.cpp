/*
 * Creates textures, loads them from files and saves them. Loading reads the picture first, makes a
 * texture of its size and format and copies level by level; saving locks the levels, builds the
 * bytes of a DdsFile and writes them out. Both go through LockLevel, whose caller must unlock the
 * level again.
 */
#include "Lib_Base/Inc/Log.h"
#include "platform/d3d9/D3dx9.h"
#include "platform/d3d9/DdsFile.h"
#include "platform/d3d9/Texture.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <fstream>

namespace
{
// Empty when the level cannot be locked. The size counts whole blocks, as the texture's copy does.
std::span<std::byte> LockLevel(IDirect3DTexture9& texture, uint32_t level)
{
    D3DSURFACE_DESC description = texture.GetLevelDesc(level);
    auto* texels = static_cast<std::byte*>(texture.LockRect(level, nullptr));
    return {texels, texels ? FindTextureFormat(description.Format)->Bytes(description.Width, description.Height) : 0};
}

void Fill(IDirect3DTexture9& texture, const DdsFile& file)
{
    for (uint32_t level = 0; level < file.Levels.size(); ++level)
    {
        std::ranges::copy(file.Levels[level], LockLevel(texture, level).begin());
        texture.UnlockRect(level);
    }
    // The file may hold fewer levels than the texture; those below the first are then generated
    // from it.
    if (texture.GetLevelCount() > file.Levels.size())
    {
        texture.GenerateMipSubLevels();
    }
}
}

D3DFORMAT D3DXCheckTextureRequirements(IDirect3DDevice9&, D3DFORMAT format, D3DPOOL)
{
    return format; // every format of a texture is supported in each pool
}

HRESULT D3DXCreateTexture(IDirect3DDevice9&, uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage,
                          D3DFORMAT format, D3DPOOL, Ref<IDirect3DTexture9>& texture)
{
    Ref<Texture> made;
    HRESULT result = Texture::Make(width, height, levels, usage, format, made);
    // Make sets `made` only on success, so after a failure the caller's old texture is replaced as
    // well.
    texture = made;
    return result;
}

Ref<IDirect3DTexture9> D3DXCreateTextureFromFileExW(IDirect3DDevice9& device, std::u16string_view path, uint32_t levels,
                                                    D3DUSAGE usage, D3DPOOL pool)
{
    std::string name = WideToUtf8(path);
    const TextureFile read = ReadTextureFile(name);
    const std::optional<DdsFile>& file = read.Picture;
    if (!file)
    {
        return nullptr;
    }
    // The file's own count takes the place of this marker before Texture::Make sees it.
    if (levels == D3DX_FROM_FILE)
    {
        levels = uint32_t(file->Levels.size());
    }
    Ref<IDirect3DTexture9> texture;
    if (D3DXCreateTexture(device, file->Width, file->Height, levels, usage, file->Format, pool, texture) != D3D_OK)
    {
        LogSys("no texture of %u x %u texels for %s", file->Width, file->Height, name.c_str());
        return nullptr;
    }
    Fill(*texture, *file);
    return texture;
}

HRESULT D3DXSaveTextureToFileA(std::string_view path, IDirect3DTexture9& texture)
{
    D3DSURFACE_DESC description = texture.GetLevelDesc(0);
    DdsFile file{description.Width, description.Height, description.Format, {}};
    for (uint32_t level = 0; level < texture.GetLevelCount(); ++level)
    {
        std::span<std::byte> texels = LockLevel(texture, level);
        if (texels.empty())
        {
            break;
        }
        file.Levels.push_back(texels);
    }
    std::optional<std::vector<std::byte>> bytes;
    // A level that could not be locked leaves the count short; then there are no bytes, and the
    // call fails after the other levels are unlocked.
    if (file.Levels.size() == texture.GetLevelCount())
    {
        bytes = file.Write();
    }
    // The entries of file.Levels point into the locked copies, so Write must have run before this.
    for (uint32_t level = 0; level < file.Levels.size(); ++level)
    {
        texture.UnlockRect(level);
    }
    std::optional<std::filesystem::path> place = Files::PlaceFor(path);
    if (!bytes || !place)
    {
        return D3DERR_INVALIDCALL;
    }
    std::ofstream stream(*place, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes->data()), std::streamsize(bytes->size()));
    // A stream that failed to open or to write stays failed, so this one test covers all steps.
    return stream.flush() ? D3D_OK : D3DERR_NOTAVAILABLE;
}
