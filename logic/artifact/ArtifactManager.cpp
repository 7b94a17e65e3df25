/*
 * Holds the player's holes as the records bring them, turns the souls in them into learned skills,
 * and checks, prices and sends the work on a hole. Request runs the check that belongs to the
 * window, and Send builds the record from the things laid out. Holes does not change then, but
 * only when a notice or a hole change arrives; the answers merely settle the request and tell the
 * player how it went. After each change of Holes the skills are rebuilt before the listeners hear
 * of it, so they find both in step.
 */
#include "logic/artifact/ArtifactManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

ArtifactManager::ArtifactManager()
    : WorkService(WorksOnSouls, {{"AS_BesetSoul", Inlaying}, {"AS_RemoveSoul", Removing}, {"AS_UpgradeHole", Raising}},
                  ThingLockState::Artifact)
{
}

void ArtifactManager::SetUp()
{
    ArtifactConfig::Instance(); // read now, and not in a fight
    WorkService::SetUp();
    Receive(&ArtifactManager::OnNotice);
    Receive(&ArtifactManager::OnHoleChanged);
    Receive(&ArtifactManager::OnInlaid);
    Receive(&ArtifactManager::OnRemoved);
    Receive(&ArtifactManager::OnRaised);
    Receive(&ArtifactManager::OnGains);
    Receive(&ArtifactManager::OnPower);
}

void ArtifactManager::Release()
{
    WorkService::Release();
    if (SkillMgr::Exists())
    {
        // The skills were added with this object as their source, so the same object takes them
        // back. Exists is asked first because Instance may have nothing to give at this point.
        SkillMgr::Instance().RemoveSkillsOfSource(*this);
    }
}

std::vector<uint16_t> ArtifactManager::GetHoleSkills(size_t index) const
{
    // The checked access comes first and covers the plain one behind it. A closed hole, and a soul
    // without an entry, both end in an empty list.
    const SoulConfig* soul = Holes.at(index).IsOpen ? ArtifactConfig::Instance().FindSoul(Holes[index].Soul) : nullptr;
    return soul ? soul->Skills : std::vector<uint16_t>();
}

// The highest hole counts of several that bring the same skill.
void ArtifactManager::GiveSkills()
{
    // A new entry starts at 0, so the first hole sets the level and later ones can only lift it.
    // With holes of level 3 and 5 for one skill it goes 0, 3, 5, and the skill is learned once, at
    // 5.
    std::map<uint16_t, uint8_t> levels;
    for (size_t i = 0; i < Holes.size(); ++i)
    {
        for (const uint16_t skill : GetHoleSkills(i))
        {
            levels[skill] = std::max(levels[skill], uint8_t(Holes[i].Level));
        }
    }
    SkillMgr& skills = SkillMgr::Instance();
    // Everything is taken back first, or the skills of a soul that has left would stay. This makes
    // it a full rebuild that may follow any change of Holes.
    skills.RemoveSkillsOfSource(*this);
    for (const auto& [skill, level] : levels)
    {
        skills.AddLearnedSkill(skill, level, *this);
    }
}

// No status keeps him from those of his main soul.
SkillUse ArtifactManager::CheckUse(uint16_t skill) const
{
    const std::vector<uint16_t> main = GetHoleSkills(0);
    const bool isFree = std::ranges::find(main, skill) != main.end();
    // The whole "or" is the condition of the choice. Sent only means that there is no objection;
    // nothing is sent here.
    return isFree || !GetMainPlayer().GetStatusManager().CannotUseSkills() ? SkillUse::Sent : SkillUse::CannotUseSkills;
}

const char* ArtifactManager::Check(const Thing& thing, int32_t slot) const
{
    struct Rule
    {
        ItemType Type;
        const char* Refusal;
    };
    // The rows stand in the order of Slot, from Soul to Stone, since slot is the index. It must be
    // from 0 to 3, and a new slot needs its row at the same position. The result is null for a
    // thing that fits.
    constexpr Rule rules[] = {{ItemType::Soul, "OnePerOnce"},
                              {ItemType::SoulThread, "OnePerOnce"},
                              {ItemType::SoulShears, "AS_Cue200"},
                              {ItemType::SoulStone, "AS_Cue304"}};
    const Rule& rule = rules[slot];
    return thing.AsItem() && thing.AsItem()->GetItemType() == rule.Type ? nullptr : rule.Refusal;
}

