#pragma once

#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "logic/social/WordFilter.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/world/map/MapManager.h"
#include "tests/logic/thing/ThingsTest.h"

// What a hero of level 60 hears of guilds. The Owls are free, and the Gate leads the alliance Harbour.
class GuildsTest : public ThingsTest, protected IConsortiaNoticeEvent
{
protected:
    using Duty = ConsortiaDuty;
    static constexpr uint32_t Own = 501, Owls = 502, Gate = 503, Harbour = 801;
    static constexpr uint32_t SelfRole = 601, LinRole = 602, MeiRole = 603;

    GuildsTest()
    {
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Consortia.xml", R"(<Consortia>
            <DefaultValue><A ConsortiaMaxMemberNum="4"/><A ConsortiaItem="8004" UnionItem="8011"/></DefaultValue>
            <BuildInfo/>
            <BuildingImpact><A ID="3"><L Clevel="1" Type="1" Value="1"/><L Clevel="2" Type="1,2,3" Value="1,1,2"/></A>
            </BuildingImpact></Consortia>)");
        Folder.Write("Settings/Sys/Filter.dat", "ab");
        Begin<WordFilter>();
        Begin<MapManager>();
        Begin<NPCTalkManager>();
        Begin<ConsortiaNoticeRegister>().AddListener(this);
        Begin<ConsortiaConfig>().SetUp();
        Guilds.SetUp();
        Unions.SetUp();
        PracticeRecord entry(10006);
        entry.At(4).Write(Self);
        entry.At(8).Write(SelfRole);
        Send(entry.Finish(71));
        Hero.SetRole({.Name = u"Hero", .Level = 60});
        TellGuilds({{Owls, u"Owls", 0}, {Gate, u"Gate", Harbour}});
        TellUnions({{Harbour, u"Harbour", Gate}});
        Fill(Bag, {MakeItem(Charm), MakeItem(Fang, 3)});
        Forget();
    }
    ~GuildsTest() override
    {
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
    static std::vector<std::byte> MakeGuilds(const std::vector<Named>& guilds)
    {
        PracticeRecord record(24601);
        record.At(4).Write(uint32_t(guilds.size()));
        for (size_t start = 9; const Named& guild : guilds)
        {
            record.At(start).Write(guild.Id);
            record.At(start + 4).WriteText16(guild.Name, 32);
            record.At(start + 68).Write(guild.Other);
            record.At(start += 239);
        }
        return Take(record);
    }
    static void TellGuilds(const std::vector<Named>& guilds) { Send(MakeGuilds(guilds)); }
    static std::vector<std::byte> MakeUnions(const std::vector<Named>& unions)
    {
        PracticeRecord record(24603);
        record.At(4).Write(uint32_t(unions.size()));
        for (size_t start = 9; const Named& alliance : unions)
        {
            record.At(start).Write(alliance.Id);
            record.At(start + 4).WriteText16(alliance.Name, 32);
            record.At(start + 69).Write(alliance.Other);
            record.At(start += 73);
        }
        return Take(record);
    }
    static void TellUnions(const std::vector<Named>& unions) { Send(MakeUnions(unions)); }
    static std::vector<std::byte> MakeMembers(const std::map<uint32_t, Duty>& members)
    {
        PracticeRecord record(24607);
        record.At(4).Write(Own);
        record.At(8).Write(uint32_t(members.size()));
        for (size_t start = 13; const auto& [role, duty] : members)
        {
            record.At(start).Write(role);
            record.At(start + 4).WriteText16(u"Somebody", 32);
            record.At(start + 71).Write(duty);
            record.At(start += 94);
        }
        return Take(record);
    }
    static void TellMembers(const std::map<uint32_t, Duty>& members) { Send(MakeMembers(members)); }
    static void TellGuildOf(uint32_t role, uint32_t guild)
    {
        PracticeRecord record(24604);
        record.At(4).Write(role);
        record.At(8).Write(guild);
        Send(record.Finish(14));
    }
    static void TellEmbassy(uint8_t level)
    {
        PracticeRecord record(24610);
        record.At(4).Write(Own);
        record.At(8).Write(uint32_t(1));
        record.At(13).Write(BuildingKind::Embassy);
        record.At(15).Write(level);
        Send(record.Finish());
    }
    // With Lin, who leads the guild if he does not.
    static void Belong(Duty duty)
    {
        TellGuildOf(SelfRole, duty == Duty::None ? 0 : Own);
        if (duty != Duty::None)
        {
            TellGuilds({{Own, u"Cranes", GetGuild().GetUnion()}});
            TellMembers({{SelfRole, duty}, {LinRole, duty == Duty::Chairman ? Duty::Member : Duty::Chairman}});
        }
    }

    // What it leads to: the codes that the player reads, and the records that leave.
    std::string Try(const std::function<void()>& act)
    {
        Forget();
        act();
        for (const std::vector<std::byte>& record : Server.TakeSent())
        {
            Told += Format(">%u", NetMessage(record).GetIdentifier());
        }
        return TakeTold();
    }
    void Forget()
    {
        Server.TakeSent();
        TakeTold();
    }

    void OnConsortiaResult(ConsortiaResult result, const std::u16string&) override
    {
        Told += Format("%u", uint8_t(result));
    }
    void OnConsortiaNotice(const ConsortiaNotice& notice) override { Told += Format("?%u", uint8_t(notice.What)); }

    static std::vector<std::byte> Take(PracticeRecord& record)
    {
        const auto bytes = record.Finish();
        return {bytes.begin(), bytes.end()};
    }

    ConsortiaManager& Guilds = Begin<ConsortiaManager>();
    UnionManager& Unions = Begin<UnionManager>();
};
