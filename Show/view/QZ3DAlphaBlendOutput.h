#pragma once

#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <glm/vec2.hpp>
#include <string_view>

namespace QZ3D
{
class gfxTexture;
class qzOverlayFlushQueue;
}

// A part of a picture on the screen, in the shape that the alpha of a second picture has: the round map of the
// surroundings, for example. It is in every frame of the game world as long as it lives and is not hidden.
class QZ3DAlphaBlendOutput : public virtual ListenerBase
{
public:
    // In texels.
    struct Area
    {
        glm::vec2 LeftTop, RightBottom;
    };

    // The queue outlives it. Without the picture it shows nothing, and without the shape all of that.
    QZ3DAlphaBlendOutput(QZ3D::qzOverlayFlushQueue& queue, std::u16string_view picture, std::u16string_view shape);
    QZ3DAlphaBlendOutput(const QZ3DAlphaBlendOutput&) = delete;
    QZ3DAlphaBlendOutput& operator=(const QZ3DAlphaBlendOutput&) = delete;
    ~QZ3DAlphaBlendOutput();

    void SetTexture(std::u16string_view picture);
    void SetSecondTexture(std::u16string_view shape);

    // The area gives the size on the screen, too. A scale above 1 shows less of the picture, and that larger, around
    // the same middle.
    void SetRect(const Area& area, float scale);
    void SetSecondRect(const Area& area); // the whole shape, until then

    void SetPosition(const glm::vec2& leftTop) { Position = leftTop; }
    void SetVisible(bool visible) { Entity.Visible = visible; }
    void SetColor(D3DCOLOR colour) { Colour = colour; } // with which the pictures are multiplied

    void Draw();

private:
    struct Layer
    {
        std::unique_ptr<QZ3D::gfxTexture> Texture;
        Area Shown{};

        glm::vec2 GetCoordinates(const glm::vec2& corner) const;
    };

    void LoadTexture(Layer& layer, std::u16string_view path);
    bool WriteVertices();

    QZ3D::qzOverlayFlushQueue& Queue;
    std::unique_ptr<QZ3D::gfxMesh> Mesh;
    std::array<Layer, 2> Layers;
    QZ3D::gfxMaterial Material;
    QZ3D::qzEntity Entity;

    glm::vec2 Position{0.0f}, Size{0.0f};
    D3DCOLOR Colour = 0xFFFFFFFF;
};

// All of them.
class AlphaBlendOutputRegistry final : public GameManager,
                                       public Register<QZ3DAlphaBlendOutput>,
                                       public Singleton<AlphaBlendOutputRegistry>
{
public:
    void Update() override
    {
        Notify([](QZ3DAlphaBlendOutput& output) { output.Draw(); });
    }
};
