/*
 * Builds a small world of things for the tests that derive from it. Tables and texts are written
 * to a folder, the managers load them, and the hero gets a look and level that the tables refer
 * to. From there a test plays the server: it sends records in and reads back what the containers
 * hold, which requests went out and what the hero was told. The managers are singletons and are
 * begun anew for each fixture. Requests and texts are taken out as they are read, so a check
 * covers only what came since the one before.
 */
#pragma once

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"
#include "platform/Text.h"
#include "tests/logic/AskedServer.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"

// What a hero of level 5 owns, as records bring it. Things have short names, by which a container reads like "p5 s* -":
// five potions, a sword that something holds, and an empty slot.
class ThingsTest : public ObjectsTest, protected IPlayerNotices
{
protected:
    // Ids from Sword on have their rows in the equipment table, those below it in the item table.
    // MallManagerTest decides by that border whether an id becomes an item or a piece, so a new id
    // has to keep to its side.
    static constexpr uint32_t Token = 101, Clue = 102, Potion = 8001, Charm = 8004, Fang = 8011, Sword = 20001,
                              FineSword = 20002, Helmet = 20010, Ring = 20040, Banner = 20050;
    static constexpr auto Bag = ContainerType::NormalBag, QuestBag = ContainerType::QuestBag,
                          Worn = ContainerType::Worn;

    using Fields = std::vector<int>;

