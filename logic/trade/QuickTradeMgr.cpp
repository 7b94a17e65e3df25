/*
 * Starts a trade with the selected object or, if nothing is selected, with the next one picked,
 * and turns away whatever is not another player.
 */
#include "logic/trade/QuickTradeMgr.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/control/PickMode.h"
#include "logic/world/control/TargetGameObjectManager.h"

static void TradeWith(const GameObject& object)
{
    if (object.GetType() == GameObjectType::ProxyPlayer)
    {
        TradeManager::Instance().RequestTrade(object);
    }
    else
    {
        TellPlayer("ShortTrade_ObjectError");
    }
}

void QuickTradeMgr::SetUp()
{
    LuaSystem::Instance().Bind("UIShow.QuickTrade", [] { Instance().TradeWithTarget(); });
}

void QuickTradeMgr::TradeWithTarget()
{
    // A selected object of the wrong kind ends in the error text; it does not lead on to picking.
    if (const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject())
    {
        TradeWith(*target);
    }
    else
    {
        PickMode::Instance().Begin(GameCursor::Trade, [](GameObject& object) { TradeWith(object); });
    }
}
