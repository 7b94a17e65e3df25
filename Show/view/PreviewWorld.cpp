/*
 * Sets up a scene, a camera and three render queues of its own and draws them into a texture that
 * the caller gives. Each draw runs culling, preparation, rendering and the closing stage in that
 * order. The target and the preparing stage are made anew when the texture changes.
 */
#include "Show/view/PreviewWorld.h"

using namespace QZ3D;

// From 998 to 999, farther than the camera sees: a shader may divide by the way between the two.
constexpr float NoFog = 998.999f;
constexpr D3DCOLOR Background = 0xFF0F1515;

PreviewWorld::PreviewWorld(gfxRenderer& renderer)
    : Renderer(renderer), PickQueue("RT_avatar_pick", Camera, qzSortMode::None),
      ObjectQueue("RT_doodad_solid", Camera, qzSortMode::None),
      EffectQueue("RT_particle_system", Camera, qzSortMode::None), Stage{{Scene, Camera, NoFog, EffectQueue},
                                                                         PickQueue,
                                                                         ObjectQueue},
      EntityCull("3DModelInUI_EntityCull", Scene, Camera), Render("3DModelInUI_SceneRender", renderer),
      PostRender("3DModelInUI_ScenePostRender", renderer)
{
    Camera.SetFov(0.523333f);
    Camera.SetNear(0.1f);
    Camera.SetFar(50.0f);
    Camera.SetPosition({0.0f, 2.0f, -8.0f});
    for (qzRenderQueue* queue : {&PickQueue, &ObjectQueue, &EffectQueue})
    {
        EntityCull.AddQueue(*queue);
        Render.AddQueue(*queue);
    }
}

void PreviewWorld::Draw(gfxTexture& picture, uint32_t elapsedMilliseconds)
{
    if (Picture != &picture)
    {
        SetPicture(picture);
    }
    // Empty when no target could be made for the picture; then all stages are left out.
    if (PreRender)
    {
        EntityCull.Draw(elapsedMilliseconds);
        PreRender->Draw(elapsedMilliseconds);
        Render.Draw(elapsedMilliseconds);
        PostRender.Draw(elapsedMilliseconds);
    }
}

void PreviewWorld::SetPicture(gfxTexture& picture)
{
    // Ended first, because it was built on the old target, which is replaced below.
    PreRender.reset();
    Picture = &picture;
    Target = CreateRenderTarget(picture, true);
    if (Target)
    {
        // A picture of 256 by 512 gives 0.5, so figures are not stretched.
        Camera.SetAspect(float(picture.GetWidth()) / float(picture.GetHeight()));
        PreRender.emplace("3DModelInUI_ScenePreRender", Renderer, Camera, *Target);
        PreRender->Background = Background;
    }
}
