#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/social/ChatLogic.h"
#include "logic/social/RelationManager.h"
#include "UILogic/LayoutWindow.h"

// The player's friends and foes, and what he lets them know of himself.
class RelationMainUI final : public GameManager,
                             public LayoutWindow,
                             public IRelationEvent,
                             public IChatUIEvent,
                             public Singleton<RelationMainUI>
{
public:
    void SetUp() override;
};
