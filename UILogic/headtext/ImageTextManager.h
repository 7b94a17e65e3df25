#pragma once

#include "gui/world/IImageTextOut.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/world/object/ObjectRef.h"
#include "UILogic/headtext/HeadPlace.h"
#include "UILogic/headtext/ImageTextGroup.h"

// Draws what rises from heads: damage, experience, "Miss". Only heads with a text cost anything.
class ImageTextManager final : public GameManager, public IFloatTextEvent, public Singleton<ImageTextManager>
{
public:
    void SetUp() override;
    void Update() override;

private:
    void OnFloatText(const GameObject& object, std::u16string_view text, FloatTextLane lane, uint32_t color) override;

    struct Head
    {
        ObjectRef Whose;
        ImageTextGroup Texts;
        std::optional<HeadPlace> Place = {}; // in this frame
    };
    void Draw(const Head& head);

    std::vector<Head> Heads;
    IImageTextOut* Output = nullptr;
};
