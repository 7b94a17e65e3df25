#pragma once

#include "gui/world/ITextOut.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/headtext/HeadLines.h"
#include "UILogic/headtext/HeadPlace.h"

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
        HeadPlace Place;
        float Life; // 0 to 1
        const HeadInfo* Info;
        std::array<UI::GUIRect, 2> Lines = {}; // where they stand
        UI::GUIRect Bar = {}, Whole = {};      // all of it
    };

    void Collect(const GameObject& object);
    void LayOut(Head& head) const;
    void FadeCovered();
    void Draw(const Head& head);

    ITextOut& GetOutput(const HeadLine& line) const { return *Outputs[size_t(line.Font)]; }

    std::array<ITextOut*, HeadFontCount> Outputs{}; // the same for the same font
    UI::GUICanvas Bars;
    std::vector<Head> Heads;    // of this frame
    std::deque<HeadInfo> Infos; // theirs, and more from frames with more of them
};
