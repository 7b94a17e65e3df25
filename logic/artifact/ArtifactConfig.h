#pragma once

#include "gui/draw/GUIRect.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ArtifactRecords.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

// A hole of an artifact at one of its levels.
struct HoleLvConfig
{
    uint32_t Money = 0; // that the level costs
    uint8_t PlayerLv = 0;
    uint32_t Exp = 0;                         // that the player needs
    std::array<float, SoulGainCount> Gains{}; // parts of the soul's value that its player gets
};

// A soul: a thing that is set into a hole, brings skills, and floats beside its player.
struct SoulConfig
{
    struct Model
    {
        std::string File;
        float Scale = 1, OffsetX = 0, OffsetY = 0; // in the window
    };
    struct Range
    {
        uint8_t Min = 0, Max = UINT8_MAX; // levels of the hole
        std::map<uint8_t, Model> Models;  // by the player's people
    };

    std::string Texture; // with its icon in a hole; empty for that of the thing
    UI::GUIRect Icon;
    std::vector<uint16_t> Skills;
    uint32_t Quadrant = 0; // only those of one go together; 0 goes with all
    uint32_t InlayMoney = 0, PickMoney = 0;
    bool IsMain = false; // for the first hole
    std::vector<Range> Ranges;
};

// How a companion shows a skill.
struct ManifestConfig
{
    uint8_t MinLevel = 0, MaxLevel = UINT8_MAX;
    uint16_t Action = 0;
    std::string Effect;
};

struct HoleText
{
    std::u16string Name, PosName, Description;
};

// The tables of artifacts. Null for what they do not have.
class ArtifactConfig final : public Singleton<ArtifactConfig>
{
public:
    ArtifactConfig();

    static constexpr uint16_t MaxHoleLevel = 50;

    // For the player's calling.
    const HoleLvConfig* FindHoleLevel(size_t hole, uint16_t level) const;
    const SoulConfig* FindSoul(uint32_t thing) const;
    const SoulConfig::Model* FindSoulModel(uint32_t thing, uint32_t level, uint8_t race) const;
    const ManifestConfig* FindManifest(uint16_t skill, uint8_t level) const;
    const HoleText* FindHoleText(size_t hole) const;
    const std::u16string& GetSoulName(uint32_t thing) const;
    // The title of a player with that power, and how far he is on the way to the next one.
    struct Title
    {
        std::u16string Text, Part;
    };
    Title GetTitle(uint32_t power) const;

private:
    void ReadHoles();
    void ReadSouls();
    void ReadManifest();
    void ReadTexts();

    std::map<std::array<uint32_t, 3>, HoleLvConfig> Holes; // by calling, hole and level
    std::map<uint32_t, SoulConfig> Souls;
    std::map<uint16_t, std::vector<ManifestConfig>> Manifests;
    std::map<uint32_t, HoleText> Texts;
    std::map<uint32_t, std::u16string> SoulNames;
    // By the least power for it, the greatest first.
    template <typename Value>
    using Ranks = std::map<uint32_t, Value, std::greater<>>;
    struct TitleRow
    {
        std::u16string Text;
        Ranks<std::u16string> Parts;
    };
    Ranks<TitleRow> Titles;
};
