/*
 * Renders one figure into a texture that its widget then shows as a picture. The constructor adds
 * a stage to the render manager, which owns it, while the preview keeps only a weak pointer.
 * Show() builds the figure inside the stage's world, and from then on the stage draws by itself in
 * each frame. The figure lives in that world, so it has to go before the stage does.
 */
#include "UILogic/window/ModelPreview.h"

#include "engine/scene/render/ScenePipeline.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/widget/IGUIElement.h"
#include "Lib_Base/Inc/Format.h"
#include "Show/GraphicsManager.h"
#include "Show/object/RoleAvatarConfig.h"
#include "Show/view/PreviewWorld.h"

using namespace QZ3D;

constexpr int32_t FirstPriority = 7;
constexpr uint32_t TexelsPerPixel = 2; // along each side, for smooth edges
constexpr float MostPixels = 2048;     // along each side

// Draws the world of the figure into a texture of the interface, before the game's own.
class ModelPreview::Stage final : public qzRenderStage
{
public:
    // Fitting the picture here gives the widget its texture before the first frame is drawn.
    Stage(std::string name, const UI::ElementRef<>& widget)
        : qzRenderStage(std::move(name)), World(*GetRenderer()), Widget(widget)
    {
        FitPicture();
    }

    void Draw(uint32_t elapsedMilliseconds) override
    {
        if (Widget->IsOnScreen())
        {
            // The widget may have changed its size since the last frame; with the same size this
            // returns early.
            FitPicture();
            if (gfxTexture* texture = Picture->GetEngineTexture())
            {
                World.Draw(*texture, elapsedMilliseconds);
            }
        }
    }

    PreviewWorld World;

private:
    // The next stage with this name finds the texture again.
    void FitPicture()
    {
        // Clamping comes before the cast, since a negative float has no valid unsigned value. A
        // side of 200.5 pixels gives 400 texels, and one of 3000 stops at 2048 and gives 4096.
        auto countTexels = [](float pixels) { return uint32_t(std::clamp(pixels, 0.0f, MostPixels)) * TexelsPerPixel; };
        const UI::GUIRect place = Widget->GetLocalRect();
        const uint32_t width = countTexels(place.GetWidth()), height = countTexels(place.GetHeight());
        if (Picture && Picture->GetWidth() == width && Picture->GetHeight() == height)
        {
            return;
        }
        // The size is part of the name, so a resized widget gets another texture instead of one
        // with the wrong measures.
        Picture = &UI::GUIRenderManager::Instance().CreateTexture(Format("%s %ux%u", GetName().c_str(), width, height),
                                                                  width, height);
        Widget->SetVertexBase(true);
        // The texture has more texels than the widget has pixels, so the rectangle must name all
        // of it.
        Widget->SetTextureRect(UI::GUIRect::FromEdges(0, 0, float(width), float(height)));
        Widget->SetTexture(Picture);
    }

    UI::ElementRef<> Widget;
    UI::GUITexture* Picture = nullptr;
};

ModelPreview::ModelPreview(UI::ElementRef<> widget) : Widget(widget)
{
    // Without a pipeline Drawn stays empty, and the other methods have to cope with that.
    if (ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline())
    {
        qzRenderManager& manager = pipeline->GetRenderManager();
        // The first free priority from 7 on also goes into the name, which keeps previews that are
        // open together from sharing a texture.
        const int32_t priority = manager.FindFreePriorities(FirstPriority, 1);
        auto stage = std::make_shared<Stage>(Format("3DModelInUI%d", priority), widget);
        // Taken before the move below, which leaves the local pointer empty.
        Drawn = stage;
        manager.AddRenderStage(std::move(stage), priority);
    }
}

ModelPreview::~ModelPreview()
{
    Figure.reset(); // before its world
    // Locking fails if there was never a stage or the render manager has already dropped it; then
    // there is nothing to remove.
    if (std::shared_ptr<Stage> stage = Drawn.lock())
    {
        GraphicsManager::Instance().GetPipeline()->GetRenderManager().RemoveRenderStage(*stage);
        Widget->SetTexture(nullptr);
    }
}

void ModelPreview::Show(const HVObjectDesc& look, float scale, float height)
{
    constexpr uint32_t stand = 1;
    // The object is made once and takes on each later look, which is why only a new one needs the
    // angle.
    if (!Figure)
    {
        GraphicsManager& graphics = GraphicsManager::Instance();
        std::shared_ptr<Stage> stage = Drawn.lock();
        Figure = graphics.CreateObject(graphics.MakePreviewId(), stage ? &stage->World.GetStage() : nullptr);
        Figure->SetDirection(Angle);
    }
    Figure->Create(look);
    Figure->SetScale(scale);
    Figure->SetPosition({0.0f, height, 0.0f});
    Figure->PlayAction(stand, true);
}

void ModelPreview::ShowRole(const RoleLook& role, const AvatarParts& parts, UIModelConfig::Window window)
{
    const UIModelConfig::Placement* placement = UIModelConfig::Instance().Find(window, MakeRoleModelKey(role).Kind);
    const HVObjectDesc look = BuildRoleDesc(role, parts);
    // A role without an entry for this window gets scale 1 and height 0.
    placement ? Show(look, placement->Scale, placement->OffsetY) : Show(look);
}

void ModelPreview::Clear()
{
    // The stage stays and the angle is kept, so the next Show() makes a new figure that faces the
    // same way.
    Figure.reset();
}

void ModelPreview::SetAngle(float radians)
{
    Angle = radians;
    if (Figure)
    {
        Figure->SetDirection(Angle);
    }
}
