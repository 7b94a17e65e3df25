/*
 * Reads the tables of artifacts once, in the constructor, and answers from maps after that. Holes,
 * souls and texts are found by their exact numbers, models and manifests by the first range that
 * holds a level, and titles by the greatest least power that is reached. The pointers and
 * references it gives out lead into these maps, so they hold only as long as nothing is read anew.
 */
#include "logic/artifact/ArtifactConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
XMLBase Load(const char* name)
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Artifact/" + name);
    return table;
}

// Starts from 0, which is what a row without that number gives. Where it is used as a key, such
// rows meet under 0.
uint32_t ReadNumber(const XMLRow& row, const char* name)
{
    uint32_t number = 0;
    row.Read(name, number);
    return number;
}

SoulConfig::Range ReadRange(const XMLRow& row)
{
    SoulConfig::Range range;
    row.Read("Min", range.Min);
    row.Read("Max", range.Max);
    // Each row below the range is the look for one race. Without a race it is left out, rather
    // than filed under 0.
    for (const XMLRow& people : row.GetRows())
    {
        uint8_t race = 0;
        if (people.Read("Race", race))
        {
            SoulConfig::Model& model = range.Models[race];
            people.Read("Model", model.File);
            people.Read("UIScale", model.Scale);
            people.Read("OffsetX", model.OffsetX);
            people.Read("OffsetY", model.OffsetY);
        }
    }
    return range;
}
}

ArtifactConfig::ArtifactConfig()
{
    ReadHoles();
    ReadSouls();
    ReadManifest();
    ReadTexts();
}

void ArtifactConfig::ReadHoles()
{
    // In the order of Gains: the name at i fills the gain at i. When SoulGainCount grows, a name
    // has to be added here too, or the last ones are null.
    constexpr const char* gains[SoulGainCount] = {"MaxHP",    "MaxMP",   "MinAttack",    "MaxAttack", "MinMagic",
                                                  "MaxMagic", "Defense", "MagicDefense", "CritAppend"};
    const XMLBase table = Load("Artifact.xml");
    for (const XMLRow& define : table.GetRows("HoleDefine"))
    {
        for (const XMLRow& calling : define.GetRows())
        {
            for (const XMLRow& hole : calling.GetRows())
            {
                for (const XMLRow& row : hole.GetRows())
                {
                    // ClassID has to use the same values as the player's Job, because
                    // FindHoleLevel puts that first in the key. A row with ClassID 2, Pos 0 and Lv
                    // 5 is found by {2, 0, 5}. When a key comes twice, the later row is read over
                    // the earlier one.
                    HoleLvConfig& level =
                        Holes[{ReadNumber(calling, "ClassID"), ReadNumber(hole, "Pos"), ReadNumber(row, "Lv")}];
                    row.Read("Money", level.Money);
                    row.Read("PlayerLv", level.PlayerLv);
                    row.Read("Exp", level.Exp);
                    for (size_t i = 0; i < SoulGainCount; ++i)
                    {
                        row.Read(gains[i], level.Gains[i]);
                    }
                }
            }
        }
    }
}

void ArtifactConfig::ReadSouls()
{
    const XMLBase table = Load("ArtifactThing.xml");
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t thing = 0;
        if (!row.Read("ThingID", thing))
        {
            continue;
        }
        // A thing that comes twice shares one entry: its skills and ranges are added to those of
        // the first row, while single values are overwritten.
        SoulConfig& soul = Souls[thing];
        std::vector<int32_t> skills;
        row.Read("Skill", skills);
        // Read as int32_t and narrowed to the uint16_t of skill numbers here.
        std::ranges::copy(skills, std::back_inserter(soul.Skills));
        row.Read("InlayIcon", soul.Texture);
        std::array<float, 4> icon{};
        row.Read("InlayIconRec", icon);
        soul.Icon = UI::GUIRect::FromEdges(icon[0], icon[1], icon[2], icon[3]);
        row.Read("IsMain", soul.IsMain);
        row.Read("Quadrant", soul.Quadrant);
        row.Read("InlayMoney", soul.InlayMoney);
        row.Read("PickMoney", soul.PickMoney);
        // The order of the table is kept, and it matters: where ranges overlap, FindSoulModel
        // takes the first.
        std::ranges::transform(row.GetRows(), std::back_inserter(soul.Ranges), ReadRange);
    }
}

void ArtifactConfig::ReadManifest()
{
    const XMLBase table = Load("ArtifactManifest.xml");
    for (const XMLRow& skill : table.GetRows())
    {
        for (const XMLRow& row : skill.GetRows())
        {
            // The entry is made inside the inner loop, so a skill without any rows gets none and
            // FindManifest finds null for it.
            ManifestConfig& manifest = Manifests[uint16_t(ReadNumber(skill, "SkillID"))].emplace_back();
            row.Read("MinLevel", manifest.MinLevel);
            row.Read("MaxLevel", manifest.MaxLevel);
            row.Read("Action", manifest.Action);
            row.Read("Effect", manifest.Effect);
        }
    }
}

