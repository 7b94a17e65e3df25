#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <map>
#include <string>
#include <vector>

// The pictures of a cool-down, from "CoolingIconPos.xml".
class CoolingIconTable final : public GameManager, public Singleton<CoolingIconTable>
{
public:
    void SetUp() override;

    std::string Texture;                       // with all of them, each at its place
    std::map<uint16_t, UI::GUIPoint> Permille; // by how much of it is over
    std::vector<UI::GUIPoint> Complete;        // one after the other, once it is over
};

// Covers an icon as far as its cool-down has yet to run.
class CoolDownIcon
{
public:
    CoolDownIcon() = default;
    // As large as the icon.
    explicit CoolDownIcon(UI::IGUIElement& icon);

    // How much is left: from 1, which is all, to 0. Called in each slow tick, also for what does not cool down.
    void SetProgress(float left);
    // At once, without the pictures of its end.
    void Hide();

private:
    UI::ElementRef<> Cover;
    size_t NextComplete = SIZE_MAX; // of the pictures at its end
};
