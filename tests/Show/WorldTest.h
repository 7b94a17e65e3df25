/*
 * Gives tests a running 3D view over a folder of generated files. The constructor writes shaders,
 * textures and the map; StartView writes the settings and begins the view; Draw renders one frame,
 * which the window keeps when it is presented. Files that a view reads at its start must therefore
 * be written before StartView.
 */
#pragma once

#include "core/config/ClientConfig.h"
#include "engine/scene/render/ScenePipeline.h"
#include "Lib_Base/Inc/Format.h"
#include "practice/folder/Shaders.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/MapFile.h"
#include "practice/formats/MeshFile.h"
#include "Show/GraphicsManager.h"
#include "tests/GameFolder.h"
#include "tests/PictureWindow.h"

// The 3D view in a game folder with the map "Field": level grass at height 1, as far as the camera sees from above it.
class WorldTest : public testing::Test
{
protected:
    static constexpr D3DCOLOR Sky = 0xFFC0D0E0, Grass = 0xFF00FF00, SkyWithoutMap = 0xFF527A80;

    WorldTest()
    {
        WriteShaders(".");
        Write("Texture/Grass.dds", MakeDdsFile(Paint(64, 64, Grass), DdsFormat::Dxt5));
        Write("Texture/None.dds", MakeDdsFile(Paint(64, 32, 0), DdsFormat::Dxt5));
        Write("Field.map", MakeField());
    }
    // This runs before the members are destroyed, so the view is gone before the window that it
    // draws to.
    ~WorldTest() override { GraphicsManager::Destroy(); }

    // Begins anew.
    void StartView(int shadow, int antialiased, int fog = 1)
    {
        GraphicsManager::Destroy();
        AnySingleton::StartNextGame();
        Folder.Write("config.ini",
                     Format("[SYSTEM]\nWINDOW=1\nSHADOW=%d\nANTIALIASED=%d\nFOG=%d\n", shadow, antialiased, fog));
        // The settings must be on disk before they are read, and read before Init starts the view
        // with them.
        ClientConfig::Instance().Reload();
        ASSERT_TRUE(View().Init(Window));
    }

    static GraphicsManager& View() { return GraphicsManager::Instance(); }

    const Picture& Draw()
    {
        View().Render(20);
        return Window.Shown;
    }

    static PracticeImage Paint(uint32_t width, uint32_t height, D3DCOLOR colour)
    {
        // D3DCOLOR holds alpha in its top byte, followed by red, green and blue; the vector wants
        // alpha last.
        return {width, height,
                glm::vec4(colour >> 16 & 0xFF, colour >> 8 & 0xFF, colour & 0xFF, colour >> 24) / 255.0f};
    }

    static std::string MakeField(uint16_t fogStart = 40, uint16_t fogEnd = 80, float slope = 0)
    {
        PracticeMap field(8, 8, 8.0f);
        for (uint32_t i = 0; i < field.Points.size(); ++i)
        {
            // A row has one point more than it has columns: with 8 columns, point 10 is in column
            // 10 % 9 = 1.
            field.Points[i].Height = field.Points[i].WalkHeight = 1.0f + slope * field.GetX(i % (field.Columns + 1));
        }
        field.SceneColour = Sky;
        field.FogStart = fogStart;
        field.FogEnd = fogEnd;
        field.LayerTextures = {"Grass.dds", "None.dds", "None.dds", "None.dds"};
        return MakeMapFile(field);
    }

    void Write(const char* file, const std::string& content)
    {
        Folder.Write(std::filesystem::path("Mod/Scene/Field") / file, content);
    }

    GameFolder Folder;
    PictureWindow Window{64, 48};
};