// One file holds three kinds of lists: the texts of the holes, the names of the souls and the
// titles. A hole text without an index or a title without its least power is skipped.
void ArtifactConfig::ReadTexts()
{
    XMLBase texts;
    texts.Load(ClientConfig::Instance().GetLocalizationPath() + "Text/ArtifactDescription.xml");
    for (const XMLRow& list : texts.GetRows("ArtifactDescription"))
    {
        for (const XMLRow& row : list.GetRows())
        {
            uint32_t index = 0;
            if (!row.Read("Index", index))
            {
                continue;
            }
            HoleText& text = Texts[index];
            row.Read("Name", text.Name);
            row.Read("PosName", text.PosName);
            row.Read("Description", text.Description);
        }
    }
    for (const XMLRow& list : texts.GetRows("SoulName"))
    {
        for (const XMLRow& row : list.GetRows())
        {
            row.Read("Name", SoulNames[ReadNumber(row, "ThingID")]);
        }
    }
    for (const XMLRow& list : texts.GetRows("Titles"))
    {
        for (const XMLRow& row : list.GetRows())
        {
            uint32_t least = 0;
            if (!row.Read("Min", least))
            {
                continue;
            }
            TitleRow& title = Titles[least];
            row.Read("Text", title.Text);
            for (const XMLRow& part : row.GetRows())
            {
                // The variable can be used again, as the title has been filed already. These
                // numbers are whole powers and not counted from the title's own, since GetTitle
                // compares both with the same power.
                if (part.Read("Min", least))
                {
                    part.Read("Text", title.Parts[least]);
                }
            }
        }
    }
}

const HoleLvConfig* ArtifactConfig::FindHoleLevel(size_t hole, uint16_t level) const
{
    // Reads the main player's Job at each call, so the same hole and level can give another result
    // once he has changed.
    return FindMapValue(Holes, std::array<uint32_t, 3>{GetMainPlayer().GetLook().Job, uint32_t(hole), level});
}

const SoulConfig* ArtifactConfig::FindSoul(uint32_t thing) const
{
    return FindMapValue(Souls, thing);
}

const SoulConfig::Model* ArtifactConfig::FindSoulModel(uint32_t thing, uint32_t level, uint8_t race) const
{
    const SoulConfig* soul = FindSoul(thing);
    // Both ends belong to the range.
    const auto holds = [level](const SoulConfig::Range& range) { return range.Min <= level && level <= range.Max; };
    // Without a soul there is no list to search, and the iterator is an empty one. The next line
    // must ask for the soul first, as that iterator may not be compared with the end of a list.
    const auto range = soul ? std::ranges::find_if(soul->Ranges, holds) : decltype(soul->Ranges.begin())();
    return soul && range != soul->Ranges.end() ? FindMapValue(range->Models, race) : nullptr;
}

const ManifestConfig* ArtifactConfig::FindManifest(uint16_t skill, uint8_t level) const
{
    const std::vector<ManifestConfig>* manifests = FindMapValue(Manifests, skill);
    if (!manifests)
    {
        return nullptr;
    }
    // The first that fits wins. With ranges 1 to 10 and 10 to 20, level 10 gets the first.
    const auto found = std::ranges::find_if(*manifests, [level](const ManifestConfig& manifest)
                                            { return manifest.MinLevel <= level && level <= manifest.MaxLevel; });
    return found == manifests->end() ? nullptr : &*found;
}

const HoleText* ArtifactConfig::FindHoleText(size_t hole) const
{
    return FindMapValue(Texts, uint32_t(hole));
}

const std::u16string& ArtifactConfig::GetSoulName(uint32_t thing) const
{
    // Static, because a reference to it is returned and has to outlive the call.
    static const std::u16string none;
    const std::u16string* name = FindMapValue(SoulNames, thing);
    return name ? *name : none;
}

ArtifactConfig::Title ArtifactConfig::GetTitle(uint32_t power) const
{
    // The map runs from the greatest key down, so lower_bound gives the first that is not above
    // the power. With titles from 0, 100 and 500, a power of 250 gets that of 100, and 500 gets
    // that of 500. A power below all of them has no title.
    const auto title = Titles.lower_bound(power);
    if (title == Titles.end())
    {
        return {};
    }
    const auto part = title->second.Parts.lower_bound(power);
    // Found in the same way among the parts of this title: with parts from 100, 200 and 300, a
    // power of 250 gets that of 200. Below the lowest part the title stands alone, with an empty
    // Part.
    return {title->second.Text, part == title->second.Parts.end() ? u"" : part->second};
}
