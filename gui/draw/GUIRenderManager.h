#pragma once

#include "gui/draw/GUITexture.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <string_view>
#include <utility>

namespace UI
{
class GUIFont;

// Textures and fonts, each once under its name, whatever its letter case.
class GUIRenderManager : public Singleton<GUIRenderManager>
{
public:
    GUIRenderManager();
    ~GUIRenderManager();

    // A picture file. One that is missing or broken shows "Error.dds".
    GUITexture& LoadTexture(std::string_view path);
    // Something that others draw into, as previews of models do.
    GUITexture& CreateTexture(std::string_view name, uint32_t width, uint32_t height);
    // A small picture that the code makes, for all who load one of that name. See GUITexture.
    GUITexture& CreateTexture(std::string_view name, uint32_t width, std::vector<uint32_t> texels);
    // For plain colours.
    GUITexture& GetWhite() { return White; }

    // Size in points. One that cannot be read draws nothing and has no width; the log says so once.
    GUIFont& CreateFont(std::string_view path, float size);

    // Before the interface is drawn, once in a frame. False when letters had to make room: every canvas that is kept
    // has to be drawn anew.
    bool BeginFrame();
    uint64_t GetFrame() const { return Frame; }

private:
    friend class GUITexture;

    GUITexture& FindTexture(std::string_view name, GUITexture::Kind kind, uint32_t width, uint32_t height);
    // Lets go the pictures that have not been drawn for longest, until the others fit into the budget.
    void MakeRoom();

    std::map<std::string, std::unique_ptr<GUITexture>> Textures;
    std::map<std::pair<std::string, float>, std::unique_ptr<GUIFont>> Fonts;
    GUITexture White{"", 1, {0xFFFFFFFF}};
    uint64_t Frame = 1;
};
}
