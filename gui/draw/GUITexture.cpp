/*
 * Makes the engine texture behind a picture when it is first asked for, and hands out the same one
 * afterwards. Make chooses format and source by kind; GetEngineTexture stores the result, its size
 * and whether it failed.
 */
#include "gui/draw/GUITexture.h"

#include "core/config/ClientConfig.h"
#include "engine/gfx/gfxRenderer.h"
#include "gui/draw/GUIRenderManager.h"
#include "platform/Text.h"

using namespace QZ3D;

namespace UI
{
gfxTexture* GUITexture::GetEngineTexture()
{
    GUIRenderManager& manager = GUIRenderManager::Instance();
    LastUse = manager.GetFrame();
    // Without a renderer nothing is marked broken, so a later call tries again.
    if (Texture || IsBroken || !GetRenderer())
    {
        return Texture.get();
    }
    Texture = Make();
    IsBroken = !Texture;
    if (Texture)
    {
        Width = Texture->GetWidth();
        Height = Texture->GetHeight();
        manager.MakeRoom();
    }
    return Texture.get();
}

std::unique_ptr<gfxTexture> GUITexture::Make() const
{
    switch (Type)
    {
    case Kind::Picture:
    {
        auto picture = CreateTextureFromFile(Utf8ToWide(Name));
        // Error.dds takes the place of a picture that fails to load; only when that fails too is
        // the texture broken.
        return picture ? std::move(picture)
                       : CreateTextureFromFile(Utf8ToWide(ClientConfig::Instance().GetUITexturePath() + "Error.dds"));
    }
    case Kind::Glyphs: return CreateTexture(Width, Height, gfxFormat::A8L8, gfxTextureKind::Managed);
    // What models leave as alpha is no measure of how solid they are.
    case Kind::Target: return CreateTexture(Width, Height, gfxFormat::X8R8G8B8, gfxTextureKind::RenderTarget);
    case Kind::Texels: break;
    }
    auto made = CreateTexture(Width, Height, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    return made && made->Fill(Texels.data(), 0, 0, Width, Height) ? std::move(made) : nullptr;
}
}
