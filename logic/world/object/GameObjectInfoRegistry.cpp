/*
 * Reads the monsters and NPCs of all scenes named in the scene map file once, in the constructor,
 * and answers lookups from memory afterwards. The texts of a scene have to be read before its
 * types, because a row whose name has no text is skipped. Texts pile up over the scenes, so a row
 * may also use one that an earlier scene brought. The lookups hand out pointers into the maps,
 * which stay valid as nothing is added after construction.
 */
#include "logic/world/object/GameObjectInfoRegistry.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "Show/object/RoleAvatarConfig.h"

namespace
{
constexpr uint32_t NPCClass = 2, MonsterClass = 3; // of display objects

// The rows of a file; none when it begins with another element.
std::vector<XMLRow> ReadRows(XMLBase& table, const std::string& path, const char* root, const char* row)
{
    table.Load(path);
    const std::vector<XMLRow> roots = table.GetRoots(root);
    // Only the first root counts. The empty list of roots doubles as the empty result. The table
    // belongs to the caller, so it outlives the rows returned here.
    return roots.empty() ? roots : roots[0].GetRows(row);
}

// Two that differ in their letters alone are the same file.
void ReadFileName(const XMLRow& row, const char* name, std::string& file)
{
    row.Read(name, file);
    for (char& letter : file)
    {
        // Only A to Z change, and all other bytes pass through as they are: "Wolf_01" becomes
        // "wolf_01".
        letter = letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
    }
}

void ReadModel(const XMLRow& row, HVObjectDesc& look)
{
    // Starts from the present name, so that a row without a FileName keeps the one an earlier
    // scene gave.
    std::string file(look.ModelFile.Get());
    ReadFileName(row, "FileName", file);
    look.ModelFile = file;
    for (XMLRow model : row.GetRows("Model"))
    {
        // Without an IsAvatar of its own, a model stays what the look already is.
        bool isAvatar = look.Kind != HVObjectDesc::NormalModel;
        model.Read("IsAvatar", isAvatar);
        if (!isAvatar)
        {
            // Tribe, Work and parts are skipped for a plain model. A further Model element in the
            // same row can still turn the look into an avatar.
            look.Kind = HVObjectDesc::NormalModel;
            continue;
        }
        model.Read("Tribe", look.Kind);
        model.Read("Work", look.SubKind);
        ReadAvatarParts(model, look.Parts);
    }
}

// What both kinds have in common. The range is left to the callers, as its attribute is CRange for
// monsters and Range for NPCs.
void ReadInfo(const XMLRow& row, InhabitantInfo& info)
{
    ReadModel(row, info.Model);
    info.ReadSize(row);
    ReadFileName(row, "FaceImg", info.FaceImg);
    row.Read("CRadius", info.Radius);
    row.Read("Sort", info.Sort);
}
}

GameObjectInfoRegistry::GameObjectInfoRegistry()
{
    XMLBase scenes;
    scenes.Load(ClientConfig::Instance().GetSceneMapFile());
    for (XMLRow row : scenes.GetRows("Map"))
    {
        std::string scene;
        if (row.Read("Name", scene))
        {
            // This order matters: the other two look up their names in the texts read here.
            ReadTexts(scene);
            ReadMonsters(scene);
            ReadNPCs(scene);
        }
    }
}

