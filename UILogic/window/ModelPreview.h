#pragma once

#include "engine/math/Transform.h"
#include "gui/widget/ElementRef.h"
#include "logic/world/object/UIModelConfig.h"
#include "records/RoleRecord.h"
#include "Show/object/HVObjectDesc.h"

#include <memory>

class HVObject;

// A figure in a window, such as the player in his looks, a pet or a mount. It is only drawn while its widget can be
// seen.
class ModelPreview
{
public:
    // The widget shows the figure as its picture.
    explicit ModelPreview(UI::ElementRef<> widget);
    ModelPreview(const ModelPreview&) = delete;
    ModelPreview& operator=(const ModelPreview&) = delete;
    ~ModelPreview();

    // Another look keeps the angle. The height is that of its feet.
    void Show(const HVObjectDesc& look, float scale = 1.0f, float height = 0.0f);
    // A hero in those parts, as tall as all others in that window.
    void ShowRole(const RoleLook& role, const AvatarParts& parts,
                  UIModelConfig::Window window = UIModelConfig::Window::Attributes);
    void Clear();

    static constexpr float TowardsPlayer = QZ3D::TwoPi / 2;
    static constexpr float HalfAside = TowardsPlayer - 0.7f; // shows more of animals
    void SetAngle(float radians);
    void Turn(float radians) { SetAngle(Angle + radians); }

private:
    class Stage;

    UI::ElementRef<> Widget;
    std::weak_ptr<Stage> Drawn;       // belongs to the 3D view; null without a device
    std::unique_ptr<HVObject> Figure; // null for none
    float Angle = TowardsPlayer;
};
