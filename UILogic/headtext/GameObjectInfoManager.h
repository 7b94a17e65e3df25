#pragma once

#include "gui/world/ITextOut.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/headtext/HeadLines.h"

#include <deque>

// Writes over the heads of all who are in view who they are, and how much life they have left.
class GameObjectInfoManager final : public GameManager, public Singleton<GameObjectInfoManager>
{
public:
    void SetUp() override;
    void Update() override;
    void Release() override;

    // How far above the point of his head it reaches.
    float GetHeight(const GameObject& object) const;

private:
    struct Head
    {
        UI::GUIPoint Place;
        float Distance; // from the camera
        float Life;     // 0 to 1
        const HeadInfo* Info;
    };

    void Collect(const GameObject& object);
    void Draw(const Head& head);
    void DrawBar(const Head& head);

    ITextOut& GetOutput(const HeadLine& line) const { return *Outputs[size_t(line.Font)]; }

    std::array<ITextOut*, HeadFontCount> Outputs{}; // the same for the same font
    UI::GUICanvas Bars;
    std::vector<Head> Heads;    // of this frame
    std::deque<HeadInfo> Infos; // theirs, and more from frames with more of them
};