    // The references below are bound before this body runs, so the managers exist already. They
    // are set up only towards its end, once the files that they load are written.
    ThingsTest()
    {
        const std::string settings = ClientConfig::Instance().GetSysSettingsPath();
        // The Charm asks for class 1, race 2, sex 1 and level 5, which is just what the hero gets
        // below, so changing one of these in his role makes that limit alone fail. The Potion
        // stacks to 20 and the Fang to 50, sizes that a test of a full bag counts with.
        Folder.Write(settings + "Thing/ItemBaseAttribute.xml", R"(<T>
            <A ID="101" BagFlag="2" Destroy="0" Overlap="5"/>
            <A ID="102" BagFlag="2" Overlap="5" CharacterClass="15" Race="7" Sex="3" UseMode="1"/>
            <A ID="8001" BagFlag="1" Overlap="20" CharacterClass="15" Race="7" Sex="3" UseMode="1" CDType1="1"
               CDTime="5000" UseSpecialLimit="4" SaleCurrencyType="1" SaleCurrencyNum="25" AuctionBaseTax="30"/>
            <A ID="8002" BagFlag="1" CharacterClass="15" Race="7" Sex="3" UseMode="1" UseSpecialLimit="8"/>
            <A ID="8003" BagFlag="1" CharacterClass="15" Race="7" Sex="3" UseMode="1" UseSpecialLimit="16"/>
            <A ID="8004" BagFlag="1" CharacterClass="1" Race="2" Sex="1" PlayLv="5" UseMode="1" CDType1="1" CDType2="2"
               CDTime="5000" UseSpecialLimit="3" StateLimit="32"/>
            <A ID="8010" BagFlag="1" CharacterClass="15" Race="7" Sex="3" UseMode="1" ItemUseType="1"
               ClientScript="Read"/>
            <A ID="8011" BagFlag="1" Overlap="50" SaleCurrencyType="4" SaleCurrencyNum="10"/>
            <A ID="8012" BagFlag="1" CharacterClass="15" Race="7" Sex="3" UseMode="1" ItemUseType="5"/>
            <A ID="8013" BagFlag="1" CharacterClass="15" Race="7" Sex="3" UseMode="1" ItemUseType="6"/></T>)");
        // FineSword has the same limits as the Charm, so trying it on can fail by class, race or
        // sex. The Helmet has a currency but Sale 0, and the auction does not take it.
        Folder.Write(settings + "Thing/EquipBaseAttribute.xml", R"(<T>
            <A ID="20001" BagFlag="1" CharacterClass="15" Race="7" Sex="3" EquipType="1" SaleCurrencyType="3"
               SaleCurrencyNum="40" MendRadix="0.5"/>
            <A ID="20002" BagFlag="1" CharacterClass="1" Race="2" Sex="1" PlayLv="5" EquipType="1"/>
            <A ID="20010" BagFlag="1" CharacterClass="15" Race="7" Sex="3" EquipType="2" Sale="0"
               SaleCurrencyType="1"/>
            <A ID="20040" BagFlag="1" CharacterClass="15" Race="7" Sex="3" EquipType="10"/>
            <A ID="20050" BagFlag="2" CharacterClass="15" Race="7" Sex="3" EquipType="13"/></T>)");
        // s and S differ in case only, so a search by name that ignored case would mix up the two
        // swords.
        Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "Text/ThingDescription.xml", R"(<T>
            <A ID="101" Name="t"/><A ID="102" Name="q"/><A ID="8001" Name="p"/><A ID="8011" Name="f"/>
            <A ID="20001" Name="s"/><A ID="20002" Name="S"/><A ID="20010" Name="h"/><A ID="20040" Name="r"/>
            <A ID="20050" Name="b"/></T>)");
        Folder.Write(settings + "CDConfiguration.xml", "<T><A ID='1' Time='20000'/><A ID='2' Time='1000'/></T>");
        // Each text is its own key, so a test can compare what the hero was told with the key that
        // was looked up.
        LoadTexts({"CannotDestroyThing", "ItemUseErrorMsg_Status", "ItemUseErrorMsg_Map", "ItemUseErrorMsg_1",
                   "ItemUseErrorMsg_2",  "ItemUseErrorMsg_3",      "ItemUseErrorMsg_4",   "ItemUseErrorMsg_5",
                   "ItemUseErrorMsg_6",  "ItemUseErrorMsg_7",      "ItemUseErrorMsg_8",   "ItemUseErrorMsg_9",
                   "ItemUseErrorMsg_10", "ItemUseErrorMsg_11",     "ItemUseErrorMsg_12",  "EM_ClassError",
                   "EM_RaceError",       "EM_LevelError",          "EM_SexError",         "EM_CanNotEquipOfAppraisal",
                   "eNPCSellError_3",    "eNPCSellError_4",        "eNPCSellError_5",     "eNPCSellError_6",
                   "eNPCSellError_8",    "eNPCSellError_9",        "eNPCSellError_10",    "eNPCSellError_11"});
        // These load the files written above, so a test that changes a table later has to call
        // SetUp() again.
        Tables.SetUp();
        CoolDowns.SetUp();
        Things.SetUp();
        // From here on ShowMessage() gathers what the hero is told.
        SetPlayerNotices(this);
        Hero.SetRole({.Name = u"Hero", .Level = 5, .Look = {.Sex = 1, .Race = 2, .Job = 1}});
        using enum ObjectProperty;
        // Each value equals its maximum, so nothing is used up until a test says so.
        for (ObjectProperty number : {MaxHP, HP, MaxMP, MP, MaxSP, SP})
        {
            Hero.Set(number, 100);
        }
    }
    ~ThingsTest() override
    {
        // This comes first, since a notice told later would reach an object that is being
        // destroyed.
        SetPlayerNotices(nullptr);
        ThingContainers::Destroy();
        ThingAttributeManager::Destroy(); // it keeps its tables
    }

    // Each reads like its key, and others as these rows say.
    void LoadTexts(std::initializer_list<const char*> keys, std::string texts = "") const
    {
        // Rows given in texts come first, then one for each key. Keys go into the XML as they are,
        // so they must not hold a single quote, an ampersand or an opening angle bracket.
        for (const char* key : keys)
        {
            texts += Format("<A name='%s' string='%s'/>", key, key);
        }
        // The file is written anew on each call and holds only the rows of the last one.
        Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "Text/Message.xml", "<T>" + texts + "</T>");
        MessageTextManager::Instance().LoadAll(ClientConfig::Instance().GetLocalizationPath());
    }

    // Without those of another test.
    template <typename Manager>
    static Manager& Begin()
    {
        // Destroying first drops what an earlier test left. A reference to the old instance
        // dangles afterwards, so a fixture calls this once for each manager, where it binds its
        // reference.
        Manager::Destroy();
        return Manager::BeginAnew();
    }

    // Other fields keep their defaults. An empty ThingRecord, written {}, stands for an empty slot
    // in Fill().
    static ThingRecord MakeItem(uint32_t id, uint16_t count = 1)
    {
        ItemRecord item;
        item.Id = id;
        item.Count = count;
        return item;
    }
    static ThingRecord MakePiece(uint32_t id, uint16_t scoresToAppraise = 0)
    {
        EquipmentRecord piece;
        piece.Id = id;
        piece.AppraisalScores = scoresToAppraise;
        return piece;
    }

    // A record with these bytes after its header.
    static void Tell(uint16_t identifier, const Fields& bytes)
    {
        // Each number is cut to one byte, so larger fields are spelt out, low byte first: 1, 0, 1,
        // 0 is 65'537.
        RawRecord record(identifier);
        ByteWriter& fields = record.At(NetMessage::HeaderSize);
        std::ranges::for_each(bytes, [&](int byte) { fields.Write(uint8_t(byte)); });
        Send(record.Finish());
    }
    static void SetBalance(Currency currency, uint32_t amount) { TellGame(BalanceNotice{currency, amount}); }
    static std::vector<std::byte> MakeContent(ContainerType type, const std::vector<ThingRecord>& things,
                                              uint16_t first = 0, bool isPart = false)
    {
        return WriteRecord(ContainerContent{type, isPart, first, things});
    }
    // All of it, with that many slots.
    static void Fill(ContainerType type, const std::vector<ThingRecord>& things)
    {
        // The capacity goes first, so that the content has slots to lie in. It is one byte, which
        // allows at most 255 things. There are just as many slots as things, so a bag with room
        // needs {} among them.
        TellGame(ContainerCapacity{type, uint8_t(things.size())});
        Send(MakeContent(type, things));
    }

    // From one slot of his bag to another one.
    static constexpr ThingWay Way(int32_t from, int32_t to) { return {{Bag, from}, {Bag, to}}; }

    static std::string Show(ContainerType type = Bag)
    {
        // The count is written for items only, and before the star: twelve locked potions, a sword
        // and an empty slot read "p12* s -".
        std::string text;
        const ThingContainer& container = ThingContainers::Instance().Get(type);
        for (int32_t slot = 0; slot < container.GetSlotCount(); ++slot)
        {
            const Thing* thing = container.GetThing(slot);
            text += slot == 0 ? "" : " ";
            text += thing ? WideToUtf8(thing->GetName()) : "-";
            text += thing && thing->AsItem() ? Format("%u", thing->GetCount()) : "";
            text += thing && thing->IsLocked() ? "*" : "";
        }
        return text;
    }

    // Records as Server.TakeSent() has them.
    template <typename... Kinds>
    static std::vector<std::vector<std::byte>> Write(Kinds... records)
    {
        // The braces keep the records in the order of the arguments, one element for each.
        return {WriteRecord(std::move(records))...};
    }
    // What the server was asked for since the last time: identifiers, each with the bytes after its header.
    std::vector<Fields> TakeWishes()
    {
        // Reading empties the list in Server, so a second call in a row gives nothing. A record
        // without a body gives one number, its identifier.
        std::vector<Fields> wishes;
        for (const std::vector<std::byte>& record : Server.TakeSent())
        {
            Fields& wish = wishes.emplace_back(Fields{NetMessage(record).GetIdentifier()});
            for (size_t i = NetMessage::HeaderSize; i < record.size(); ++i)
            {
                wish.push_back(int(record[i]));
            }
        }
        return wishes;
    }

    // Texts are joined without a space, so a text that is told twice shows up twice in one string.
    void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override { Told += WideToUtf8(text); }
    std::string TakeTold() { return std::exchange(Told, {}); }

    // Members are begun in this order. The destructor destroys only two of the managers; CoolDowns
    // stays until Begin() is called for it again.
    AskedServer Server;
    CDConfiguration& CoolDowns = Begin<CDConfiguration>();
    ThingAttributeManager& Tables = Begin<ThingAttributeManager>();
    ThingContainers& Things = Begin<ThingContainers>();
    Player& Hero = Objects.GetMainPlayer();
    std::string Told;
};
