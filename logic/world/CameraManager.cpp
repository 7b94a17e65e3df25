#include "logic/world/CameraManager.h"

#include "core/config/FrameInfo.h"
#include "logic/object/GameObjectManager.h"
#include "logic/world/MapManager.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

#include <cmath>

namespace
{
constexpr float FarDistance = 25.0f;
constexpr float NearPitch = 0.47f, FarPitch = 0.655f;

constexpr float ZoomOfWheel = 0.08f, ZoomPerMillisecond = 0.0007f;
}

void CameraManager::SetUp()
{
    MapManager::Instance().AddListener(this);
    MessageSubject::Instance().AddWindowReceiver(this);
}

void CameraManager::ApplyPreset()
{
    const HVObject* model = GameObjectManager::Instance().GetMainPlayer().GetModel();
    const auto preset = std::ranges::find(Presets, model ? model->GetDesc().Kind : 0, &Preset::Kind);
    if (preset != std::end(Presets))
    {
        Now = *preset;
    }
    Place();
}

void CameraManager::OnMapLoaded(const glm::vec3&)
{
    GraphicsManager::Instance().GetCamera().RestoreCamera();
    Place();
}

void CameraManager::Place() const
{
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    camera.GetControl().SetPitchLimits(NearPitch, FarPitch);
    camera.GetControl().SetPitch(std::lerp(NearPitch, FarPitch, Zoom));
    camera.SetCameraDistance(std::lerp(Now.Distance, FarDistance, Zoom));
}

void CameraManager::Update()
{
    const HVObject* model = GameObjectManager::Instance().GetMainPlayer().GetModel();
    if (!model)
    {
        return;
    }
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    const glm::vec3 target = model->GetPosition() + glm::vec3(0, Now.TargetHeight + ExtraTargetHeight, 0);
    if (target != camera.GetControl().GetTarget())
    {
        camera.SetCameraTarget(target);
    }
    if (Zoom != WantedZoom)
    {
        const float way = ZoomPerMillisecond * float(CurrentFrame.Elapsed);
        Zoom += std::clamp(WantedZoom - Zoom, -way, way);
        Place();
    }
}

bool CameraManager::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message != WM_MOUSEWHEEL)
    {
        return false;
    }
    const float turn = HighWord(intptr_t(wParam)) > 0 ? -ZoomOfWheel : ZoomOfWheel;
    if ((WantedZoom - Zoom) * turn < 0)
    {
        WantedZoom = Zoom; // he has changed his mind
    }
    WantedZoom = std::clamp(WantedZoom + turn, 0.0f, 1.0f);
    return false;
}