uint32_t ArtifactManager::GetCost(int32_t window, size_t index) const
{
    const ArtifactConfig& rules = ArtifactConfig::Instance();
    const ArtifactHole& hole = GetHole(index);
    if (window == Raising)
    {
        // The price stands with the level to be reached: a hole of level 2 is looked up at 3.
        const HoleLvConfig* next = rules.FindHoleLevel(index, uint16_t(hole.Level + 1));
        return next && hole.IsOpen ? next->Money : 0;
    }
    const Thing* set = GetThing(Slot::Soul);
    // Removing is priced by the soul in the hole, inlaying by the thing laid out, so that price
    // follows what the player puts in before anything is sent.
    const SoulConfig* soul = rules.FindSoul(window == Removing ? hole.Soul : set ? set->GetId() : 0);
    return !soul ? 0 : window == Removing ? soul->PickMoney : soul->InlayMoney;
}

const char* ArtifactManager::CheckInlay(const ArtifactHole& hole, size_t index) const
{
    const ArtifactConfig& rules = ArtifactConfig::Instance();
    const Item* thing = GetItem(Slot::Soul);
    const SoulConfig* soul = thing ? rules.FindSoul(thing->GetId()) : nullptr;
    // These come first because the checks below read thing and soul, which are not null from here
    // on.
    if (!hole.IsOpen || hole.Soul != 0 || !soul)
    {
        return !hole.IsOpen ? "AS_Cue1" : hole.Soul != 0 ? "AS_Cue100" : "AS_Cue107";
    }
    // The first filled hole gives the quadrant that a new soul has to match. With no filled hole
    // it stays 0, and 0 on either side fits everything: 2 against 3 is refused, 2 against 0 is
    // not.
    const auto other =
        std::ranges::find_if(Holes, [](const ArtifactHole& each) { return each.IsOpen && each.Soul != 0; });
    const SoulConfig* first = other == Holes.end() ? nullptr : rules.FindSoul(other->Soul);
    const uint32_t quadrant = first ? first->Quadrant : 0;
    // The first refusal that applies is the one he reads. A main soul goes into hole 0 and nowhere
    // else, and the other holes take nothing until hole 0 is filled, so the main soul has to come
    // first.
    return thing->GetAttributes().PlayLv > GetMainPlayer().GetLevel()                      ? "AS_Cue102"
           : quadrant != 0 && soul->Quadrant != 0 && quadrant != soul->Quadrant            ? "AS_Cue103"
           : soul->IsMain != (index == 0)                                                  ? "AS_Cue108"
           : !soul->IsMain && Holes[0].Soul == 0                                           ? "AS_Cue104"
           : !CurrencyManager::Instance().CanPay(soul->InlayMoney, PaymentMode::SoulInlay) ? "AS_Cue109"
                                                                                           : nullptr;
}

const char* ArtifactManager::CheckRemoval(const ArtifactHole& hole) const
{
    // A soul without an entry has no price, and the check for money is then passed over instead of
    // refusing.
    const SoulConfig* soul = ArtifactConfig::Instance().FindSoul(hole.Soul);
    const bool needsRoom = GetThing(RemovalAid); // without the aid, the soul is lost
    return !hole.IsOpen                                                                             ? "AS_Cue1"
           : hole.Soul == 0                                                                         ? "AS_Cue2"
           : soul && !CurrencyManager::Instance().CanPay(soul->PickMoney, PaymentMode::SoulRemoval) ? "AS_Cue203"
           : needsRoom && ThingContainers::Instance().FindFreeSlot(ContainerType::NormalBag) == -1  ? "AS_Cue204"
                                                                                                    : nullptr;
}

