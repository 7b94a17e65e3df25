/*
 * Sets energy items whose ids agree in their low 16 bits and checks what goes to the server and
 * what the game remembers when that record comes back.
 */
#include "logic/automation/AutoFightLogic.h"
#include "logic/world/map/MapManager.h"
#include "tests/logic/thing/ThingsTest.h"

using AutoFightLogicTest = ThingsTest;

// The record of the player's wishes has room for short ids only.
TEST_F(AutoFightLogicTest, AnEnergyItemIsNeverTakenForAnotherOne)
{
    // The rare one is 65536 + 8240 = 73776, which cut to 16 bits would be 8240 again, the other
    // item.
    constexpr uint32_t incense = 8240, rareIncense = 0x1'0000 + incense;
    // Has to be written before SetUp of ThingAttributeManager, so that both items are known as
    // things.
    Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Thing/ItemBaseAttribute.xml",
                 Format("<T><A ID='%u' ItemType='20'/><A ID='%u' ItemType='20'/></T>", incense, rareIncense));
    Begin<ThingAttributeManager>().SetUp();
    Begin<MapManager>();
    AutoFightLogic& fight = Begin<AutoFightLogic>();
    fight.SetUp();
    for (const auto& [item, sent] : {std::pair(incense, incense), {rareIncense, 0u}, {0u, 0u}})
    {
        fight.SetItem(item);
        const std::vector<std::vector<std::byte>> records = Server.TakeSent();
        ASSERT_EQ(records.size(), 1u);
        // An id that does not fit is sent as 0, the same as no item at all.
        EXPECT_EQ(NetMessage(records[0]).GetReader(28).Read<uint16_t>(), sent);
        Send(records[0]); // as the server keeps it for him
        // The record that comes back says 0 for the rare item, and this must not wipe out the
        // choice made in the game.
        EXPECT_EQ(fight.GetOptions().EnergyItem, item);
    }
    AutoFightLogic::Destroy();
    MapManager::Destroy();
}
