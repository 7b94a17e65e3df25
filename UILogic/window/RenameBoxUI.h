#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/NameBox.h"

// The name of a team, a guild …
class RenameBoxUI final : public GameManager, public NameBox, public Singleton<RenameBoxUI>
{
public:
    void SetUp() override;

    void Ask(const std::u16string& question, const std::u16string& name, OnName onName);
};