void GameObjectInfoRegistry::ReadTexts(const std::string& scene)
{
    const std::string folder = ClientConfig::Instance().GetLocalizationPath() + "Scene/" + scene;
    XMLBase monsters, people;
    std::string name;
    for (XMLRow row : ReadRows(monsters, folder + "/Monster.Xml", "Localization", "Monster"))
    {
        // The variable outlives the row, so the result of Read has to be checked; otherwise a row
        // without a Name would overwrite the texts of the one before it.
        if (row.Read("Name", name))
        {
            row.Read("ShowName", MonsterTexts[name] = {});
        }
    }
    for (XMLRow row : ReadRows(people, folder + "/NPC.Xml", "Localization", "NPC"))
    {
        if (row.Read("Name", name))
        {
            // Cleared first, so that a name that comes again keeps no text of an earlier scene. An
            // info that was already read has its own copy of the shown name and doesn't change
            // with it.
            NPCLocal& texts = NPCTexts[name] = {};
            row.Read("ShowName", texts.ShowName);
            row.Read("DesigName", texts.DesigName);
            row.Read("Description", texts.Description);
            row.Read("Talk", texts.Talk);
        }
    }
}

// The first scene that has a type settles what it is.
void GameObjectInfoRegistry::ReadMonsters(const std::string& scene)
{
    XMLBase table;
    for (XMLRow row : ReadRows(table, "./GameObjects/" + scene + "/MonsterType.xml", "MonsterInfo", "Monster"))
    {
        uint32_t type = 0;
        std::string name;
        row.Read("Name", name);
        const std::u16string* text = GetMonsterLocal(name);
        // Type has to be read before it is looked up in Monsters, and the order of the conditions
        // sees to that. If two scenes both have type 12, the row of the second is skipped here as
        // a whole.
        if (!row.Read("Type", type) || !text || Monsters.contains(type))
        {
            continue;
        }
        CfgMonsterInfo& info = Monsters[type];
        info.Name = name;
        info.ShownName = *text;
        info.Model.ObjectClass = MonsterClass;
        ReadInfo(row, info);
        row.Read("CRange", info.Range);
        row.Read("ShowType", info.ShowType);
        row.Read("HardEasy", info.HardEasy);
        row.Read("AttackType", info.AttackType);
        row.Read("AttackSound", info.AttackSound);
        row.Read("DeadSound", info.DeadSound);
        row.Read("SkillSound", info.SkillSound);
    }
}

// A later scene replaces values of a type, each that it has.
void GameObjectInfoRegistry::ReadNPCs(const std::string& scene)
{
    XMLBase table;
    for (XMLRow row : ReadRows(table, "./GameObjects/" + scene + "/NPC.xml", "NPCInfo", "NPC"))
    {
        uint32_t type = 0;
        std::string name;
        row.Read("Name", name);
        const NPCLocal* texts = GetLocalName(name);
        if (!row.Read("Type", type) || !texts)
        {
            continue;
        }
        // Finds the info of an earlier scene or makes a new one. If the first scene gives Range 3
        // and TalkID 5 and the second only Range 4, the result is 4 and 5. Name and shown name are
        // replaced each time.
        CfgNPCInfo& info = NPCs[type];
        info.Name = name;
        info.ShownName = texts->ShowName;
        info.Model.ObjectClass = NPCClass;
        ReadInfo(row, info);
        row.Read("Range", info.Range);
        row.Read("NPCType", info.NPCType);
        row.Read("TalkID", info.TalkID);
        // When a later scene gives the type another name, the former name stays in this map and
        // still leads to the type.
        NPCTypes[name] = int32_t(type);
    }
}

const CfgMonsterInfo* GameObjectInfoRegistry::FindMonsterInfo(uint32_t type) const
{
    return FindMapValue(Monsters, type);
}

const CfgNPCInfo* GameObjectInfoRegistry::FindNPCInfo(uint32_t type) const
{
    return FindMapValue(NPCs, type);
}

const std::u16string* GameObjectInfoRegistry::GetMonsterLocal(const std::string& name) const
{
    return FindMapValue(MonsterTexts, name);
}

const NPCLocal* GameObjectInfoRegistry::GetLocalName(const std::string& name) const
{
    return FindMapValue(NPCTexts, name);
}

int32_t GameObjectInfoRegistry::FindNPCTypeByName(const std::string& name) const
{
    const int32_t* type = FindMapValue(NPCTypes, name);
    return type ? *type : -1;
}
