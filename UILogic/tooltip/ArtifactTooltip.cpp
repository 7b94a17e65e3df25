/*
 * Builds the tooltip of one hole in the artifact. FillTooltip writes the name, level, state and
 * description first, and for an open hole with a soul it adds the soul's gains and then the
 * skills. Both additions go by the level of the hole and bring their own separators, so they leave
 * no trace when they have nothing to show.
 */
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/artifact/ArtifactManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "UILogic/tooltip/TooltipData.h"

namespace
{
std::u16string Write(uint32_t number)
{
    return Format(u"%u", number);
}

// The player's gain by a soul: a part of the soul's value for each attribute. Less than a hundredth is nothing.
void AddSoul(TooltipPage& page, size_t index, const ArtifactHole& hole)
{
    // The texts are matched to the level's Gains by index, so both must keep the same order.
    constexpr const char* texts[SoulGainCount] = {
        "SspndArtifPerSoal_MaxHp",     "SspndArtifPerSoal_MaxMp",     "SspndArtifPerSoal_MinPhyAct",
        "SspndArtifPerSoal_MaxPhyAct", "SspndArtifPerSoal_MinMagAct", "SspndArtifPerSoal_MaxMagAct",
        "SspndArtifPerSoal_PhyDef",    "SspndArtifPerSoal_MagDef",    "SspndArtifPerSoal_Crit"};
    constexpr float sumError = 0.001f; // 0.29 shall not be 28 %
    const HoleLvConfig* level = ArtifactConfig::Instance().FindHoleLevel(index, hole.Level);
    std::vector<std::u16string> gains;
    // A level without a configuration gives no gains, and so the whole section is left out.
    for (size_t i = 0; i < SoulGainCount && level; ++i)
    {
        // The cast cuts off the rest: a gain of 0.295 is shown as 29, and one of 0.004 becomes 0
        // and gets no line.
        const auto percent = uint32_t(level->Gains[i] * 100 + sumError);
        if (percent > 0)
        {
            gains.push_back(
                FillText(texts[i], {{u"{%PerVal%}", Write(percent)},
                                    {u"{%Val%}", Write(uint32_t(double(hole.SoulValue) * level->Gains[i]))}}));
        }
    }
    // The gains are collected first so that the heading with the soul's name and value appears
    // only if a line follows it.
    if (!gains.empty())
    {
        const std::u16string& name = ThingAttributeManager::Instance().GetThingName(hole.Soul);
        page.Add(TooltipSeparator());
        page.Add(TooltipLine{FillText("SspndArtifSoalType", {{u"{%Name}", name}})});
        page.Add(TooltipLine{FillText("SspndArtifSoalVal", {{u"{%SoalVal%}", Write(hole.SoulValue)}})});
        std::ranges::for_each(gains, [&page](const std::u16string& gain) { page.Add(TooltipLine{gain}); });
    }
}

void AddSkills(TooltipPage& page, size_t index, const ArtifactHole& hole)
{
    const SkillMgr& skills = SkillMgr::Instance();
    for (const uint16_t skill : ArtifactManager::Instance().GetHoleSkills(index))
    {
        // A skill that has no configuration at the hole's level is passed over, separator
        // included.
        if (const std::optional<SkillConfig> config = skills.GetSkillConfig(skill, uint8_t(hole.Level)))
        {
            page.Add(TooltipSeparator());
            page.Add(TooltipLine{FillText(
                "SspndArtifSkill", {{u"{%SP%}", Write(config->SP)},
                                    {u"{%SkillName%}", skills.GetSkillName(skill)},
                                    {u"{%SkillDscrip%}", skills.FormatSkillDescription(skill, uint8_t(hole.Level))}})});
        }
    }
}
}

TooltipPages FillTooltip(const ArtifactHoleTip& tip)
{
    const ArtifactHole& hole = ArtifactManager::Instance().GetHole(tip.Hole);
    const HoleText* text = ArtifactConfig::Instance().FindHoleText(tip.Hole);
    TooltipPages pages;
    // Without a text for the hole the pages go back empty, before anything is written.
    if (!text)
    {
        return pages;
    }
    // Being closed comes first: such a hole is shown as not open even if a soul is recorded for
    // it, and the test further down leaves out its gains and skills, too.
    const char* state = !hole.IsOpen     ? "SspndArtifIsntOpen"
                        : hole.Soul != 0 ? "SspndArtifIsBeset"
                                         : "SspndArtifIsntBeset";
    pages[0].Add(TooltipTitle{text->Name});
    pages[0].Add(TooltipLine{FillText("SspndArtifMainTyte", {{u"{%PosName%}", text->PosName},
                                                             {u"{%MinLvl%}", Write(hole.Level)},
                                                             {u"{%MaxLvl%}", Write(ArtifactConfig::MaxHoleLevel)}}),
                             GetMessageText(state)});
    pages[0].Add(TooltipLine{text->Description});
    if (hole.IsOpen && hole.Soul != 0)
    {
        AddSoul(pages[0], tip.Hole, hole);
        AddSkills(pages[0], tip.Hole, hole);
    }
    return pages;
}