const char* ArtifactManager::CheckRaising(const ArtifactHole& hole, size_t index) const
{
    const HoleLvConfig* next = ArtifactConfig::Instance().FindHoleLevel(index, uint16_t(hole.Level + 1));
    // Raising ends at MaxHoleLevel or where no next entry exists, whichever comes first. Below,
    // next is not null.
    if (!hole.IsOpen || !next || hole.Level >= ArtifactConfig::MaxHoleLevel)
    {
        return hole.IsOpen ? "AS_Cue3" : "AS_Cue1";
    }
    const Player& player = GetMainPlayer();
    // Level, money, experience and stone are asked in this order, and he reads only the first that
    // is lacking.
    return player.GetLevel() < next->PlayerLv                                        ? "AS_Cue300"
           : !CurrencyManager::Instance().CanPay(next->Money, PaymentMode::SoulHole) ? "AS_Cue301"
           : player.GetExp() < next->Exp                                             ? "AS_Cue303"
           : !GetThing(Stone)                                                        ? "AS_Cue305"
                                                                                     : nullptr;
}

void ArtifactManager::Request(int32_t window, size_t index)
{
    const ArtifactHole& hole = GetHole(index);
    // Any window other than Inlaying and Removing counts as Raising, here and in Send.
    const char* why = window == Inlaying   ? CheckInlay(hole, index)
                      : window == Removing ? CheckRemoval(hole)
                                           : CheckRaising(hole, index);
    if (why)
    {
        TellPlayer(why);
    }
    else if (window == Removing && !GetThing(RemovalAid))
    {
        // The soul is remembered by its id and compared again on the answer, because the window,
        // the hole and the waiting may all have changed while the question stood.
        AskPlayer(GetMessageText("AS_RemoveForGood"),
                  [=, this, soul = hole.Soul]
                  {
                      if (GetWindow() == Removing && GetHole(index).Soul == soul && !IsWaiting()) // he is still there
                      {
                          Send(window, index);
                      }
                  });
    }
    else
    {
        Send(window, index);
    }
}

void ArtifactManager::Send(int32_t window, size_t index)
{
    const auto hole = uint16_t(index);
    const auto getPlace = [this](int32_t slot)
    {
        const std::vector<ThingPlace> places = GetPlaces(slot);
        // An empty slot goes out as a place in no container, and RemoveSoulRequest derives its
        // flag for the aid from just that.
        return places.empty() ? ThingPlace{ContainerType::None, 0} : places.front();
    };
    if (window == Inlaying)
    {
        // CheckInlay has made sure of the soul, but not of the aid, which may be missing.
        Ask(InlaySoulRequest{hole, getPlace(Slot::Soul), getPlace(InlayAid), GetNpc()});
    }
    else if (window == Removing)
    {
        const ThingPlace aid = getPlace(RemovalAid);
        Ask(RemoveSoulRequest{hole, aid.Container != ContainerType::None, aid, GetNpc()});
    }
    else
    {
        Ask(RaiseHoleRequest{hole, getPlace(Stone), GetNpc()});
    }
}

void ArtifactManager::OnNotice(const ArtifactNotice& notice)
{
    Holes = notice.Holes;
    GiveSkills();
    TellChanged();
}

void ArtifactManager::OnHoleChanged(const ArtifactHoleChange& change)
{
    // An index beyond the holes is ignored. One changed hole still rebuilds all skills, as another
    // hole may now have the highest level for a shared one.
    if (change.Index < Holes.size())
    {
        Holes[change.Index] = change.Hole;
        GiveSkills();
        TellChanged();
    }
}

void ArtifactManager::OnInlaid(const SoulInlaid& answer)
{
    // Settle has to stand first: the other way round, an answer that is not to be told would leave
    // the request unsettled.
    if (Settle() && answer.IsTold)
    {
        TellPlayer(answer.IsDone ? "AS_Cue105" : "AS_Cue106");
    }
}

void ArtifactManager::OnRemoved(const SoulRemoved& answer)
{
    if (Settle() && answer.IsTold)
    {
        TellPlayer(answer.HasAid ? "AS_Cue202" : "AS_Cue201");
    }
}

void ArtifactManager::OnRaised(const HoleRaised& answer)
{
    if (Settle() && answer.IsTold)
    {
        TellPlayer("AS_Cue302");
    }
}

void ArtifactManager::OnGains(const ArtifactGains& gains)
{
    // Gains and Power arrive as finished values. Neither is worked out from Holes, so a hole
    // change alone leaves them as they are.
    Gains = gains.Values;
    TellChanged();
}

void ArtifactManager::OnPower(const ArtifactPower& power)
{
    Power = power.Value;
    TellChanged();
}
