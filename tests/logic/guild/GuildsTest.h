/*
 * Gives guild tests a hero, three guilds, one alliance and the managers that keep them, without a
 * real server. Functions beginning with Make build records and those beginning with Tell hand them
 * to the game, so a test sets the scene by telling and then acts inside Try. Try gathers results,
 * notices and outgoing records into one short string to compare. The hero starts without a guild,
 * and Belong puts him into one.
 */
#pragma once

#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "logic/social/WordFilter.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/world/map/MapManager.h"
#include "records/WorldRecords.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

// What a hero of level 60 hears of guilds. The Owls are free, and the Gate leads the alliance Harbour.
class GuildsTest : public ThingsTest, protected IConsortiaNoticeEvent
{
protected:
    using Duty = ConsortiaDuty;
    static constexpr uint32_t Own = 501, Owls = 502, Gate = 503, Harbour = 801;
    static constexpr uint32_t SelfRole = 601, LinRole = 602, MeiRole = 603;

    GuildsTest()
    {
        // A guild holds four members at most. An embassy of level 1 lets it join an alliance;
        // level 2 also lets it found one, which then has room for two guilds.
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Consortia.xml", R"(<Consortia>
            <DefaultValue><A ConsortiaMaxMemberNum="4"/><A ConsortiaItem="8004" UnionItem="8011"/></DefaultValue>
            <BuildInfo/>
            <BuildingImpact><A ID="3"><L Clevel="1" Type="1" Value="1"/><L Clevel="2" Type="1,2,3" Value="1,1,2"/></A>
            </BuildingImpact></Consortia>)");
        // Both files are written before the filter and the rules begin, so these find their
        // content in place.
        Folder.Write("Settings/Sys/Filter.dat", "ab");
        Begin<WordFilter>();
        Begin<MapManager>();
        Begin<NPCTalkManager>();
        Begin<ConsortiaNoticeRegister>().AddListener(this);
        Begin<ConsortiaConfig>().SetUp();
        // The two managers exist already, begun by the member initialisers below, but are set up
        // only now, after the rules and the notice register they work with.
        Guilds.SetUp();
        Unions.SetUp();
        TellGame(WorldEntry{.PlayerId = Self, .RoleId = SelfRole});
        Hero.SetRole({.Name = u"Hero", .Level = 60});
        TellGuilds({{Owls, u"Owls", 0}, {Gate, u"Gate", Harbour}});
        TellUnions({{Harbour, u"Harbour", Gate}});
        Fill(Bag, {MakeItem(Charm), MakeItem(Fang, 3)});
        // Drops what the preparations themselves sent and told, so that a test begins with nothing
        // pending.
        Forget();
    }
    ~GuildsTest() override
    {
        // The managers go before the rules and the register, and those before what was begun ahead
        // of them. The references Guilds and Unions must not be used after this.
        UnionManager::Destroy();
        ConsortiaManager::Destroy();
        ConsortiaConfig::Destroy();
        ConsortiaNoticeRegister::Destroy();
        NPCTalkManager::Destroy();
        MapManager::Destroy();
        WordFilter::Destroy();
    }

    struct Named
    {
        uint32_t Id;
        std::u16string Name;
        uint32_t Other; // the alliance of a guild, and the first guild of an alliance
    };
    static ConsortiaList MakeGuilds(const std::vector<Named>& guilds)
    {
        ConsortiaList list;
        for (const Named& guild : guilds)
        {
            list.Entries.push_back({.Id = guild.Id, .Name = guild.Name, .Union = guild.Other});
        }
        return list;
    }
    static void TellGuilds(const std::vector<Named>& guilds) { TellGame(MakeGuilds(guilds)); }
    static UnionList MakeUnions(const std::vector<Named>& unions)
    {
        UnionList list;
        for (const Named& alliance : unions)
        {
            list.Entries.push_back({alliance.Id, alliance.Name, alliance.Other});
        }
        return list;
    }
    static void TellUnions(const std::vector<Named>& unions) { TellGame(MakeUnions(unions)); }
    static ConsortiaMemberList MakeMembers(const std::map<uint32_t, Duty>& members)
    {
        // The map gives a role one duty and lists the roles in rising order, so the record looks
        // the same however a test writes it. The guild is always Own.
        ConsortiaMemberList list{.Guild = Own};
        for (const auto& [role, duty] : members)
        {
            ConsortiaMember& member = list.Entries.emplace_back();
            member.Role = role;
            member.Name = u"Somebody";
            member.Duty = duty;
        }
        return list;
    }
    static void TellMembers(const std::map<uint32_t, Duty>& members) { TellGame(MakeMembers(members)); }
    static void TellGuildOf(uint32_t role, uint32_t guild)
    {
        // Guild 0 takes the role out of its guild.
        TellGame(PlayerConsortiaInfo{.Role = role, .Guild = guild});
    }
    static void TellEmbassy(uint8_t level)
    {
        TellGame(BuildingLevels{.Guild = Own, .Entries = {{{BuildingKind::Embassy}, level}}});
    }
    // With Lin, who leads the guild if he does not.
    static void Belong(Duty duty)
    {
        // With None the story ends here: the guild and its list stay as they were last told.
        TellGuildOf(SelfRole, duty == Duty::None ? 0 : Own);
        if (duty != Duty::None)
        {
            // The present alliance is passed on, since telling a guild again with 0 would take it
            // out of the alliance that a test has just arranged.
            TellGuilds({{Own, u"Cranes", GetGuild().GetUnion()}});
            TellMembers({{SelfRole, duty}, {LinRole, duty == Duty::Chairman ? Duty::Member : Duty::Chairman}});
        }
    }

    // What it leads to: the codes that the player reads, and the records that leave.
    std::string Try(const std::function<void()>& act)
    {
        Forget();
        act();
        // Outgoing records are added after the act is over, so they stand behind the results and
        // notices even if they left earlier. Result 3 followed by record 15001 reads "3>15001".
        for (const std::vector<std::byte>& record : Server.TakeSent())
        {
            Told += Format(">%u", NetMessage(record).GetIdentifier());
        }
        return TakeTold();
    }
    void Forget()
    {
        // Both sources are emptied; a record left in the server would turn up in the next string.
        Server.TakeSent();
        TakeTold();
    }

    void OnConsortiaResult(ConsortiaResult result, const std::u16string&) override
    {
        Told += Format("%u", uint8_t(result));
    }
    // The question mark tells a notice from a result, which is a bare number, and from a record,
    // which has ">".
    void OnConsortiaNotice(const ConsortiaNotice& notice) override { Told += Format("?%u", uint8_t(notice.What)); }

    // These run before the constructor's body, which can therefore use both managers from its
    // first line.
    ConsortiaManager& Guilds = Begin<ConsortiaManager>();
    UnionManager& Unions = Begin<UnionManager>();
};
